/*
 * Gives Java read and write access to the position and size deltas of a layout session. Getters
 * and setters alike go through Forward, which finds the session behind self and converts the
 * values.
 */
#include "jni/FxNatives.h"
#include "object/FxLayoutSession.h"

namespace morvik::fx {

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxLayoutSession_getDeltaPosition(JNIEnv* env,
                                                                                               jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxLayoutSession::GetDeltaPosition);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxLayoutSession_setDeltaPosition(JNIEnv* env, jobject self,
                                                                                            jobject offset) {
    jni::NativeCall call(env);
    // A null offset is ignored and leaves the session's delta as it was; it does not reset it to
    // zero.
    if (offset) {
        call.Forward(self, &FxLayoutSession::SetDeltaPosition, offset);
    }
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxLayoutSession_getDeltaSize(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxLayoutSession::GetDeltaSize);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxLayoutSession_setDeltaSize(JNIEnv* env, jobject self,
                                                                                        jobject offset) {
    jni::NativeCall call(env);
    // Same rule as for the position: null changes nothing, so clearing the delta takes an offset
    // of zeros.
    if (offset) {
        call.Forward(self, &FxLayoutSession::SetDeltaSize, offset);
    }
}

}
