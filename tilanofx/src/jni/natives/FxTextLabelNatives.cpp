#include "controls/FxTextLabel.h"
#include "jni/FxNatives.h"
#include "jni/SizeMarshalling.h"
#include "jni/spans/RichTextMarshalling.h"

namespace morvik::fx::controls {

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_setContent(JNIEnv* env, jobject self,
                                                                                           jobject content) {
    jni::NativeCall call(env);
    if (const auto label = call.Object<FxTextLabel>(self)) {
        label->SetContent(call.As<tilano::RichTextRef>(content));
    }
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_getContent(JNIEnv* env,
                                                                                              jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTextLabel::GetContent);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_setString(JNIEnv* env, jobject self,
                                                                                          jstring text) {
    jni::NativeCall call(env);
    if (const auto label = call.Object<FxTextLabel>(self)) {
        label->SetString(call.String(text));
    }
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_getString(JNIEnv* env,
                                                                                             jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTextLabel::GetString);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_setEllipsize(JNIEnv* env, jobject self,
                                                                                             jint mode) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTextLabel::SetEllipsize, mode);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_getEllipsizeMode(JNIEnv* env,
                                                                                                 jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTextLabel::GetEllipsizeMode);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_setFadeout(JNIEnv* env, jobject self,
                                                                                           jint mode, jfloat strength) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTextLabel::SetFadeout, mode, strength);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_getFadeoutMode(JNIEnv* env,
                                                                                               jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTextLabel::GetFadeoutMode);
}

extern "C" JNIEXPORT jfloat JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_getFadeoutStrength(JNIEnv* env,
                                                                                                     jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTextLabel::GetFadeoutStrength);
}

extern "C" JNIEXPORT jdouble JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_getBaseFontSize(JNIEnv* env,
                                                                                                   jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTextLabel::GetBaseFontSize);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_getLayoutSize(JNIEnv* env,
                                                                                                 jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTextLabel::GetLayoutSize);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxTextLabel_setEnableMarquee(JNIEnv* env,
                                                                                                 jobject self,
                                                                                                 jboolean enable) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTextLabel::SetEnableMarquee, enable);
}

}
