// The natives of the base classes of all wrappers: NativeId, NativeWeakId, NativeReference and FxBase.

#include "core/Version.h"
#include "jni/FxNatives.h"

namespace morvik::fx {

namespace {

NativeWeakId IdOf(jint index, jint code) {
    return {static_cast<uint32_t>(index), code};
}

}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_NativeId_closeNativeWeakId(JNIEnv* env, jclass, jint index,
                                                                                      jint code) {
    jni::NativeCall call(env);
    CloseNativeWeakId(IdOf(index, code));
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_NativeId_disposeNativeWeakId(JNIEnv* env, jclass, jint index,
                                                                                        jint code) {
    jni::NativeCall call(env);
    DisposeNativeWeakId(IdOf(index, code));
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_NativeId_treeDisposeNativeWeakId(JNIEnv* env, jclass,
                                                                                            jint index, jint code) {
    jni::NativeCall call(env);
    TreeDisposeNativeWeakId(IdOf(index, code));
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_NativeWeakId_isNativeWeakIdInvalid(JNIEnv* env, jclass,
                                                                                                  jint index,
                                                                                                  jint code) {
    jni::NativeCall call(env);
    return !GetNativeWeakIdTable().Get(IdOf(index, code));
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_NativeWeakId_disposeAllNativeWeakId(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    DisposeAllNativeWeakId();
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_NativeReference_addReference(JNIEnv* env, jclass,
                                                                                        jint handle) {
    jni::NativeCall call(env);
    return jni::HandleTable::Instance().AddReference(handle);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_NativeReference_removeReference(JNIEnv* env, jclass,
                                                                                           jint handle) {
    jni::NativeCall call(env);
    return jni::HandleTable::Instance().RemoveReference(handle);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxBase_getMajorVersion(JNIEnv*, jclass) {
    return GetMorvikVersionMajor();
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxBase_getMinorVersion(JNIEnv*, jclass) {
    return GetMorvikVersionMinor();
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxBase_getBuildVersion(JNIEnv*, jclass) {
    return GetMorvikVersionBuild();
}

}
