/*
 * Forwards the weight blending and easing settings of a mesh animation from Java, with the numbers
 * converted to the setters' parameter types.
 */
#include "animation/FxMeshAnimation.h"
#include "jni/AnimationMarshalling.h"

namespace morvik::fx {

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxMeshAnimation_setWeightBlendMode(JNIEnv* env, jobject self,
                                                                                              jint mode) {
    jni::NativeCall call(env);
    call.Forward(self, &FxMeshAnimation::SetWeightBlendMode, mode);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxMeshAnimation_setWeightEasingParameters(
    JNIEnv* env, jobject self, jint easeIn, jfloat easeInLength, jint easeOut, jfloat easeOutLength) {
    jni::NativeCall call(env);
    // Both lengths are floats and both easings ints, so a swapped pair would still compile; keep
    // ease-in before ease-out.
    call.Forward(self, &FxMeshAnimation::SetWeightEasingParameters, easeIn, easeInLength, easeOut, easeOutLength);
}

}
