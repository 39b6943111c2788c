#include "testing/BuildPaths.h"

namespace morvik::test {

std::filesystem::path BuildFolder() {
    return BUILD_FOLDER;
}

std::filesystem::path JavaProgram() {
    return JAVA;
}

std::filesystem::path JvmPreload() {
    return JVM_PRELOAD;
}

}
