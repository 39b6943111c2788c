#include "jni/Invoke.h"

#include "jni/CheckedCalls.h"
#include "jni/EntryPoints.h"

namespace morvik::jni {

template <class J>
J Invoke<J>::CallMethod(JNIEnv* env, jobject javaObject, jmethodID methodID, const jvalue* args) {
    if constexpr (std::is_void_v<J>) {
        return CHECKED_IN_WRAPPER_AS("env->CallVoidMethodV(javaObject, methodID, args)",
                                     env->CallVoidMethodA(javaObject, methodID, args));
    } else if constexpr (std::is_pointer_v<J>) {
        return CHECKED_IN_WRAPPER_AS("env->CallObjectMethodV(javaObject, methodID, args)",
                                     env->CallObjectMethodA(javaObject, methodID, args));
    } else {
        return CHECKED_IN_WRAPPER_AS("(env->*FCallMethodV)(javaObject, methodID, args)",
                                     (env->*EntryPoints<J>::callMethod)(javaObject, methodID, args));
    }
}

template <class J>
J Invoke<J>::CallStaticMethod(JNIEnv* env, jclass javaClass, jmethodID methodID, const jvalue* args) {
    if constexpr (std::is_void_v<J>) {
        return CHECKED_IN_WRAPPER_AS("env->CallStaticVoidMethodV(javaClass, methodID, args)",
                                     env->CallStaticVoidMethodA(javaClass, methodID, args));
    } else if constexpr (std::is_pointer_v<J>) {
        return CHECKED_IN_WRAPPER_AS("env->CallStaticObjectMethodV(javaClass, methodID, args)",
                                     env->CallStaticObjectMethodA(javaClass, methodID, args));
    } else {
        return CHECKED_IN_WRAPPER_AS("(env->*FCallStaticMethodV)(javaClass, methodID, args)",
                                     (env->*EntryPoints<J>::callStaticMethod)(javaClass, methodID, args));
    }
}

template <class J>
J FieldAccess<J>::GetField(JNIEnv* env, jobject javaObject, jfieldID fieldID) {
    if constexpr (std::is_pointer_v<J>) {
        return CHECKED_IN_WRAPPER(env->GetObjectField(javaObject, fieldID));
    } else {
        return CHECKED_IN_WRAPPER_AS("(env->*FGetField)(javaObject, fieldID)",
                                     (env->*EntryPoints<J>::getField)(javaObject, fieldID));
    }
}

template <class J>
void FieldAccess<J>::SetField(JNIEnv* env, jobject javaObject, jfieldID fieldID, J value) {
    if constexpr (std::is_pointer_v<J>) {
        CHECKED_IN_WRAPPER_AS("env->SetObjectField(javaObject, fieldID, ToJni(value))",
                              env->SetObjectField(javaObject, fieldID, value));
    } else {
        CHECKED_IN_WRAPPER_AS("(env->*FSetField)(javaObject, fieldID, ToJni(value))",
                              (env->*EntryPoints<J>::setField)(javaObject, fieldID, value));
    }
}

template struct Invoke<void>;
template struct Invoke<jobject>;
template struct Invoke<jboolean>;
template struct Invoke<jint>;
template struct Invoke<jlong>;
template struct Invoke<jfloat>;
template struct Invoke<jdouble>;

template struct FieldAccess<jobject>;
template struct FieldAccess<jboolean>;
template struct FieldAccess<jint>;
template struct FieldAccess<jlong>;
template struct FieldAccess<jfloat>;
template struct FieldAccess<jdouble>;

}
