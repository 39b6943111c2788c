#include "jni/FxNatives.h"
#include "view/FxScene.h"

namespace morvik::fx {

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxScene_create__Lcom_korvi_morvik_fx_FxSceneLoader_2Z(
    JNIEnv* env, jclass, jobject loader, jboolean visible) {
    const EntryCall call(env);
    return call.Return(FxScene::Create(call.As<Ref<SceneLoader>>(loader), visible));
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxScene_create__Ljava_lang_String_2Z(JNIEnv* env, jclass,
                                                                                                   jstring path,
                                                                                                   jboolean visible) {
    const EntryCall call(env);
    return call.Return(FxScene::Create(call.String(path), visible));
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxScene_load(JNIEnv* env, jobject self, jstring path,
                                                                            jboolean visible) {
    jni::NativeCall call(env);
    const auto scene = call.Object<FxScene>(self);
    return scene && scene->Load(call.String(path), visible);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxScene_unload(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxScene::Unload);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxScene_destroyScene(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    if (const auto scene = call.As<Ref<FxScene>>(self)) {
        scene->DestroyScene();
    }
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_morvik_fx_FxScene_getLoadedFile(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxScene::GetLoadedFile);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxScene_isFileLoaded(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxScene::IsFileLoaded);
}

}
