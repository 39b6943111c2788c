/*
 * Checks the C++ wrappers for Java objects: what they accept, when two are equal, how long they
 * keep an object alive, and how classes and threads are handled. Lifetimes are observed through a
 * weak reference after a forced garbage collection. Results from other threads are read after
 * those threads have been joined.
 */
#include "Mirror.h"

#include <latch>

namespace morvik::jni {
namespace {

using JavaObject = test::BridgeTest;

JavaString NewString(const String& text) {
    return TypeMarshal<String>::Marshal(text);
}

TEST_F(JavaObject, ofAnotherClassIsNotHeldAndAnswersWithDefaults) {
    // A Java string is not a Mirror, so the wrapper stays unset, and calls through it give zero or
    // an empty method.
    const Object<mirrorClass> wrong = NewString(u"no mirror");
    EXPECT_FALSE(wrong.IsSet());
    EXPECT_EQ(wrong.Call<int32_t>("echo", 7), 0);
    EXPECT_EQ(wrong.GetField<int32_t>("number").Get(), 0);
    EXPECT_TRUE(wrong.GetMethod<int32_t(int32_t)>("echo").empty());
}

TEST_F(JavaObject, equalsByIdentityOrByJavasEquals) {
    const auto mirror = mirrorClass.NewInstance();
    EXPECT_TRUE(mirror == ObjectBase(mirror));
    EXPECT_TRUE(NewString(u"same") == NewString(u"same"));
    EXPECT_FALSE(mirror == mirrorClass.NewInstance());
    EXPECT_FALSE(mirror == ObjectBase());
}

TEST_F(JavaObject, livesUntilItsLastWrapperOrBoundMethodGoes) {
    auto mirror = mirrorClass.NewInstance();
    const WeakRef<Object<mirrorClass>> weak = mirror;
    // Bound through a temporary wrapper, so once mirror is cleared the bound method alone keeps
    // the object alive.
    auto echo = ObjectBase(mirror).GetMethod<String()>("toString");
    mirror = {};
    GarbageCollect();
    EXPECT_TRUE(weak.Get().IsSet());

    echo = {};
    GarbageCollect();
    EXPECT_FALSE(weak.Get().IsSet());
    EXPECT_FALSE(WeakRef(weak).Get().IsSet());
}

TEST_F(JavaObject, boundMethodsAreEqualForTheSameObjectAndMethod) {
    using Echo = int32_t(int32_t);
    const auto mirror = mirrorClass.NewInstance();
    const auto echo = mirror.GetMethod<Echo>("echo");
    const auto staticEcho = mirrorClass.GetStaticMethod<Echo>("staticEcho");
    // A second wrapper of the same object makes no difference; another instance, two lines down,
    // does.
    EXPECT_TRUE(echo.Equals(Object(mirror).GetMethod<Echo>("echo")));
    EXPECT_TRUE(staticEcho.Equals(mirrorClass.GetStaticMethod<Echo>("staticEcho")));
    EXPECT_FALSE(echo.Equals(mirrorClass.NewInstance().GetMethod<Echo>("echo")));
    EXPECT_FALSE(echo.Equals(staticEcho));
}

TEST_F(JavaObject, isKnownByItsRunTimeClassWhenDynamic) {
    // Allocates without running a constructor, so the fields still have Java's zeros and nulls, as
    // the last check shows.
    const auto mirror = mirrorClass->AllocInstance();
    EXPECT_EQ(GetDynamicClassName(mirror.Get()), "com/korvi/morvik/bridge/Mirror");
    EXPECT_EQ(mirror.GetDynamicClass().GetSignature(), "Lcom/korvi/morvik/bridge/Mirror;");
    const DynamicObject dynamic(mirror.Get());
    EXPECT_EQ(dynamic.Call<int32_t>("echo", 7), 7);
    EXPECT_FALSE(dynamic.GetField<Array<unsigned char>>("bytes").Get().IsSet()) << "no constructor ran";
}

TEST_F(JavaObject, aClassResolvedByManyThreadsAtOnceGivesAllOneLastingReference) {
    // Nothing calls Get on it before the threads do, so they compete for the first resolution.
    const Class late("java/util/Random");
    std::array<jobject, 4> results{};
    // Each thread attaches to Java first and then waits, so the time taken to attach does not
    // spread out the calls to Get.
    std::latch start(results.size());
    {
        // The threads join at the end of this block, so the results are complete before they are
        // counted.
        std::vector<std::jthread> threads;
        for (jobject& result : results) {
            threads.emplace_back([&] {
                VM::GetEnv();
                start.arrive_and_wait();
                result = late.Get();
            });
        }
    }
    EXPECT_EQ(std::ranges::count(results, late.Get()), 4);
    // A local reference would be valid only in the thread that made it.
    EXPECT_EQ(env->GetObjectRefType(late.Get()), JNIGlobalRefType);
}

TEST_F(JavaObject, ourThreadIsAttachedUnderItsNameUntilItEnds) {
    Object<java::lang::Thread> javaThread;
    std::thread([&] {
        // The name has to be set before the first call into Java, because that call attaches the
        // thread and passes the name on.
        pthread_setname_np(pthread_self(), "fx:Loader");
        EXPECT_EQ(mirrorClass.CallStatic<std::string>("describeThread"), "fx:Loader, daemon, system loader");
        javaThread = java::lang::Thread.CallStatic<Object<java::lang::Thread>>("currentThread");
        EXPECT_TRUE(javaThread.Call<bool>("isAlive"));
    }).join();
    // The wrapper outlives the native thread, so Java can still be asked about it after the join.
    EXPECT_FALSE(javaThread.Call<bool>("isAlive"));
}

}
}
