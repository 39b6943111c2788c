#pragma once

#include "jni/Convert.h"

namespace morvik::jni {

// A value for a parameter or result that Java declares as Object: a bool, or anything that crosses as an object.
template <class T>
struct Boxed {
    Boxed() = default;
    Boxed(T boxed) : value(std::move(boxed)) {}

    T value{};
};

template <class T>
struct Convert<Boxed<T>> {
    using JniType = jobject;
    static constexpr auto signature = Convert<ObjectBase>::signature;

    static jobject NativeToJni(const Boxed<T>& boxed) { return Convert<T>::NativeToJni(boxed.value); }
    static Boxed<T> JniToNative(jobject object) { return FromJni<T>(object); }
};

template <>
jobject Convert<Boxed<bool>>::NativeToJni(const Boxed<bool>& boxed);
template <>
Boxed<bool> Convert<Boxed<bool>>::JniToNative(jobject object);

}
