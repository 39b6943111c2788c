#include "controls/FxTextureBinding.h"
#include "jni/FxNatives.h"

template <>
struct morvik::jni::TypeMarshal<morvik::fx::MeshScale::Enum>
    : RangeCheckedMarshal<fx::MeshScale::Enum, fx::MeshScale::Keep, fx::MeshScale::ToImage, "Unknown mesh scale mode"> {
};

namespace morvik::fx {

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxTextureBinding_setImage(JNIEnv* env, jobject self,
                                                                                     jobject image, jint mode) {
    jni::NativeCall call(env);
    call.Forward(self, &FxTextureBinding::SetImage, image, mode);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxTextureBinding_convertToStreamingTexture(JNIEnv* env,
                                                                                                         jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTextureBinding::ConvertToStreamingTexture);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxTextureBinding_convertToVideoTexture(JNIEnv* env,
                                                                                                     jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxTextureBinding::ConvertToVideoTexture);
}

}
