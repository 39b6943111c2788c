#include "jni/HostNatives.h"

namespace morvik::fx {

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxTextureLibrary_addLibraryFromFile(JNIEnv* env, jclass,
                                                                                                   jstring path,
                                                                                                   jint addToIndex) {
    return ForwardToHost(env, &FxHost::AddLibraryFromFile, path, addToIndex);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxTextureLibrary_addLibraryFromAPK(JNIEnv* env, jclass,
                                                                                                  jstring apkName,
                                                                                                  jstring assetName,
                                                                                                  jint addToIndex) {
    return ForwardToHost(env, &FxHost::AddLibraryFromAPK, apkName, assetName, addToIndex);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxTextureLibrary_addLibraryFromAssetManager(
    JNIEnv* env, jclass, jobject assetManager, jstring apkName, jstring assetName, jint addToIndex) {
    return ForwardToHost(env, &FxHost::AddLibraryFromAssetManager, assetManager, apkName, assetName, addToIndex);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxTextureLibrary_addLibrariesFromAPK(
    JNIEnv* env, jclass, jobjectArray apkNames, jobjectArray assetNames, jintArray addToIndex) {
    return ForwardToHost(env, &FxHost::AddLibrariesFromAPK, apkNames, assetNames, addToIndex);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxTextureLibrary_addLibrariesFromAssetManager(
    JNIEnv* env, jclass, jobjectArray assetManagers, jobjectArray apkNames, jobjectArray assetNames,
    jintArray addToIndex) {
    return ForwardToHost(env, &FxHost::AddLibrariesFromAssetManager, assetManagers, apkNames, assetNames, addToIndex);
}

}
