# Jars, and JUnit classes as CTest tests.

set(MORVIK_JAR ${PROJECT_BINARY_DIR}/lib/morvik.jar)
set(MORVIK_TESTS_JAR ${PROJECT_BINARY_DIR}/lib/morvik-tests.jar)

# The paths of Debian's jars of these names.
function(morvik_find_jars result)
    list(TRANSFORM ARGN REPLACE "(.+)" "/usr/share/java/\\1.jar" OUTPUT_VARIABLE jars)
    foreach(jar IN LISTS jars)
        if(NOT EXISTS ${jar})
            message(FATAL_ERROR "${jar} is missing: run scripts/setup")
        endif()
    endforeach()
    set(${result} ${jars} PARENT_SCOPE)
endfunction()

# morvik_jar(TARGET FILE SOURCES files... [USES jars...] [MAIN class])
# The manifest names the jars it uses, so FILE alone is a whole class path.
function(morvik_jar target file)
    cmake_parse_arguments(PARSE_ARGV 2 arg "" MAIN "SOURCES;USES")
    set(work ${CMAKE_CURRENT_BINARY_DIR}/${target})
    list(JOIN arg_USES ":" classPath)
    list(JOIN arg_USES "\n  " manifestPath)
    string(REPLACE "${PROJECT_BINARY_DIR}/lib/" "" manifestPath "${manifestPath}")
    set(manifest "Class-Path: ${manifestPath}\n")
    if(arg_MAIN)
        string(APPEND manifest "Main-Class: ${arg_MAIN}\n")
    endif()
    file(CONFIGURE OUTPUT ${work}/manifest CONTENT "${manifest}")
    list(JOIN arg_SOURCES "\"\n\"" quotedSources)
    file(CONFIGURE OUTPUT ${work}/sources CONTENT "\"${quotedSources}\"\n")
    add_custom_command(
        OUTPUT ${file}
        COMMAND ${CMAKE_COMMAND} -E rm -rf ${work}/classes
        COMMAND ${Java_JAVAC_EXECUTABLE} -J-XX:TieredStopAtLevel=1 -J-XX:+UseSerialGC -encoding UTF-8 -g -proc:none
                -Xlint:all,-path,-try,-serial -Werror -cp "${classPath}" -d ${work}/classes @${work}/sources
        COMMAND ${Java_JAR_EXECUTABLE} --create --file ${file} --manifest ${work}/manifest -C ${work}/classes .
        DEPENDS ${arg_SOURCES} ${arg_USES} ${work}/manifest ${work}/sources
        COMMENT "Building ${target}"
        VERBATIM)
    add_custom_target(${target} ALL DEPENDS ${file})
endfunction()

# Runs a command line in a checking JVM that can load our libraries. Any complaint of the JVM fails the test.
function(morvik_java_test name)
    add_test(NAME ${name}
             COMMAND ${Java_JAVA_EXECUTABLE} -Xcheck:jni -ea -XX:TieredStopAtLevel=1 -XX:+UseSerialGC -XX:-UsePerfData
                     -Djava.awt.headless=true -Djava.library.path=${PROJECT_BINARY_DIR}/lib
                     -Dmorvik.build=${PROJECT_BINARY_DIR} ${ARGN})
    set(environment MORVIK_DEVICE_ROOT=${PROJECT_BINARY_DIR}/Testing/devices/${name}
                    LC_ALL=C.UTF-8 ALSA_CONFIG_PATH=/dev/null) # as testing/Main.cpp has it
    if(MORVIK_JVM_PRELOAD)
        list(APPEND environment LD_PRELOAD=${MORVIK_JVM_PRELOAD} ASAN_OPTIONS=handle_segv=0:detect_leaks=0)
    endif()
    set_tests_properties(${name} PROPERTIES TIMEOUT ${MORVIK_TEST_SECONDS} LABELS java ENVIRONMENT "${environment}"
                         FAIL_REGULAR_EXPRESSION "in native method|WARNING: JNI")
endfunction()
