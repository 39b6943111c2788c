#pragma once

#include "core/math/Color.h"
#include "core/math/Size.h"
#include "core/math/Vector2.h"
#include "core/memory/Ref.h"
#include "graphics/Texture.h"

#include <cstdint>
#include <functional>
#include <numbers>
#include <string>
#include <vector>

namespace morvik::content {

inline constexpr float kPi = std::numbers::pi_v<float>;

// From 0xRRGGBB.
constexpr Color Rgb(uint32_t code, float alpha = 1) {
    return {(code >> 16) / 255.0f, (code >> 8 & 0xFF) / 255.0f, (code & 0xFF) / 255.0f, alpha};
}

constexpr Color Faded(const Color& color, float share) {
    return {color.r, color.g, color.b, color.a * share};
}

constexpr Color Mix(const Color& from, const Color& to, float share) {
    return from + (to - from) * share;
}

// 0 at `from` and before it, 1 at `to` and beyond it, and an S in between. `to` may be the smaller.
float SmoothStep(float from, float to, float value);

// A picture that is worked out pixel by pixel.
class Canvas {
public:
    // Is given the middle of a pixel, where the picture reaches from (-1, -1) at its top left to (1, 1).
    using Painter = std::function<Color(Vector2 at)>;

    Canvas(SizeI size, const Painter& paint);

    // Entered in the library that is saved with the next scene.
    Ref<tilano::Texture> ToTexture() const;
    std::string ToPng() const;

private:
    SizeI m_size;
    std::vector<uint8_t> m_rgba;
};

}
