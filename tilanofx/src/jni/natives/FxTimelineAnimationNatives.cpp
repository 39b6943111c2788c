#include "animation/FxTimelineAnimation.h"
#include "jni/FxNatives.h"

namespace morvik::fx {

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxTimelineAnimation_createAnimation(JNIEnv* env, jclass,
                                                                                                  jobject control,
                                                                                                  jstring markerName) {
    jni::NativeCall call(env);
    return call.Return(
        FxTimelineAnimation::CreateAnimation(call.As<Ref<FxTimelineControl>>(control), call.String(markerName)));
}

}
