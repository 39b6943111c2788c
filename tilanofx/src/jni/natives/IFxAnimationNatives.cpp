#include "animation/IFxAnimation.h"
#include "jni/AnimationMarshalling.h"

namespace morvik::fx {

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_IFxAnimation_play(JNIEnv* env, jobject self, jfloat start,
                                                                             jfloat end, jfloat speed, jint mode,
                                                                             jint easing) {
    jni::NativeCall call(env);
    if (const auto animation = call.Object<IFxAnimation>(self)) {
        animation->Play({start, end, speed, call.As<IFxAnimation::Mode>(mode), call.As<IFxAnimation::Easing>(easing)});
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_IFxAnimation_pause(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &IFxAnimation::Pause);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_IFxAnimation_proceed(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &IFxAnimation::Proceed);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_IFxAnimation_stop(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &IFxAnimation::Stop);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_IFxAnimation_reset(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &IFxAnimation::Reset);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_IFxAnimation_complete(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IFxAnimation::Complete);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_IFxAnimation_setPlaybackPercentage(JNIEnv* env, jobject self,
                                                                                              jfloat percentage) {
    jni::NativeCall call(env);
    call.Forward(self, &IFxAnimation::SetPlaybackPercentage, percentage);
}

extern "C" JNIEXPORT jfloat JNICALL Java_com_korvi_morvik_fx_IFxAnimation_getPlaybackPercentage(JNIEnv* env,
                                                                                                jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IFxAnimation::GetPlaybackPercentage);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_IFxAnimation_getName(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IFxAnimation::GetName);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_IFxAnimation_getStartPlayEventSource(JNIEnv* env,
                                                                                                   jobject self) {
    jni::NativeCall call(env);
    const auto animation = call.Object<IFxAnimation>(self);
    return animation ? call.Return(&animation->GetStartPlayEventSource()) : nullptr;
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_IFxAnimation_getStopPlayEventSource(JNIEnv* env,
                                                                                                  jobject self) {
    jni::NativeCall call(env);
    const auto animation = call.Object<IFxAnimation>(self);
    return animation ? call.Return(&animation->GetStopPlayEventSource()) : nullptr;
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_IFxAnimation_getPingPongLoopedEventSource(JNIEnv* env,
                                                                                                        jobject self) {
    jni::NativeCall call(env);
    const auto animation = call.Object<IFxAnimation>(self);
    return animation ? call.Return(&animation->GetPingPongLoopedEventSource()) : nullptr;
}

}
