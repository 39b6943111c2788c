#include "controls/FxMesh.h"
#include "jni/FxNatives.h"

template <>
struct morvik::jni::TypeMarshal<morvik::fx::controls::TextureMaps::Enum>
    : RangeCheckedMarshal<fx::controls::TextureMaps::Enum, fx::controls::TextureMaps::None,
                          fx::controls::TextureMaps::Diffuse, "Unknown texture mapping"> {};

namespace morvik::fx::controls {

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_controls_FxMesh_getMeshAnimationCount(JNIEnv* env,
                                                                                                 jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxMesh::GetMeshAnimationCount);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_controls_FxMesh_getMeshAnimationByIndex(JNIEnv* env,
                                                                                                      jobject self,
                                                                                                      jint index) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxMesh::GetMeshAnimationByIndex, index);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_controls_FxMesh_getMeshAnimationByName(JNIEnv* env,
                                                                                                     jobject self,
                                                                                                     jstring name) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxMesh::GetMeshAnimationByName, name);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_controls_FxMesh_getTextureBindingByType(JNIEnv* env,
                                                                                                      jobject self,
                                                                                                      jint type) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxMesh::GetTextureBindingByType, type);
}

}
