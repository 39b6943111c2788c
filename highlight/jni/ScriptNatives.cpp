#include "highlight/jni/ZarvoNatives.h"

namespace morvik {

using zarvoapi::IScript;

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_ScriptWrapper_nativeGetPlaybackTimeMs(JNIEnv* env,
                                                                                                     jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IScript::getPlaybackTimeMs);
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_ScriptWrapper_nativeSerialize(JNIEnv* env,
                                                                                                jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IScript::serialize);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_ScriptWrapper_nativeGetMusicItem(JNIEnv* env,
                                                                                                   jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IScript::getMusicItem);
}

extern "C" JNIEXPORT jint JNICALL
Java_com_korvi_brevan_engine_ScriptWrapper_nativeGetMediaItemContentSelectionCount(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IScript::getMediaItemContentSelectionCount);
}

extern "C" JNIEXPORT jstring JNICALL
Java_com_korvi_brevan_engine_ScriptWrapper_nativeGetMediaItemContentSelectionId(JNIEnv* env, jobject self, jint index) {
    jni::NativeCall call(env);
    return call.Forward(self, &IScript::getMediaItemContentSelectionId, index);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_ScriptWrapper_nativeGetMediaItemContentSelectionStartMs(
    JNIEnv* env, jobject self, jint index) {
    jni::NativeCall call(env);
    return call.Forward(self, &IScript::getMediaItemContentSelectionStartMs, index);
}

extern "C" JNIEXPORT jint JNICALL
Java_com_korvi_brevan_engine_ScriptWrapper_nativeGetMediaItemContentSelectionDurationMs(JNIEnv* env, jobject self,
                                                                                        jint index) {
    jni::NativeCall call(env);
    return call.Forward(self, &IScript::getMediaItemContentSelectionDurationMs, index);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_ScriptWrapper_nativeUpdateForTrimmedMedia(JNIEnv* env,
                                                                                                         jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &IScript::updateForTrimmedMedia);
}

}
