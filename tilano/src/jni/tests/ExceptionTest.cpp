#include "Mirror.h"
#include "testing/LogCapture.h"

#include <gmock/gmock.h>

namespace morvik::jni {
namespace {

using JavaException = test::BridgeTest;

struct DecliningHandler : ExceptionHandler {
    int OnException() override {
        ++asked;
        return 0;
    }

    int asked = 0;
};

TEST_F(JavaException, isTracedAndOfferedFromTheInnermostHandlerOutwards) {
    const test::LogCapture log;
    DecliningHandler outermost;
    FlagExceptionHandler flag;
    {
        const AssertExceptionHandler gone;
    }
    DecliningHandler innermost;
    EXPECT_EQ(mirrorClass.CallStatic<int32_t>("fail"), 0);
    EXPECT_EQ(innermost.asked, 1);
    EXPECT_TRUE(flag.ExceptionOccurred());
    EXPECT_EQ(outermost.asked, 0);
    EXPECT_THAT(log.Text(), ::testing::ContainsRegex("Java exception occurred AFTER JNI call: tilano/include/JObject:"
                                                     "[0-9]+: .*CallStaticMethod"));
}

TEST_F(JavaException, ofAMissingMemberLeavesAnEmptyResultWhenTaken) {
    FlagExceptionHandler flag;
    const auto mirror = mirrorClass.NewInstance();
    EXPECT_TRUE(mirror.GetMethod<void()>("missing").empty());
    EXPECT_TRUE(mirrorClass.GetStaticMethod<void()>("missing").empty());
    EXPECT_TRUE(mirror.GetField<String>("missing").Get().IsNull());
    EXPECT_FALSE(mirrorClass.NewInstance(1.0).IsSet());
    EXPECT_TRUE(flag.ExceptionOccurred());
}

TEST_F(JavaException, thrownOutsideANativeSurvivesTheEndOfWrappersButNotTheNextCall) {
    {
        const LocalReferenceScope scope(env);
        const auto mirror = mirrorClass.NewInstance();
        const WeakRef<Object<mirrorClass>> weak = mirror;
        Throw(kIllegalStateException, "pending");
    }
    ASSERT_TRUE(env->ExceptionCheck());

    const test::LogCapture log;
    FlagExceptionHandler flag;
    EXPECT_EQ(mirrorClass.CallStatic<int32_t>("staticEcho", 7), 7);
    EXPECT_TRUE(log.Contains("Java exception occurred BEFORE JNI call"));
}

}
}
