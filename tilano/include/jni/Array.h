#pragma once

#include "jni/Convert.h"

#include <span>

namespace morvik::jni {

// Java's arrays of the primitive JNI type J. A null array counts as an empty one.
template <class J>
struct PrimitiveArray {
    static ObjectBase New(std::span<const J> values);
    static List<J> Read(const GlobalRef& array);

    // False, with no exception, when the array has no such range.
    static bool Read(const GlobalRef& array, int32_t first, std::span<J> values);
};

// Java's arrays of objects. Elements are local references.
struct ObjectArray {
    static ObjectBase New(const Class& elementClass, size_t size);
    static jobject Load(const GlobalRef& array, int32_t index);
    static void Store(const GlobalRef& array, int32_t index, jobject element);
};

int32_t GetArrayLength(const GlobalRef& wrapValue);

// The JNI type of an array of J.
template <class J>
struct JniArray {
    using Type = jobjectArray;
};
template <>
struct JniArray<jboolean> {
    using Type = jbooleanArray;
};
template <>
struct JniArray<jbyte> {
    using Type = jbyteArray;
};
template <>
struct JniArray<jint> {
    using Type = jintArray;
};
template <>
struct JniArray<jlong> {
    using Type = jlongArray;
};
template <>
struct JniArray<jfloat> {
    using Type = jfloatArray;
};
template <>
struct JniArray<jdouble> {
    using Type = jdoubleArray;
};

// Bytes cross only inside arrays: on its own an unsigned char is a jboolean.
template <class T>
struct ArrayElement : Convert<T> {};
template <>
struct ArrayElement<unsigned char> : ConvertPrimitive<unsigned char, jbyte, "B"> {};

template <class T>
struct ArrayInfo {
    static constexpr StaticClass<FixedText("[") + ArrayElement<T>::signature> ArrayClass{};
};

// A Java array of T that stays in Java. For a copy of its elements, use a List<T> in its place.
template <class T>
class Array : public Object<ArrayInfo<T>::ArrayClass> {
public:
    using Element = typename ArrayElement<T>::JniType;
    using Object<ArrayInfo<T>::ArrayClass>::Object;

    int32_t Length() const { return GetArrayLength(*this); }

    // Fills `values` from the elements at `first` and after; false when there are not that many.
    bool Read(int32_t first, std::span<T> values) const
        requires(std::is_arithmetic_v<T> && sizeof(T) == sizeof(Element))
    {
        return PrimitiveArray<Element>::Read(*this, first, {reinterpret_cast<Element*>(values.data()), values.size()});
    }
};

template <class T>
struct Convert<Array<T>>
    : TypeWrap<Array<T>, typename JniArray<typename Array<T>::Element>::Type, ArrayInfo<T>::ArrayClass.name> {};

}
