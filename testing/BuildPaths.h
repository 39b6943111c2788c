#pragma once

#include <filesystem>

namespace morvik::test {

// The root of this build: libraries and jars lie in its lib/, programs in its bin/.
std::filesystem::path BuildFolder();

// The built-in themes and music. The test programs of highlight/ have it built; others need the target content_root.
std::filesystem::path BuiltInContent();

// The java program of the JDK that built the jars.
std::filesystem::path JavaProgram();

// What a child JVM needs in LD_PRELOAD to load this build's libraries; empty without the address sanitiser.
std::filesystem::path JvmPreload();

}
