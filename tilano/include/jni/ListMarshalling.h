#pragma once

// A List crosses as a new Java array, element by element. A null array gives an empty list.

#include "jni/Array.h"
#include "jni/LocalReferenceScope.h"
#include "jni/VM.h"

namespace morvik::jni {

template <class T>
struct TypeMarshalListPrimitive {
    using JavaForm = Array<T>;
    using Element = typename JavaForm::Element;

    static JavaForm Marshal(const List<T>& list) {
        List<Element> values;
        values.reserve(list.size());
        for (const T& value : list) {
            values.push_back(ArrayElement<T>::NativeToJni(value));
        }
        return PrimitiveArray<Element>::New(values);
    }

    static List<T> Unmarshal(const JavaForm& array) {
        const List<Element> values = PrimitiveArray<Element>::Read(array);
        List<T> list;
        list.reserve(values.size());
        for (const Element value : values) {
            list.push_back(ArrayElement<T>::JniToNative(value));
        }
        return list;
    }
};

// The class of the Java objects as which T crosses.
template <class T>
const Class& JavaClassOf() {
    if constexpr (std::is_same_v<T, ObjectBase>) {
        return java::lang::Object;
    } else if constexpr (std::is_base_of_v<ObjectBase, T>) {
        return T::GetStaticClass();
    } else {
        return JavaClassOf<typename TypeMarshal<T>::JavaForm>();
    }
}

// Each element has a local frame of its own, so a list may be of any length.
template <class T>
struct TypeMarshalList {
    using JavaForm = Array<T>;

    static JavaForm Marshal(const List<T>& list) {
        const JavaForm array = ObjectArray::New(JavaClassOf<T>(), list.size());
        for (int32_t i = 0, length = array.Length(); i < length; ++i) {
            const LocalReferenceScope scope(VM::GetEnv());
            ObjectArray::Store(array, i, Convert<T>::NativeToJni(list[i]));
        }
        return array;
    }

    static List<T> Unmarshal(const JavaForm& array) {
        const int32_t length = array.Length();
        List<T> list;
        list.reserve(length);
        for (int32_t i = 0; i < length; ++i) {
            const LocalReferenceScope scope(VM::GetEnv());
            list.push_back(FromJni<T>(ObjectArray::Load(array, i)));
        }
        return list;
    }
};

template <class T>
struct TypeMarshal<List<T>> : std::conditional_t<std::is_pointer_v<typename Array<T>::Element>, TypeMarshalList<T>,
                                                 TypeMarshalListPrimitive<T>> {};

}
