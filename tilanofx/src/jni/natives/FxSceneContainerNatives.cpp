#include "animation/FxControlsAnimation.h"
#include "controls/FxSceneContainer.h"
#include "jni/FxNatives.h"

namespace morvik::fx::controls {

using Containers = List<Ref<FxSceneContainer>>;

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_controls_FxSceneContainer_getScene(JNIEnv* env,
                                                                                                 jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxSceneContainer::GetScene);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxSceneContainer_setScene(JNIEnv* env, jobject self,
                                                                                              jobject scene) {
    jni::NativeCall call(env);
    call.Forward(self, &FxSceneContainer::SetScene, scene);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxSceneContainer_removeScene(JNIEnv* env,
                                                                                                 jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxSceneContainer::RemoveScene);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxSceneContainer_moveScene(JNIEnv* env,
                                                                                               jobject self,
                                                                                               jobject target) {
    jni::NativeCall call(env);
    call.Forward(self, &FxSceneContainer::MoveScene, target);
}

// A second name of moveScene.
extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_moveSceneContainer_setScene(JNIEnv* env,
                                                                                                jobject self,
                                                                                                jobject target) {
    Java_com_korvi_morvik_fx_controls_FxSceneContainer_moveScene(env, self, target);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_controls_FxSceneContainer_createControlAnimation(
    JNIEnv* env, jobject self, jfloat duration, jobject scene) {
    jni::NativeCall call(env);
    const auto container = call.Object<FxSceneContainer>(self);
    return container ? call.Return(container->CreateControlAnimation(duration, call.As<Ref<FxScene>>(scene))) : nullptr;
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxSceneContainer_batchSetScenes(
    JNIEnv* env, jclass, jobjectArray containers, jobjectArray scenes) {
    jni::NativeCall call(env);
    FxSceneContainer::BatchSetScenes(call.As<Containers>(containers), call.As<List<Ref<FxScene>>>(scenes));
}

extern "C" JNIEXPORT void JNICALL
Java_com_korvi_morvik_fx_controls_FxSceneContainer_batchRemoveScenes(JNIEnv* env, jclass, jobjectArray containers) {
    jni::NativeCall call(env);
    FxSceneContainer::BatchRemoveScenes(call.As<Containers>(containers));
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_controls_FxSceneContainer_batchMoveScenes(
    JNIEnv* env, jclass, jobjectArray containers, jobjectArray targets) {
    jni::NativeCall call(env);
    FxSceneContainer::BatchMoveScenes(call.As<Containers>(containers), call.As<List<Ref<FxObject>>>(targets));
}

}
