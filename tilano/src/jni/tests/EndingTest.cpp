// Each way in which the process ends, while threads of ours keep calling Java. Every case is a process of its own.

#include "Mirror.h"

#include <unistd.h>

#include <latch>

namespace morvik::jni {
namespace {

using ::testing::ExitedWithCode;
using ::testing::KilledBySignal;

constexpr unsigned secondsToEnd = 5;

// Returns once the threads are calling. From then on the process has a few seconds to end.
void StartJvmUnderLoad() {
    VM::Set(test::StartJvm());
    static std::latch calling(3);
    for (int i = 0; i < 3; ++i) {
        std::thread([] {
            mirrorClass.NewInstance();
            calling.count_down();
            while (true) {
                mirrorClass.NewInstance().Call<String>("echo", u"load");
            }
        }).detach();
    }
    calling.wait();
    alarm(secondsToEnd);
}

class EndingDeathTest : public ::testing::Test {
protected:
    EndingDeathTest() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }
};

TEST_F(EndingDeathTest, whenMainReturns) {
    const auto endAsTheJavaLauncherDoes = [] {
        StartJvmUnderLoad();
        VM::Get()->DestroyJavaVM();
        std::exit(0);
    };
    EXPECT_EXIT(endAsTheJavaLauncherDoes(), ExitedWithCode(0), "");
}

TEST_F(EndingDeathTest, throughSystemExitWithAStaticDestructorThatCallsJava) {
    struct CallsJava {
        ~CallsJava() { mirrorClass.CallStatic<int32_t>("fail"); }
    };
    const auto end = [] {
        static const CallsJava atExit;
        StartJvmUnderLoad();
        SystemExit(3);
    };
    EXPECT_EXIT(end(), ExitedWithCode(3), "");
}

TEST_F(EndingDeathTest, afterAnExceptionThatOnlyAnotherThreadWouldTake) {
    const auto failOnAThread = [] {
        StartJvmUnderLoad();
        FlagExceptionHandler ofThisThread;
        std::thread([] { mirrorClass.CallStatic<int32_t>("fail"); }).join();
    };
    EXPECT_EXIT(failOnAThread(), ExitedWithCode(255), "as asked.*Java exception unhandled");
}

TEST_F(EndingDeathTest, whenSystemExitItselfThrows) {
    const auto failWithoutExit = [] {
        StartJvmUnderLoad();
        mirrorClass.CallStatic("forbidExit");
        mirrorClass.CallStatic<int32_t>("fail");
    };
    EXPECT_EXIT(failWithoutExit(), KilledBySignal(SIGABRT), "SecurityException");
}

TEST_F(EndingDeathTest, whenARegisteredClassIsMissing) {
    const auto capture = [] {
        const Class missing("com/korvi/Missing");
        VM::Set(test::StartJvm());
    };
    EXPECT_EXIT(capture(), ExitedWithCode(255), "NoClassDefFoundError: com/korvi/Missing");

    const auto captureWithAHandler = [&] {
        setenv("MORVIK_LOG", "warning", true);
        FlagExceptionHandler flag;
        capture();
    };
    EXPECT_EXIT(captureWithAHandler(), KilledBySignal(SIGABRT), "trying java ClassLoader");
}

}
}
