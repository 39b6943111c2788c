#pragma once

#include "core/math/Size.h"
#include "jni/JObject.h"

// A control's size goes to Java as a PointF.
template <>
struct morvik::jni::TypeMarshal<morvik::SizeF> {
    using JavaForm = Object<android::graphics::PointF>;

    static JavaForm Marshal(const SizeF& size) {
        return android::graphics::PointF.NewInstance(size.width, size.height);
    }
};
