#include "jni/CoreMarshalling.h"

#include "core/math/SaturatingCast.h"
#include "jni/CheckedCalls.h"
#include "jni/Field.h"
#include "jni/Method.h"

namespace morvik::jni {
namespace {

constexpr float fullChannel = 255;
enum ChannelShift { alphaShift = 24, redShift = 16, greenShift = 8, blueShift = 0 };

uint32_t PackChannel(float value, ChannelShift shift) {
    return uint32_t{SaturatingCast<uint8_t>(value * fullChannel)} << shift;
}

float UnpackChannel(uint32_t argb, ChannelShift shift) {
    return static_cast<uint8_t>(argb >> shift) / fullChannel;
}

}

JavaString TypeMarshal<String>::Marshal(const String& nativeValue) {
    JNIEnv* env = nativeValue.IsNull() ? nullptr : VM::GetEnv();
    if (!env) {
        return {};
    }
    const LocalReferenceScope scope(env);
    const auto* units = reinterpret_cast<const jchar*>(nativeValue.Pointer());
    return JavaString(CHECKED_IN_WRAPPER(env->NewString(units, nativeValue.Length())));
}

String TypeMarshal<String>::Unmarshal(const JavaString& text) {
    JNIEnv* env = text.IsSet() ? VM::GetEnv() : nullptr;
    if (!env) {
        return {};
    }
    const auto jniValue = static_cast<jstring>(text.Get());
    const jsize length = CHECKED_IN_WRAPPER(env->GetStringLength(jniValue));
    String result = u"";
    if (length > 0 && result.SetLength(length)) {
        auto* units = reinterpret_cast<jchar*>(result.WritablePointer());
        CHECKED_IN_WRAPPER(env->GetStringRegion(jniValue, 0, length, units));
    }
    return result;
}

String TypeMarshal<std::string>::Marshal(const std::string& text) {
    return text.empty() ? String() : String(text);
}

std::string TypeMarshal<std::string>::Unmarshal(const String& text) {
    return text.ToStdString();
}

uint32_t TypeMarshal<Color>::Marshal(const Color& color) {
    return PackChannel(color.a, alphaShift) | PackChannel(color.r, redShift) | PackChannel(color.g, greenShift) |
           PackChannel(color.b, blueShift);
}

Color TypeMarshal<Color>::Unmarshal(uint32_t argb) {
    return {UnpackChannel(argb, redShift), UnpackChannel(argb, greenShift), UnpackChannel(argb, blueShift),
            UnpackChannel(argb, alphaShift)};
}

RectangleI TypeMarshal<RectangleI>::Unmarshal(const JavaForm& rect) {
    const auto edge = [&](const char* name) { return rect.GetField<int32_t>(name).Get(); };
    return {edge("left"), edge("top"), edge("right"), edge("bottom")};
}

auto TypeMarshal<Vector3T<RealFloat>>::Marshal(const Vector3T<RealFloat>& vector) -> JavaForm {
    return com::korvi::morvik::Point3F.NewInstance(vector.x, vector.y, vector.z);
}

Vector3T<RealFloat> TypeMarshal<Vector3T<RealFloat>>::Unmarshal(const JavaForm& point) {
    const auto coordinate = [&](const char* name) { return point.GetField<float>(name).Get(); };
    return {coordinate("x"), coordinate("y"), coordinate("z")};
}

}
