// The natives of MediaItemWrapper and MusicItemWrapper.

#include "highlight/jni/JavaItems.h"

namespace morvik {

using zarvoapi::IMediaItem;
using zarvoapi::IMusicItem;

// ---- Photos and videos

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_MediaItemWrapper_New(JNIEnv* env, jclass,
                                                                                       jobject item) {
    jni::NativeCall call(env);
    return call.Return<JNIMediaItem::Native>(
        std::make_shared<MediaItemJavaWrapper>(MediaItemJavaWrapper::JavaObject(item)));
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_MediaItemWrapper_nativeGetMediaItemType(JNIEnv* env,
                                                                                                       jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMediaItem::getMediaItemType);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_MediaItemWrapper_nativeGetMediaItemFormat(JNIEnv* env,
                                                                                                         jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMediaItem::getMediaItemFormat);
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_MediaItemWrapper_nativeGetFilename(JNIEnv* env,
                                                                                                     jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMediaItem::getFilename);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_MediaItemWrapper_nativeGetDurationMs(JNIEnv* env,
                                                                                                    jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMediaItem::getDurationMs);
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_MediaItemWrapper_nativeGetId(JNIEnv* env,
                                                                                               jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMediaItem::getId);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_MediaItemWrapper_nativeGetJavaImpl(JNIEnv* env,
                                                                                                     jobject self) {
    jni::NativeCall call(env);
    const auto adapter = std::dynamic_pointer_cast<MediaItemJavaWrapper>(call.Object<IMediaItem>(self));
    return adapter ? call.Return(adapter->GetJavaObject()) : nullptr;
}

// ---- Music

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_MusicItemWrapper_New(JNIEnv* env, jclass,
                                                                                       jobject item) {
    jni::NativeCall call(env);
    return call.Return<JNIMusicItem::Native>(
        std::make_shared<MusicItemJavaWrapper>(MusicItemJavaWrapper::JavaObject(item)));
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_MusicItemWrapper_nativeGetFilename(JNIEnv* env,
                                                                                                     jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMusicItem::getFilename);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_MusicItemWrapper_nativeGetStartTimeMs(JNIEnv* env,
                                                                                                     jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMusicItem::getStartTimeMs);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_MusicItemWrapper_nativeGetEndTimeMs(JNIEnv* env,
                                                                                                   jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMusicItem::getEndTimeMs);
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_MusicItemWrapper_nativeGetId(JNIEnv* env,
                                                                                               jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMusicItem::getId);
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_MusicItemWrapper_nativeGetTitle(JNIEnv* env,
                                                                                                  jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMusicItem::getTitle);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_MusicItemWrapper_nativeGetGenres(JNIEnv* env,
                                                                                                   jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMusicItem::getGenres);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_MusicItemWrapper_nativeGetBeats(JNIEnv* env,
                                                                                                  jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IMusicItem::getBeats);
}

}
