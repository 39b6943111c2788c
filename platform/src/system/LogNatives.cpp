/*
 * Passes Java's messages to the native log, as arguments of "%s" so that percent signs in them
 * stay text.
 */
#include "android/log.h"
#include "jni/JavaText.h"

using morvik::platform::FromJava;

extern "C" JNIEXPORT void JNICALL Java_android_util_Log_println(JNIEnv* env, jclass, jint priority, jstring tag,
                                                                jstring message) {
    __android_log_print(priority, FromJava(env, tag).c_str(), "%s", FromJava(env, message).c_str());
}
