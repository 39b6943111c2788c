/*
 * Creates the Java source and marks its handle for as long as both ends stand, then tells it when
 * the native end goes.
 */
#include "jni/MessageMarshalling.h"

namespace morvik::fx {

JavaSourcePeer::JavaSourcePeer() : m_untilFirstGet(s_javaClass.NewInstance()), m_javaSource(m_untilFirstGet) {
    constexpr int32_t kHasNativeEnd = 1;
    m_untilFirstGet.GetField<int32_t>("nativeHandle").Set(kHasNativeEnd);
}

JavaSourcePeer::~JavaSourcePeer() {
    Get().Call("onNativeEndGone");
}

JavaSourcePeer::JavaObject JavaSourcePeer::Get() {
    // A strong reference is taken before the member's is dropped; otherwise the source could be
    // collected between the two lines.
    JavaObject javaSource = m_javaSource.Get();
    m_untilFirstGet = {};
    return javaSource;
}

}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_MessageSourceNative_deleteNative(JNIEnv* env, jobject self) {
    morvik::jni::NativeCall call(env);
    morvik::fx::JavaSourcePeer::JavaObject(self).GetField<int32_t>("nativeHandle").Set(0);
}
