# How a folder becomes a module with its tests. Sources are found, not listed: adding a file is enough.

include(GoogleTest)

set(MORVIK_TEST_SECONDS 120 CACHE STRING "After this long a test counts as hanging")

# The sources below the current folder, tests aside.
function(morvik_sources result)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.cpp)
    list(FILTER sources EXCLUDE REGEX "(^|/)tests/")
    set(${result} ${sources} PARENT_SCOPE)
endfunction()

# morvik_module(NAME [ABOVE module] [LINK libraries...])
# An OBJECT library, because an archive would drop the units that only register themselves.
function(morvik_module name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" ABOVE LINK)
    morvik_sources(sources)
    add_library(${name} OBJECT ${sources})
    target_link_libraries(${name} PUBLIC ${arg_ABOVE} ${arg_LINK})
    target_precompile_headers(${name} REUSE_FROM precompiled)
    set(layers ${name})
    if(arg_ABOVE)
        get_target_property(lower ${arg_ABOVE} MORVIK_LAYERS)
        list(APPEND layers ${lower})
    endif()
    set_target_properties(${name} PROPERTIES MORVIK_LAYERS "${layers}")
endfunction()

# Puts a module and all the modules below it into a program or library.
function(morvik_link_modules target module)
    get_target_property(layers ${module} MORVIK_LAYERS)
    if(NOT layers)
        set(layers ${module})
    endif()
    target_link_libraries(${target} PRIVATE ${layers})
endfunction()

# One GoogleTest program for each tests/ folder below the current one, named after its path:
# tilano/src/scene/tests becomes tilano_scene_tests. Its tests carry that name as their label.
function(morvik_tests module)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} *.cpp)
    list(FILTER sources INCLUDE REGEX "/tests/[^/]+$")
    foreach(source IN LISTS sources)
        cmake_path(GET source PARENT_PATH folder)
        string(REGEX REPLACE "/(src/)?" "_" program ${folder})
        if(NOT TARGET ${program})
            add_executable(${program})
            morvik_link_modules(${program} ${module})
            target_link_libraries(${program} PRIVATE testing GTest::gmock)
            target_precompile_headers(${program} REUSE_FROM precompiled_tests)
            # A JVM inside the program finds the natives in the program itself.
            set_target_properties(${program} PROPERTIES ENABLE_EXPORTS ON DEFINE_SYMBOL "")
            gtest_discover_tests(${program} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 NO_PRETTY_VALUES
                                 PROPERTIES TIMEOUT ${MORVIK_TEST_SECONDS} LABELS ${program})
        endif()
        target_sources(${program} PRIVATE ${PROJECT_SOURCE_DIR}/${source})
    endforeach()
endfunction()
