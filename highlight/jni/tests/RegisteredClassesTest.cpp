#include "jni/VM.h"
#include "testing/java/Jvm.h"

namespace morvik {
namespace {

// This program holds every layer, and so every class that the library registers.
TEST(RegisteredClassesDeathTest, allExistInTheJar) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto resolveAll = [] {
        jni::VM::Set(test::StartJvm());
        std::exit(0);
    };
    EXPECT_EXIT(resolveAll(), ::testing::ExitedWithCode(0), "");
}

}
}
