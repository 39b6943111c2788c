/*
 * Lets Java create an animation bundle and add animations to it. Creation opens an EntryCall,
 * since an application may begin here; adding needs an existing bundle and does nothing if self no
 * longer has one.
 */
#include "animation/FxAnimationBundle.h"
#include "jni/AnimationMarshalling.h"

namespace morvik::fx {

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxAnimationBundle_createAnimationBundle(JNIEnv* env,
                                                                                                      jclass) {
    const EntryCall call(env);
    return call.Return(FxAnimationBundle::CreateAnimationBundle());
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxAnimationBundle_addAnimation(
    JNIEnv* env, jobject self, jobject animation, jint addMode, jfloat start, jfloat end, jfloat delay, jint playMode) {
    jni::NativeCall call(env);
    if (const auto bundle = call.Object<FxAnimationBundle>(self)) {
        const BundlePlacement placement{call.As<FxAnimationBundleAddMode::Enum>(addMode), start, end, delay,
                                        call.As<IFxAnimation::Mode>(playMode)};
        // A wrapper whose animation is gone converts to null, so AddAnimation can be handed a null
        // reference.
        bundle->AddAnimation(call.As<Ref<IFxAnimation>>(animation), placement);
    }
}

}
