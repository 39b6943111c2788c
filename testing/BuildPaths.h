#pragma once

#include <filesystem>

namespace morvik::test {

// The root of this build: libraries and jars lie in its lib/, programs in its bin/.
std::filesystem::path BuildFolder();

// The java program of the JDK that built the jars.
std::filesystem::path JavaProgram();

// What a child JVM needs in LD_PRELOAD to load this build's libraries; empty without the address sanitiser.
std::filesystem::path JvmPreload();

}
