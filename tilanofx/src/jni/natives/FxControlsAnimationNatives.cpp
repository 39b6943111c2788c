// Java cannot put a controls animation together: it gets them, begun, from timeline controls and scene containers.

#include <jni.h>

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxControlsAnimation_createAnimation(JNIEnv*, jclass) {
    return nullptr;
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxControlsAnimation_beginAnimation(JNIEnv*, jobject,
                                                                                                  jobject) {
    return JNI_FALSE;
}
