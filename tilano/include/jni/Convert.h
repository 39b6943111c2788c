#pragma once

#include "jni/JavaClasses.h"

#include <concepts>

namespace morvik::jni {

// The rule by which a native type crosses to Java and back. It names a type that can cross already, its Java form,
// and gives the directions that make sense:
//     template <>
//     struct TypeMarshal<Color> {
//         using JavaForm = int32_t;
//         static int32_t Marshal(const Color& color);
//         static Color Unmarshal(int32_t argb);
//     };
// A rule belongs in the header of its type or right beside it, where no user of the type can miss it.
template <class T>
struct TypeMarshal;

// Between a native value and the raw JNI value, by T's rule. An object that goes to Java is a new local reference.
template <class T>
struct Convert {
    using Form = Convert<typename TypeMarshal<T>::JavaForm>;
    using JniType = typename Form::JniType;
    static constexpr auto signature = Form::signature;

    static JniType NativeToJni(const T& value) { return Form::NativeToJni(TypeMarshal<T>::Marshal(value)); }
    static T JniToNative(JniType value) { return TypeMarshal<T>::Unmarshal(Form::JniToNative(value)); }
};

template <class T>
using JniTypeOf = typename Convert<T>::JniType;

template <class T>
inline constexpr bool crossesAsObject = std::is_pointer_v<JniTypeOf<T>>;

template <>
struct Convert<void> {
    using JniType = void;
    static constexpr FixedText signature = "V";
};

// Numbers cross as their bit patterns. size_t has no rule on purpose: say which width Java expects.
template <class T, class J, FixedText Letter>
struct ConvertPrimitive {
    using JniType = J;
    static constexpr auto signature = Letter;

    static J NativeToJni(T value) { return static_cast<J>(value); }
    static T JniToNative(J value) { return static_cast<T>(value); }
};

template <>
struct Convert<bool> : ConvertPrimitive<bool, jboolean, "Z"> {};
template <>
struct Convert<int32_t> : ConvertPrimitive<int32_t, jint, "I"> {};
template <>
struct Convert<uint32_t> : ConvertPrimitive<uint32_t, jint, "I"> {};
template <>
struct Convert<long> : ConvertPrimitive<long, jlong, "J"> {};
template <>
struct Convert<long long> : ConvertPrimitive<long long, jlong, "J"> {};
template <>
struct Convert<unsigned long long> : ConvertPrimitive<unsigned long long, jlong, "J"> {};
template <>
struct Convert<float> : ConvertPrimitive<float, jfloat, "F"> {};
template <>
struct Convert<double> : ConvertPrimitive<double, jdouble, "D"> {};

// Wrappers cross as the objects they hold.
template <class Wrapper, class J, FixedText Signature>
struct TypeWrap {
    using JniType = J;
    static constexpr auto signature = Signature;

    static J Unwrap(const Wrapper& wrapValue) { return static_cast<J>(wrapValue.NewLocalRef()); }
    static J NativeToJni(const Wrapper& value) { return Unwrap(value); }
    static Wrapper JniToNative(J value) { return Wrapper(value); }
};

template <auto C>
struct Convert<Object<C>> : TypeWrap<Object<C>, jobject, FixedText("L") + C.name + FixedText(";")> {};
template <>
struct Convert<Object<java::lang::String>> : TypeWrap<Object<java::lang::String>, jstring, "Ljava/lang/String;"> {};
template <>
struct Convert<ObjectBase> : TypeWrap<ObjectBase, jobject, "Ljava/lang/Object;"> {};
template <>
struct Convert<Class> : TypeWrap<Class, jclass, "Ljava/lang/Class;"> {};

// A raw JNI value as the native type T. Any reference will do for a T that crosses as an object.
template <class T, class J>
T FromJni(J value) {
    return Convert<T>::JniToNative(static_cast<JniTypeOf<T>>(value));
}

}
