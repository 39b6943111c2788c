/*
 * Builds the command line of a child JVM, runs it within the time limit and checks its output for
 * JNI complaints. The exit code is left for the caller to judge.
 */
#include "testing/java/ChildJvm.h"

#include "testing/BuildPaths.h"
#include "testing/DeviceRoot.h"
#include "testing/java/JvmOptions.h"

#include <gtest/gtest.h>

namespace morvik::test {
namespace {

std::vector<std::string> CommandLine(const ChildJvm& child) {
    // The env program takes assignments first and then the command, so every name=value must come
    // before the Java program.
    std::vector<std::string> words{"env", "MORVIK_DEVICE_ROOT=" + DeviceRoot().Path().string()};
    if (!JvmPreload().empty()) {
        words.push_back("LD_PRELOAD=" + JvmPreload().string());
        // The JVM handles segmentation faults itself, so the sanitizer must leave them alone.
        words.emplace_back("ASAN_OPTIONS=handle_segv=0:detect_leaks=0");
    }
    // Added last, so a test's own value wins over those above.
    for (const auto& [name, value] : child.environment) {
        words.push_back(name + "=" + value);
    }
    words.push_back(JavaProgram());
    // Java passes whatever follows the main class to the program, so all JVM options go before it.
    for (const auto& more : {JvmOptions(), child.options, {child.mainClass}, child.arguments}) {
        words.insert(words.end(), more.begin(), more.end());
    }
    return words;
}

}

ChildJvm::Ending ChildJvm::Run() const {
    const Ending ending = RunProgram(CommandLine(*this), timeLimit);
    EXPECT_FALSE(HoldsJniComplaint(ending.output)) << ending.output;
    return ending;
}

}
