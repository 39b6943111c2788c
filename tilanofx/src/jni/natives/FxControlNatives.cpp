/*
 * Returns a control's view to Java, leaving object lookup and result conversion to Forward.
 */
#include "jni/FxNatives.h"
#include "object/FxControl.h"
#include "view/FxView.h"

namespace morvik::fx {

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxControl_getViewObject(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxControl::GetView);
}

}
