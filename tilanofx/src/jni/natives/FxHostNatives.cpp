// The natives that ask something of the frame loop.

#include "host/FxHost.h"
#include "host/FxPaceMaker.h"
#include "jni/FxNatives.h"

template <>
struct morvik::jni::TypeMarshal<morvik::Ref<morvik::fx::FxPaceMaker>>
    : HandleMarshal<fx::FxPaceMaker, fx::FxPaceMaker::s_javaWrapperClass> {};

namespace morvik::fx {

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxHost_TrimMemory(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    if (FxHost* host = FxHost::GetHost()) {
        host->TrimMemory();
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPaceMaker_notifyEvents(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxPaceMaker::NotifyEvents);
}

// A decoder's thread may come here while the host shuts down, or after: that must neither wait nor start it again.
extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_SurfaceTexture_nativeOnFrameAvailable(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    FxHost::Instance().RenderFrameOnly();
}

}
