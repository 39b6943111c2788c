#include "jni/FxNatives.h"
#include "jni/SizeMarshalling.h"
#include "object/FxLayoutSession.h"
#include "object/FxNodeControl.h"

namespace morvik::fx {

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxNodeControl_getVisibility(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxNodeControl::GetVisibility);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxNodeControl_setVisibilityNative(JNIEnv* env, jobject self,
                                                                                             jboolean visible,
                                                                                             jobject onSet,
                                                                                             jobject onFrame) {
    jni::NativeCall call(env);
    if (const auto control = call.Object<FxNodeControl>(self)) {
        control->SetVisibilityFuture(visible, Completing(call.As<Ref<FxFuture>>(onSet)),
                                     Completing(call.As<Ref<FxFuture>>(onFrame)));
    }
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxNodeControl_getHighlight(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxNodeControl::GetHighlight);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxNodeControl_setHighlight(JNIEnv* env, jobject self,
                                                                                      jint argb) {
    jni::NativeCall call(env);
    call.Forward(self, &FxNodeControl::SetHighlight, argb);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxNodeControl_sendToFront(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxNodeControl::SendToFront);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxNodeControl_sendToBack(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxNodeControl::SendToBack);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxNodeControl_getPosition(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxNodeControl::GetPosition);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxNodeControl_setPosition(JNIEnv* env, jobject self,
                                                                                     jobject position) {
    jni::NativeCall call(env);
    if (position) {
        call.Forward(self, &FxNodeControl::SetPosition, position);
    }
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxNodeControl_getWorldPosition(JNIEnv* env,
                                                                                             jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxNodeControl::GetWorldPosition);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxNodeControl_getSize(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxNodeControl::GetSize);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxNodeControl_beginLayoutSession(JNIEnv* env,
                                                                                               jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxNodeControl::BeginLayoutSession);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxNodeControl_getTouchFilter(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxNodeControl::GetTouchFilter);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxNodeControl_setTouchFilter(JNIEnv* env, jobject self,
                                                                                        jboolean filter) {
    jni::NativeCall call(env);
    call.Forward(self, &FxNodeControl::SetTouchFilter, filter);
}

}
