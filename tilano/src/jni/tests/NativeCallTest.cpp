// The natives of com.korvi.morvik.bridge.NativeChecks, which holds the expectations.

#include "testing/java/BridgeTest.h"

namespace morvik::jni {
namespace {

// Lets Java watch a native object: the text shows which arguments arrived, and the count shows
// whether the object still exists.
class Recorder : public Referenced {
public:
    static inline int32_t live = 0;

    Recorder() { ++live; }
    ~Recorder() override { --live; }

    void Record(tilano::PlaybackMode::Enum mode, tilano::Interpolate::Function easing, const String& text) {
        // Puts the converted arguments in one text: mode 1, easing 2 and "a" give "1 2 a".
        m_recorded = Format(u"%d %d %s", int32_t{mode}, int32_t{easing}, text);
    }
    const String& Recorded() const { return m_recorded; }

private:
    String m_recorded;
};

constexpr StaticClass<"com/korvi/morvik/bridge/NativeChecks"> checksClass;
constexpr StaticClass<"com/korvi/morvik/bridge/NativeChecks$Recorder"> recorderClass;

}

// Ties Ref<Recorder> to its Java class. It has to precede the natives that convert such
// references, and to stand outside the unnamed namespace, because a specialization belongs in a
// namespace that encloses the template.
template <>
struct TypeMarshal<Ref<Recorder>> : HandleMarshal<Recorder, recorderClass> {};

extern "C" {

// JNI finds a native by this name, in which _00024 is the escape for the $ of a nested class.
// Renaming the Java class or method breaks the link.
JNIEXPORT void JNICALL Java_com_korvi_morvik_bridge_NativeChecks_00024Recorder_record(JNIEnv* env, jobject self,
                                                                                      jint mode, jint easing,
                                                                                      jstring text) {
    NativeCall call(env);
    // The parameter types of Record decide the conversions: two ints become enums and the jstring
    // a String.
    call.Forward(self, &Recorder::Record, mode, easing, text);
}

JNIEXPORT jstring JNICALL Java_com_korvi_morvik_bridge_NativeChecks_00024Recorder_recorded(JNIEnv* env, jobject self) {
    NativeCall call(env);
    return call.Forward(self, &Recorder::Recorded);
}

JNIEXPORT jobject JNICALL Java_com_korvi_morvik_bridge_NativeChecks_00024Recorder_self(JNIEnv* env, jobject self) {
    NativeCall call(env);
    return call.Return(call.Object<Recorder>(self));
}

JNIEXPORT jobject JNICALL Java_com_korvi_morvik_bridge_NativeChecks_create(JNIEnv* env, jclass) {
    NativeCall call(env);
    // The native reference is a temporary, so after this statement the recorder lives only as long
    // as something on the Java side holds it.
    return call.Return(MakeRef<Recorder>());
}

JNIEXPORT jint JNICALL Java_com_korvi_morvik_bridge_NativeChecks_liveRecorders(JNIEnv*, jclass) {
    return Recorder::live;
}

JNIEXPORT jint JNICALL Java_com_korvi_morvik_bridge_NativeChecks_addReference(JNIEnv*, jclass, jint handle) {
    return HandleTable::Instance().AddReference(handle);
}

JNIEXPORT jint JNICALL Java_com_korvi_morvik_bridge_NativeChecks_removeReference(JNIEnv*, jclass, jint handle) {
    return HandleTable::Instance().RemoveReference(handle);
}

JNIEXPORT void JNICALL Java_com_korvi_morvik_bridge_NativeChecks_throwAround(JNIEnv* env, jclass, jobject recorder) {
    NativeCall call(env);
    const auto inner = checksClass.CallStatic<String>("catchInner", Object<recorderClass>(recorder));
    // Control goes on to the next line after Throw. JNI permits very few calls while an exception
    // is pending, so this one has to wait until the collection is done.
    Throw(kIllegalStateException, Format("outer, after %s", inner));
    GarbageCollect();  // Java may still be called
}
}

TEST(NativeCall, convertsForwardsAndThrowsLast) {
    EXPECT_TRUE(test::RunJUnit("com.korvi.morvik.bridge.NativeChecks"));
}

TEST(HandleTable, findsAnObjectOnlyAsWhatItIs) {
    // Shares only the base class with Recorder. A lookup under this type must come back empty, not
    // with a recorder cast to the wrong class.
    struct Other : Referenced {};
    const Ref<Recorder> recorder = MakeRef<Recorder>();
    const Handle handle(recorder.get());
    EXPECT_EQ(HandleTable::Instance().Find<Recorder>(handle.Value()), recorder);
    EXPECT_FALSE(HandleTable::Instance().Find<Other>(handle.Value()));
    EXPECT_EQ(Handle(nullptr).Value(), 0);
}

}
