/*
 * Passes a dynamic image's states and pictures from Java to its control. The setters for a
 * drawable, bitmap, image or path share one template, which finds the control, converts the source
 * and lets overload resolution pick the matching SetLoadedImage. The loading and failed states and
 * the size go straight through Forward.
 */
#include "controls/FxDynamicImage.h"
#include "jni/FxNatives.h"
#include "jni/SizeMarshalling.h"

namespace morvik::fx::controls {

namespace {

// Source is named by the caller because a jobject does not tell which C++ type it should become.
template <class Source>
void SetImage(const jni::NativeCall& call, jobject self, jobject source) {
    // When the control is gone, the source is not even converted.
    if (const auto control = call.Object<FxDynamicImage>(self)) {
        control->SetLoadedImage(call.As<Source>(source));
    }
}

}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxDynamicImage_setLoading(JNIEnv* env,
                                                                                              jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxDynamicImage::SetLoading);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxDynamicImage_setFailed(JNIEnv* env,
                                                                                             jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxDynamicImage::SetFailed);
}

// JNI needs the parameter types in the name of an overloaded native: after the double underscore,
// a slash becomes _ and the closing semicolon _2. If the Java parameter changes class, this name
// has to change too, or the method will not be found.
extern "C" JNIEXPORT void JNICALL
Java_com_korvi_morvik_fx_controls_FxDynamicImage_setImage__Landroid_graphics_drawable_Drawable_2(JNIEnv* env,
                                                                                                 jobject self,
                                                                                                 jobject drawable) {
    jni::NativeCall call(env);
    SetImage<tilano::JavaDrawable>(call, self, drawable);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxDynamicImage_setImage__Landroid_graphics_Bitmap_2(
    JNIEnv* env, jobject self, jobject bitmap) {
    jni::NativeCall call(env);
    SetImage<tilano::JavaBitmap>(call, self, bitmap);
}

// An image wrapper whose object is gone reaches SetLoadedImage as null.
extern "C" JNIEXPORT void JNICALL
Java_com_korvi_morvik_fx_controls_FxDynamicImage_setImage__Lcom_korvi_morvik_fx_FxImage_2(JNIEnv* env, jobject self,
                                                                                          jobject image) {
    jni::NativeCall call(env);
    SetImage<Ref<FxImage>>(call, self, image);
}

// The unused number must stay in the signature: JNI passes arguments by position, and without it
// path would receive the wrong one.
extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxDynamicImage_setImageNativeFromPath(
    JNIEnv* env, jobject self, jint /*unused*/, jstring path) {
    jni::NativeCall call(env);
    SetImage<String>(call, self, path);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxDynamicImage_setImageWithRange(JNIEnv* env,
                                                                                                     jobject self,
                                                                                                     jobject image,
                                                                                                     jobject range) {
    jni::NativeCall call(env);
    // Repeats the lookup of SetImage because the range makes a second argument, which that
    // template does not take.
    if (const auto control = call.Object<FxDynamicImage>(self)) {
        control->SetLoadedImage(call.As<Ref<FxImage>>(image), call.As<RectangleI>(range));
    }
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_controls_FxDynamicImage_getSize(JNIEnv* env,
                                                                                              jobject self) {
    jni::NativeCall call(env);
    // SizeMarshalling.h turns the size into a PointF: a control 200 wide and 100 high arrives as x
    // 200, y 100.
    return call.Forward(self, &FxDynamicImage::GetSize);
}

}
