/*
 * Checks the native objects and their Java peers in two ways: inside a JVM that the test itself
 * calls into, and through child Java programs whose exit code and output are examined. Probe,
 * Stranger and Echo are native types that the exported functions at the end create for Java. A
 * message given to a Probe is posted to the timeline and raised there from its source, and an Echo
 * turns a message it receives into another Send on the Probe it holds.
 */
#include "host/FxPaceMaker.h"
#include "host/FxType.h"
#include "host/HostCalls.h"
#include "host/ids/NativeIdReferenced.h"
#include "host/messages/MessageSource.h"
#include "jni/FxNatives.h"
#include "jni/IMessageSourceJavaBase.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"
#include "testing/java/ChildJvm.h"

namespace morvik::fx {
namespace {

class Probe : public FxType<Probe, FxBase> {
public:
    static constexpr TypeIdentity kIdentity{Guid("{00000000-0000-0000-0000-000000000001}"), u"Probe"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/Probe"> s_javaWrapperClass{};

    Probe() { ++count; }
    ~Probe() override { --count; }

    Ref<FxBase> Self() { return this; }
    IMessageSource<String>* Source() { return &m_source; }
    void Send(const String& message) {
        // The message is captured by value, because the caller's string may be gone by the time
        // the timeline runs this.
        PostLater(Rule::Timeline, [this, message] { m_source.RaiseMessage(message); }, this);
    }

    // Probes alive at the moment, counted by constructor and destructor and read by Java. It is
    // atomic because the last reference to a probe may be dropped on another thread than the one
    // that made it.
    static inline std::atomic<int> count = 0;

private:
    MessageSource<String> m_source;
};

class Stranger : public NativeWeakIdReferencedBase {
public:
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/Probe$Stranger"> s_javaWrapperClass{};
};

class Echo final : public IMessageSourceJavaBase {
public:
    explicit Echo(const Ref<Probe>& probe) : m_probe(probe) {}
    void OnMessageReceived(jobject message) override { m_probe->Send(jni::FromJni<String>(message)); }

private:
    // A strong reference, so the probe lives at least as long as the listener does.
    const Ref<Probe> m_probe;
};

using Wrappers = test::HostedJvmTest;

TEST_F(Wrappers, passTheirChecksInJava) {
    EXPECT_TRUE(test::RunJUnit("com.korvi.morvik.fx.WrapperChecks"));
}

TEST_F(Wrappers, aPaceMakersPeerTicksUntilItIsClosed) {
    Event tick;
    const auto paceMaker = MakeRef<FxPaceMaker>(/*notifyOnDemand=*/true, /*unlockFramerate=*/false, 1);
    paceMaker->SetNotifyEvents({&tick});
    const auto peer = FxPaceMaker::s_javaWrapperClass.NewInstance(paceMaker.get());

    peer.Call("notifyEvents");
    // A wait of 0 leaves no time for a late signal: the event has to be set by the time the Java
    // call returns.
    EXPECT_TRUE(tick.Wait(0));

    peer.Call("close");
    // Closing twice must give up the peer's reference only once. Afterwards the test's own pointer
    // has to be the only one left.
    peer.Call("close");
    EXPECT_TRUE(paceMaker->IsUniquelyReferenced());
    jni::FlagExceptionHandler handler;
    peer.Call("notifyEvents");
    EXPECT_TRUE(handler.ExceptionOccurred());
}

TEST(RunningJvm, endsAtOnceHoweverItEnds) {
    // Only the first entry spells out std::pair. The element type of the list is deduced from it,
    // and the other braces are converted to that type.
    for (const auto& [way, exitCode] : {std::pair{"return", 0}, {"exit", 3}, {"exit in a callback", 3}, {"throw", 1}}) {
        const auto ending = test::ChildJvm{.mainClass = "com.korvi.morvik.fx.Ending", .arguments = {way}}.Run();
        EXPECT_EQ(ending.exitCode, exitCode) << way << "\n" << ending.output;
    }
}

TEST(RunningJvm, leavesItsShadersToTheNextOneHoweverItEnds) {
    const test::RunningHost host;
    test::SceneFolder files;
    const Ref<tilano::Timeline> root = test::AddTimeline(nullptr, u"Root");
    test::AddSprite(*root, {0, 0, 32, 24}, test::MakeQuadrants(32, 24));
    const std::string scene = files.Save(*root).ToStdString();

    for (const auto& [way, exitCode] : {std::pair{"return", 0}, {"exit in a callback", 3}}) {
        SCOPED_TRACE(way);
        // Made anew for each way of ending, so the first run of each starts with an empty cache.
        const test::TemporaryFolder cache;
        const test::ChildJvm program{.mainClass = "com.korvi.morvik.fx.Showing",
                                     .arguments = {scene, cache.Path(), way},
                                     .environment = {{"MORVIK_LOG", "warning"}}};
        // The first run must report a missing shader and the second must not, which shows that the
        // first one stored its shaders although it may have ended by an exit in a callback.
        for (const bool compiles : {true, false}) {
            const auto ending = program.Run();
            EXPECT_EQ(ending.output.find("Shader not found in cache") != std::string::npos, compiles);
            EXPECT_EQ(ending.exitCode, exitCode) << ending.output;
        }
    }
}

}

extern "C" {

JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_Probe_create(JNIEnv* env, jclass) {
    return jni::NativeCall(env).Return<Ref<Probe>>(MakeRef<NativeIdReferenced<Probe>>());
}

JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_Probe_count(JNIEnv*, jclass) {
    return Probe::count;
}

JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_Probe_createStranger(JNIEnv* env, jclass) {
    return jni::NativeCall(env).Return<Ref<Stranger>>(MakeRef<NativeIdReferenced<Stranger>>());
}

JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_Probe_createEcho(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    // The listener is handed over as a unique_ptr, so from here on NewJavaListener owns it.
    return call.Return(NewJavaListener(std::make_unique<Echo>(call.Object<Probe>(self))));
}

JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_Probe_self(JNIEnv* env, jobject self) {
    return jni::NativeCall(env).Forward(self, &Probe::Self);
}

JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_Probe_source(JNIEnv* env, jobject self) {
    return jni::NativeCall(env).Forward(self, &Probe::Source);
}

JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_Probe_send(JNIEnv* env, jobject self, jstring message) {
    jni::NativeCall(env).Forward(self, &Probe::Send, message);
}
}

}
