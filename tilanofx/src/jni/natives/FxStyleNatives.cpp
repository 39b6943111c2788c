#include "jni/HostNatives.h"

namespace morvik::fx {

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxStyle_pushStyleSheetFromFile(JNIEnv* env, jclass,
                                                                                              jstring path) {
    return ForwardToHost(env, &FxHost::PushStyleSheetFromFile, path);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxStyle_pushStyleSheetFromApk(JNIEnv* env, jclass,
                                                                                             jstring apkPath,
                                                                                             jstring assetPath) {
    return ForwardToHost(env, &FxHost::PushStyleSheetFromApk, apkPath, assetPath);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxStyle_pushStyleSheetFromAssetManager(
    JNIEnv* env, jclass, jobject assetManager, jstring assetPath) {
    return ForwardToHost(env, &FxHost::PushStyleSheetFromAssetManager, assetManager, assetPath);
}

}
