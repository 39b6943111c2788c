/*
 * Turns names fixed by the build, such as BUILD_FOLDER, into paths; the content folder is derived
 * from the build folder.
 */
#include "testing/BuildPaths.h"

namespace morvik::test {

std::filesystem::path BuildFolder() {
    return BUILD_FOLDER;
}

std::filesystem::path BuiltInContent() {
    return BuildFolder() / "share" / "morvik" / "content";
}

std::filesystem::path JavaProgram() {
    return JAVA;
}

std::filesystem::path JvmPreload() {
    return JVM_PRELOAD;
}

}
