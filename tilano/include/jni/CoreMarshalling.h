#pragma once

// How texts, enumerations and the small value types cross.

#include "core/math/Color.h"
#include "core/math/Rectangle.h"
#include "core/math/Vector3.h"
#include "jni/Convert.h"
#include "jni/Throw.h"

#include <optional>

namespace morvik::jni {

using JavaString = Object<java::lang::String>;

// Unit for unit, so zero characters and lone surrogates survive. A null string is Java's null.
template <>
struct TypeMarshal<String> {
    using JavaForm = JavaString;
    static JavaString Marshal(const String& nativeValue);
    static String Unmarshal(const JavaString& text);
};

// The other encodings go by way of UTF-16.
template <class Encoding>
struct TypeMarshal<StringEncoded<Encoding>> {
    using JavaForm = String;
    static String Marshal(const StringEncoded<Encoding>& text) { return text; }
    static StringEncoded<Encoding> Unmarshal(const String& text) { return text; }
};

// UTF-8. An empty one goes to Java as null, and null comes back empty.
template <>
struct TypeMarshal<std::string> {
    using JavaForm = String;
    static String Marshal(const std::string& text);
    static std::string Unmarshal(const String& text);
};

template <class T>
    requires std::is_enum_v<T>
struct TypeMarshal<T> {
    using JavaForm = int32_t;
    static int32_t Marshal(T value) { return static_cast<int32_t>(value); }
    static T Unmarshal(int32_t number) { return static_cast<T>(number); }
};

// The rule of an enumeration whose numbers from Java are checked. One outside the range throws an
// IllegalArgumentException with that message, and the native goes on with the lowest.
template <class T, int32_t Lowest, int32_t Highest, FixedText Message>
struct RangeCheckedMarshal {
    using JavaForm = int32_t;
    static int32_t Marshal(T value) { return static_cast<int32_t>(value); }

    static T Unmarshal(int32_t number) {
        if (number < Lowest || number > Highest) {
            Throw(kIllegalArgumentException, Message.text);
            return static_cast<T>(Lowest);
        }
        return static_cast<T>(number);
    }
};

// Java's null as no value, for types that would otherwise read it as their default.
template <class T>
struct TypeMarshal<std::optional<T>> {
    using JavaForm = typename TypeMarshal<T>::JavaForm;
    static JavaForm Marshal(const std::optional<T>& value) {
        return value ? TypeMarshal<T>::Marshal(*value) : JavaForm();
    }

    static std::optional<T> Unmarshal(const JavaForm& object) {
        return object.IsSet() ? std::optional(TypeMarshal<T>::Unmarshal(object)) : std::nullopt;
    }
};

template <>
struct TypeMarshal<Color> {
    using JavaForm = uint32_t;
    static uint32_t Marshal(const Color& color);
    static Color Unmarshal(uint32_t argb);
};

template <>
struct TypeMarshal<RectangleI> {
    using JavaForm = Object<android::graphics::Rect>;
    static RectangleI Unmarshal(const JavaForm& rect);
};

template <>
struct TypeMarshal<Vector3T<RealFloat>> {
    using JavaForm = Object<com::korvi::morvik::Point3F>;
    static JavaForm Marshal(const Vector3T<RealFloat>& vector);
    static Vector3T<RealFloat> Unmarshal(const JavaForm& point);
};

}
