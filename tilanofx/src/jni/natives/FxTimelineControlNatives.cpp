#include "animation/FxControlsAnimation.h"
#include "animation/FxTimelineAnimation.h"
#include "jni/FxNatives.h"
#include "object/FxTimelineControl.h"

namespace morvik::jni {

constexpr StaticClass<"com/korvi/morvik/fx/FxPlaybackInfo"> javaPlaybackInfo;
constexpr StaticClass<"com/korvi/morvik/fx/Marker"> javaMarker;

template <>
struct TypeMarshal<fx::FxPlaybackInfo> {
    using JavaForm = Object<javaPlaybackInfo>;

    static JavaForm Marshal(const fx::FxPlaybackInfo& info) {
        return javaPlaybackInfo.NewInstance(info.m_markerName, info.m_playbackMode, info.m_playbackSpeed,
                                            info.m_function, info.m_result);
    }
};

template <>
struct TypeMarshal<tilano::Marker> {
    using JavaForm = Object<javaMarker>;

    static JavaForm Marshal(const tilano::Marker& marker) {
        const JavaForm peer = javaMarker.NewInstance();
        peer.GetField<String>("Name").Set(marker.name);
        peer.GetField<int32_t>("StartFrame").Set(marker.startFrame);
        peer.GetField<int32_t>("EndFrame").Set(marker.EndFrame());
        return peer;
    }
};

}

namespace morvik::fx {

// ---- Playing

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_playFrames(JNIEnv* env, jobject self,
                                                                                        jint start, jint end, jint mode,
                                                                                        jfloat speed, jboolean notify,
                                                                                        jint delay, jint easing) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTimelineControl::PlayFrames, start, end, mode, speed, notify, delay, easing);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_playWithName(JNIEnv* env, jobject self,
                                                                                          jstring name, jint start,
                                                                                          jint end, jint mode,
                                                                                          jfloat speed, jboolean notify,
                                                                                          jint delay, jint easing) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTimelineControl::PlayWithName, name, start, end, mode, speed, notify, delay, easing);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_playMarker(JNIEnv* env, jobject self,
                                                                                        jstring name, jint mode,
                                                                                        jfloat speed, jboolean notify,
                                                                                        jint delay, jint easing) {
    jni::NativeCall call(env);
    using ByName = bool (FxTimelineControl::*)(const String&, FxTimelineControl::Mode, RealFloat, bool, RealFloat,
                                               FxTimelineControl::Easing);
    call.Forward(self, ByName{&FxTimelineControl::PlayMarker}, name, mode, speed, notify, delay, easing);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_stop(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTimelineControl::Stop);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_continuePlay(JNIEnv* env,
                                                                                              jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTimelineControl::Continue);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_isPlaying(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTimelineControl::IsPlaying);
}

extern "C" JNIEXPORT jfloat JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_getFrame(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTimelineControl::GetFrame);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_setFrame(JNIEnv* env, jobject self,
                                                                                      jfloat frame) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTimelineControl::SetFrame, frame);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_setAsync(JNIEnv* env, jobject self,
                                                                                      jboolean async) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTimelineControl::SetAsync, async);
}

extern "C" JNIEXPORT jobject JNICALL
Java_com_korvi_morvik_fx_FxTimelineControl_getPlaybackCompleteSource(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    const auto control = call.Object<FxTimelineControl>(self);
    return control ? call.Return(&control->GetPlaybackCompleteSource()) : nullptr;
}

// ---- Markers

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_getMarker(JNIEnv* env, jobject self,
                                                                                          jstring name) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTimelineControl::GetMarker, name);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_containsMarker(JNIEnv* env,
                                                                                                jobject self,
                                                                                                jstring name) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTimelineControl::ContainsMarker, name);
}

// ---- Animations

extern "C" JNIEXPORT jobject JNICALL
Java_com_korvi_morvik_fx_FxTimelineControl_getTimelineAnimationByMarkerName(JNIEnv* env, jobject self, jstring name) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTimelineControl::GetTimelineAnimationByMarkerName, name);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_createControlAnimation(
    JNIEnv* env, jobject self, jfloat duration, jstring markerName) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTimelineControl::CreateControlAnimation, duration, markerName);
}

// ---- Freezing and snapshots

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_freezeNative(JNIEnv* env, jobject self,
                                                                                          jfloat scale) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTimelineControl::Freeze, scale);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_pulseFreeze(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTimelineControl::PulseFreeze);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_thaw(JNIEnv* env, jobject self,
                                                                                  jboolean keepResources) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTimelineControl::Thaw, keepResources);
}

extern "C" JNIEXPORT jboolean JNICALL
Java_com_korvi_morvik_fx_FxTimelineControl_waitForPendingFreezes(JNIEnv* env, jobject self, jint milliseconds) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTimelineControl::WaitForFreeze, milliseconds);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTimelineControl_nativeGetSnapshot(
    JNIEnv* env, jobject self, jobject future, jobject area, jfloat scale) {
    jni::NativeCall call(env);
    const auto control = call.Object<FxTimelineControl>(self);
    const auto picture = call.As<Ref<FxFuture>>(future);
    if (control && picture) {
        control->GetSnapshot([picture](const tilano::JavaBitmap& bitmap) { picture->Set(bitmap); },
                             call.As<RectangleI>(area), scale);
    }
}

}
