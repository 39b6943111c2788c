// The natives of FxImage and FxImageManager.

#include "drawables/EdgeSoft.h"
#include "image/FxImageManager.h"
#include "jni/EntryCall.h"

namespace morvik::fx {

using tilano::JavaBitmap;
using tilano::JavaDrawable;

namespace {

// Shared body of the createImage overloads; Source selects both the conversion and the manager's
// CreateImage. Java gets null if the host cannot start.
template <class Source>
jobject CreateImage(JNIEnv* env, jobject source) {
    const EntryCall call(env);
    FxHost* host = call.GetHost();
    return host ? call.Return(host->GetFxImageManager()->CreateImage(call.As<Source>(source))) : nullptr;
}

// Source is deduced from the manager method passed in, so the callers name only the method and
// cannot pair it with the wrong list type.
template <class Source>
jobjectArray CreateImages(JNIEnv* env, jobjectArray sources,
                          FxImageManager::ImageList (FxImageManager::*create)(const List<Source>&)) {
    const EntryCall call(env);
    // A null array gives null back, not an empty array, and the manager is not asked.
    if (!call.GetHost() || !sources) {
        return nullptr;
    }
    // The reference keeps the manager alive until the images have been made and converted.
    const Ref<FxImageManager> manager = call.GetHost()->GetFxImageManager();
    return call.Return((*manager.*create)(call.As<List<Source>>(sources)));
}

}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxImage_applyStaticAntiAlias(JNIEnv* env, jobject self,
                                                                                        jint level) {
    jni::NativeCall call(env);
    const auto image = call.Object<FxImage>(self);
    // The && yields a bool, so Java receives 1 when the image exists and the call reports a
    // nonzero result, otherwise 0. A missing image ends the expression before level is used.
    return image && image->ApplyStaticAntiAlias(static_cast<AntiAliasLevel::Enum>(level), tilano::EdgeSoft::AllEdges);
}

// The three overloads carry their parameter type in the name, as JNI requires, and differ only in
// the Source they pick.
extern "C" JNIEXPORT jobject JNICALL
Java_com_korvi_morvik_fx_FxImageManager_createImage__Landroid_graphics_Bitmap_2(JNIEnv* env, jclass, jobject bitmap) {
    return CreateImage<JavaBitmap>(env, bitmap);
}

extern "C" JNIEXPORT jobject JNICALL
Java_com_korvi_morvik_fx_FxImageManager_createImage__Landroid_graphics_drawable_Drawable_2(JNIEnv* env, jclass,
                                                                                           jobject drawable) {
    return CreateImage<JavaDrawable>(env, drawable);
}

extern "C" JNIEXPORT jobject JNICALL
Java_com_korvi_morvik_fx_FxImageManager_createImage__Ljava_lang_String_2(JNIEnv* env, jclass, jstring path) {
    return CreateImage<String>(env, path);
}

// The natives for arrays have distinct Java names and therefore need no type suffix.
extern "C" JNIEXPORT jobjectArray JNICALL
Java_com_korvi_morvik_fx_FxImageManager_createImageFromBitmaps(JNIEnv* env, jclass, jobjectArray bitmaps) {
    return CreateImages(env, bitmaps, &FxImageManager::CreateImageFromBitmaps);
}

extern "C" JNIEXPORT jobjectArray JNICALL
Java_com_korvi_morvik_fx_FxImageManager_createImageFromDrawables(JNIEnv* env, jclass, jobjectArray drawables) {
    return CreateImages(env, drawables, &FxImageManager::CreateImageFromDrawables);
}

extern "C" JNIEXPORT jobjectArray JNICALL
Java_com_korvi_morvik_fx_FxImageManager_createImageFromPaths(JNIEnv* env, jclass, jobjectArray paths) {
    return CreateImages(env, paths, &FxImageManager::CreateImageFromPaths);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxImageManager_getHashSize(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    // Goes through Instance with a plain NativeCall, not an EntryCall, so that merely asking for
    // the size does not start the host.
    return FxHost::Instance().GetFxImageManager()->GetHashSize();
}

}
