/*
 * Holds the options shared by the JVM in the test program and those in child processes, and the
 * check that both apply to JVM output.
 */
#include "testing/java/JvmOptions.h"

#include "testing/BuildPaths.h"

namespace morvik::test {

std::vector<std::string> JvmOptions() {
    const std::string build = BuildFolder();
    // Must stay an element of its own: the JVM for benchmarks drops it by comparing the whole
    // text.
    return {"-Xcheck:jni",
            "-ea",
            "-XX:TieredStopAtLevel=1",
            "-XX:+UseSerialGC",
            "-XX:-UsePerfData",
            "-XX:ErrorFile=" + build + "/hs_err_%p.log",
            "-Djava.awt.headless=true",
            "-Djava.class.path=" + build + "/lib/morvik-tests.jar",
            "-Djava.library.path=" + build + "/lib",
            "-Dmorvik.build=" + build};
}

bool HoldsJniComplaint(std::string_view output) {
    // Either phrase is enough: fatal errors contain the first, as in "FATAL ERROR in native
    // method", and warnings the second.
    return output.find("in native method") != output.npos || output.find("WARNING: JNI") != output.npos;
}

}
