#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace morvik::test {

// What every JVM of a test starts with: JNI checks, assertions, this build's jars and libraries.
std::vector<std::string> JvmOptions();

// Whether this output of a JVM reports a misuse of JNI.
bool HoldsJniComplaint(std::string_view output);

}
