#pragma once

#include "testing/Program.h"

#include <chrono>
#include <map>
#include <string>
#include <vector>

namespace morvik::test {

// A Java program in a process of its own, with the options of JvmOptions() and this build's libzarvojni.so (which the
// test's target does not build). A complaint of its JNI checks fails the running test.
//     const auto ending = ChildJvm{.mainClass = "com.korvi.Example", .arguments = {path}}.Run();
//     EXPECT_EQ(ending.exitCode, 0) << ending.output;
struct ChildJvm {
    using Ending = ProgramEnding;

    std::string mainClass;
    std::vector<std::string> arguments;
    std::vector<std::string> options;                // further options of the JVM
    std::map<std::string, std::string> environment;  // on top of this process's
    std::chrono::milliseconds timeLimit = std::chrono::seconds(60);

    Ending Run() const;
};

}
