#pragma once

#include "core/math/Color.h"
#include "core/math/Quaternion.h"
#include "core/math/RealFloat.h"
#include "core/math/Rectangle.h"
#include "core/math/Size.h"
#include "core/math/Vector2.h"
#include "core/math/Vector3.h"
#include "core/memory/Binary.h"
#include "core/text/StringEncoded.h"

// The values that can be animated. Their properties and controllers are compiled once, not in every unit.
#define MORVIK_FOR_EACH_ANIMATED_TYPE(DO) \
    DO(bool)                              \
    DO(RealFloat)                         \
    DO(Vector2)                           \
    DO(Vector3)                           \
    DO(Quaternion)                        \
    DO(Color)                             \
    DO(RectangleF)                        \
    DO(SizeI)                             \
    DO(SizeF)                             \
    DO(String)                            \
    DO(Binary)

namespace morvik::tilano {

// The others keep the value of one frame until the next.
template <class T>
concept Blendable = !std::is_same_v<T, bool> && !std::is_same_v<T, String> && !std::is_same_v<T, Binary>;

}
