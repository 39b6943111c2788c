// Every test with a JVM relies on these failing when they should.

#include "testing/java/Jvm.h"

#include "testing/java/ChildJvm.h"

#include <gtest/gtest-spi.h>

namespace morvik::test {
namespace {

constexpr char checks[] = "com.korvi.testing.JvmChecks";
int fixture = 0;

// The JVM finds this function by its name, which spells out the package, the class JvmChecks and
// the method fixture.
extern "C" JNIEXPORT jint JNICALL Java_com_korvi_testing_JvmChecks_fixture(JNIEnv*, jclass) {
    return fixture;
}

TEST_F(JvmTest, javaReachesTheNativesOfThisProgramAndReportsItsFailures) {
    fixture = 7;
    EXPECT_TRUE(RunJUnit(checks));
    // The same check must now fail, which proves that Java reads the variable of this program and
    // that a JUnit failure arrives here.
    fixture = 8;
    EXPECT_FALSE(RunJUnit(checks, "seesTheFixture"));
    EXPECT_TRUE(RunJava(checks, "parse", {"1"}));
    EXPECT_FALSE(RunJava(checks, "parse", {"one"}));
    EXPECT_FALSE(RunJava(checks, "missing"));
}

TEST_F(JvmTest, aMisuseOfJniFailsTheTest) {
    env->ThrowNew(env->FindClass("java/lang/Error"), "pending");
    // Calling JNI with an exception pending is the misuse. The macro catches the failure that the
    // print hook adds, so this test itself passes.
    EXPECT_NONFATAL_FAILURE(env->GetVersion(), "The JVM complains");
    // Otherwise the fixture's destructor would find the exception and fail the test.
    env->ExceptionClear();
}

TEST(ChildJvm, tellsHowTheChildEnded) {
    const auto ending = ChildJvm{.mainClass = checks, .arguments = {"3"}}.Run();
    EXPECT_EQ(ending.exitCode, 3);
    // Compares the whole output, so any extra line from the JVM would fail this too.
    EXPECT_EQ(ending.output, "leaving\n");

    // Without an argument the program is expected to outlast the 200 ms, and a child that is
    // stopped at its limit has no exit code.
    const ChildJvm endless{.mainClass = checks, .timeLimit = std::chrono::milliseconds(200)};
    EXPECT_EQ(endless.Run().exitCode, std::nullopt);
}

}
}
