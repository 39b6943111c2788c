#pragma once

#include <jni.h>

#include <type_traits>

namespace morvik::jni {

// The JNI type through whose entry points a J is called, read and written.
template <class J>
using EntryType = std::conditional_t<std::is_pointer_v<J>, jobject, J>;

// The checked JNI calls for a result of the EntryType J, or void. Objects are local references.
template <class J>
struct Invoke {
    static J CallMethod(JNIEnv* env, jobject javaObject, jmethodID methodID, const jvalue* args);
    static J CallStaticMethod(JNIEnv* env, jclass javaClass, jmethodID methodID, const jvalue* args);
};

// The same for a field.
template <class J>
struct FieldAccess {
    static J GetField(JNIEnv* env, jobject javaObject, jfieldID fieldID);
    static void SetField(JNIEnv* env, jobject javaObject, jfieldID fieldID, J value);
};

inline jvalue ToJValue(jboolean value) {
    return {.z = value};
}
inline jvalue ToJValue(jint value) {
    return {.i = value};
}
inline jvalue ToJValue(jlong value) {
    return {.j = value};
}
inline jvalue ToJValue(jfloat value) {
    return {.f = value};
}
inline jvalue ToJValue(jdouble value) {
    return {.d = value};
}
inline jvalue ToJValue(jobject value) {
    return {.l = value};
}

}
