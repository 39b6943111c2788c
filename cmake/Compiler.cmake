# Flags that every target shares, and the precompiled headers.

set(MORVIK_SANITIZERS "" CACHE STRING "What -fsanitize= is given, for example address,undefined")
option(MORVIK_FUZZING "Instrument everything for libFuzzer" OFF)

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/lib)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set(CMAKE_INSTALL_RPATH $ORIGIN)

find_program(CCACHE ccache)
if(CCACHE)
    set(sloppiness pch_defines,time_macros,include_file_mtime,include_file_ctime) # or no precompiled header is cached
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_SLOPPINESS=${sloppiness} ${CCACHE})
endif()

add_compile_options(
    -Wall -Wextra -Wno-missing-field-initializers -Wno-missing-designated-field-initializers -Werror
    -fPIC -fvisibility=hidden -fvisibility-inlines-hidden
    -ffp-contract=off # results are compared exactly
    -fmacro-prefix-map=${PROJECT_SOURCE_DIR}/=
    "SHELL:-Xclang -fno-pch-timestamp")
add_link_options(-fuse-ld=lld-19)

# Compiles sources whose headers are installed, so that an application can call all that those declare.
set(MORVIK_EXPORTED -fvisibility=default)

if(MORVIK_SANITIZERS)
    add_compile_options(-fsanitize=${MORVIK_SANITIZERS} -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_link_options(-fsanitize=${MORVIK_SANITIZERS})
else()
    string(PREPEND CMAKE_SHARED_LINKER_FLAGS "-Wl,-z,defs ")
endif()

# A JVM that loads our libraries must have the sanitiser's run time preloaded, so all share one copy of it.
if(MORVIK_SANITIZERS MATCHES address AND NOT MORVIK_FUZZING)
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libclang_rt.asan-${CMAKE_SYSTEM_PROCESSOR}.so
                    OUTPUT_VARIABLE MORVIK_JVM_PRELOAD OUTPUT_STRIP_TRAILING_WHITESPACE)
    cmake_path(GET MORVIK_JVM_PRELOAD PARENT_PATH runtimeFolder)
    add_link_options(-shared-libasan LINKER:-rpath,${runtimeFolder})
endif()

if(MORVIK_FUZZING)
    add_compile_options(-fsanitize=fuzzer-no-link)
endif()

# Only other people's headers are precompiled, so that no change of ours rebuilds them.
set(standardHeaders
    <algorithm> <array> <atomic> <bit> <charconv> <chrono> <cmath> <concepts> <condition_variable> <cstdint>
    <cstring> <deque> <functional> <limits> <list> <map> <memory> <mutex> <optional> <set> <span> <string>
    <string_view> <thread> <tuple> <type_traits> <unordered_map> <utility> <variant> <vector>)
set(emptySource ${PROJECT_BINARY_DIR}/Precompiled.cpp)
file(CONFIGURE OUTPUT ${emptySource} CONTENT "")
add_library(precompiled OBJECT ${emptySource})
target_precompile_headers(precompiled PRIVATE ${standardHeaders})
add_library(precompiled_tests OBJECT ${emptySource})
target_link_libraries(precompiled_tests PRIVATE GTest::gtest)
target_precompile_headers(precompiled_tests PRIVATE ${standardHeaders} <filesystem> <future> <gtest/gtest.h>)
