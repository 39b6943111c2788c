/*
 * Converts between Boxed<bool> and java.lang.Boolean; the new local reference given to Java
 * outlives the temporary wrapper.
 */
#include "jni/Boxed.h"

#include "jni/Method.h"

namespace morvik::jni {

template <>
jobject Convert<Boxed<bool>>::NativeToJni(const Boxed<bool>& boxed) {
    return java::lang::Boolean.NewInstance(boxed.value).NewLocalRef();
}

template <>
Boxed<bool> Convert<Boxed<bool>>::JniToNative(jobject object) {
    return Object<java::lang::Boolean>(object).Call<bool>("booleanValue");
}

}
