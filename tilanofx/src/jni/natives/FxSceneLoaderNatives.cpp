#include "jni/FxNatives.h"
#include "view/SceneLoader.h"

namespace morvik::fx {

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxSceneLoader_create(JNIEnv* env, jclass, jstring path) {
    const EntryCall call(env);
    return call.Return(SceneLoader::CreateInstance(call.String(path)));
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxSceneLoader_createFromAsset(JNIEnv* env, jclass,
                                                                                            jobject assets,
                                                                                            jstring path) {
    const EntryCall call(env);
    return call.Return(SceneLoader::CreateInstance(call.As<tilano::AssetManagerObject>(assets), call.String(path)));
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxSceneLoader_preLoad(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &SceneLoader::PreLoad);
}

}
