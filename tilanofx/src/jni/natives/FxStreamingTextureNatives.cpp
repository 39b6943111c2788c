#include "controls/FxStreamingTexture.h"
#include "jni/FxNatives.h"

namespace morvik::fx::controls {

extern "C" JNIEXPORT jobject JNICALL
Java_com_korvi_morvik_fx_controls_FxStreamingTexture_nativeGetSurfaceTexture(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxStreamingTexture::GetSurfaceTexture);
}

extern "C" JNIEXPORT void JNICALL
Java_com_korvi_morvik_fx_controls_FxStreamingTexture_nativeReleaseSurfaceTexture(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxStreamingTexture::ReleaseSurfaceTexture);
}

extern "C" JNIEXPORT jobject JNICALL
Java_com_korvi_morvik_fx_controls_FxStreamingTexture_nativeGetBackbuffer(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxStreamingTexture::GetBackbuffer);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_controls_FxStreamingTexture_nativeSwap(JNIEnv* env,
                                                                                                      jobject self,
                                                                                                      jobject first,
                                                                                                      jobject second) {
    jni::NativeCall call(env);
    const auto control = call.Object<FxStreamingTexture>(self);
    if (!control) {
        return JNI_FALSE;
    }
    control->Swap(Completing(call.As<Ref<FxFuture>>(first)), Completing(call.As<Ref<FxFuture>>(second)));
    return JNI_TRUE;
}

}
