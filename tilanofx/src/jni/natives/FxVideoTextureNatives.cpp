#include "controls/FxVideoTexture.h"
#include "jni/FxNatives.h"

namespace morvik::fx::controls {

extern "C" JNIEXPORT jobject JNICALL
Java_com_korvi_morvik_fx_controls_FxVideoTexture_nativeGetSurfaceTexture(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxVideoTexture::GetSurfaceTexture);
}

extern "C" JNIEXPORT jboolean JNICALL
Java_com_korvi_morvik_fx_controls_FxVideoTexture_nativeReleaseSurfaceTexture(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxVideoTexture::ReleaseSurfaceTexture);
}

}
