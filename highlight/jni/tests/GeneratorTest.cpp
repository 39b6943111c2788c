/*
 * Checks that a generator made while the process may open no files is refused with a Java
 * exception, and that the next attempt succeeds once the limit is back. The theme manager is made
 * before the limit drops, so the refusal belongs to the generator alone.
 */
#include "highlight/jni/ZarvoNatives.h"
#include "testing/highlight/RunningSession.h"
#include "testing/highlight/SmallContentRoot.h"

#include <sys/resource.h>

namespace morvik {
namespace {

struct GeneratorWrapper : test::BridgeTest {
    test::RunningSession session;
};

TEST_F(GeneratorWrapper, isRefusedWithAnErrorWhenNoFileCanBeOpened) {
#if __has_feature(undefined_behavior_sanitizer)
    GTEST_SKIP() << "The sanitiser itself opens a pipe for each type that it meets";
#endif
    const test::TemporaryFolder content;
    test::WriteSmallContentRoot(content);
    const auto themes =
        JNIThemeManager::s_javaWrapperClass.CallStatic<jni::Object<JNIThemeManager::s_javaWrapperClass>>(
            "New", String(content.Path().string()));
    const auto makeGenerator = [&] {
        const auto generator =
            JNIGenerator::s_javaWrapperClass.CallStatic<jni::Object<JNIGenerator::s_javaWrapperClass>>("New", themes);
        if (generator.IsSet()) {
            generator.Call("close");
        }
        return generator.IsSet();
    };

    jni::FlagExceptionHandler handler;
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    // Only the soft limit goes to 0. An unprivileged process may raise that again up to the hard
    // limit, but could not undo a lowered hard limit.
    const rlimit none{0, files.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    EXPECT_FALSE(makeGenerator());
    setrlimit(RLIMIT_NOFILE, &files);
    EXPECT_TRUE(handler.ExceptionOccurred());
    EXPECT_TRUE(makeGenerator());
    themes.Call("close");
}

}
}
