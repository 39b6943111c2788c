/*
 * Builds an alpha texture of the node's size that hides a growing share of it from one side.
 * CreateTexture turns the angle into a direction, lets GenerateAlphaInfo work out one ramp of
 * alpha values along it and spreads that ramp over the pixels. An angle off the four handled ones,
 * a missing node or a size without area gives no texture.
 */
#include "drawables/effects/LinearWipeEffect.h"

#include "scene/TransformNode.h"

#include "core/math/SaturatingCast.h"

#include <algorithm>
#include <climits>
#include <optional>

namespace morvik::tilano {

namespace {

constexpr RealFloat kShown = 255;
constexpr RealFloat kHidden = 0;

struct Direction {
    bool overRows;    // else over the columns
    bool hidesFirst;  // the first rows or columns go first
};

// The angles are compared exactly, so 360 gives no direction. At 0 the last rows go first, at 180
// the first rows, at 90 the first columns and at 270 the last.
std::optional<Direction> ToDirection(RealFloat angle) {
    if (angle == 0 || angle == 180) {
        return Direction{.overRows = true, .hidesFirst = angle == 180};
    }
    if (angle == 90 || angle == 270) {
        return Direction{.overRows = false, .hidesFirst = angle == 90};
    }
    return std::nullopt;
}

// The alpha of each of `length` rows or columns. The share `hidden` is measured to the middle of the edge.
List<uint8_t> GenerateAlphaInfo(int length, bool hidesFirst, RealFloat hidden, RealFloat feather) {
    const RealFloat before = hidesFirst ? kHidden : kShown;
    const RealFloat after = hidesFirst ? kShown : kHidden;
    // With a length of 100, a hidden share of 0.25 and a feather of 5, hiding the first gives a
    // start of 25 - 5 = 20 and a width of 10: alpha rises from 0 at 20 to 255 at 30, halfway at
    // 25. Hiding the last starts at 75 - 5 = 70 and falls to 0 at 80.
    const RealFloat start = std::trunc(static_cast<RealFloat>(length) * (hidesFirst ? hidden : 1 - hidden) - feather);
    const RealFloat width = std::trunc(2 * feather);

    List<uint8_t> ramp(length);
    for (size_t index = 0; index < ramp.size(); ++index) {
        const RealFloat passed = static_cast<RealFloat>(index) - start;
        // With no feather the width is 0, and the second test catches every index from the start
        // on before anything is divided by it.
        const RealFloat share = passed < 0 ? 0 : passed >= width ? 1 : passed / width;
        ramp[index] = SaturatingCast<uint8_t>(before + share * (after - before));
    }
    return ramp;
}

}

LinearWipeEffect::LinearWipeEffect() {
    RegisterProperties();
}

void LinearWipeEffect::RegisterProperties() {
    m_properties.Register("Completion", &Completion);
    m_properties.Register("Angle", &Angle);
    m_properties.Register("Feather", &Feather);
}

uint32_t LinearWipeEffect::GenerateTextureID() const {
    return Format(u"LinearWipeEffect_C%f_A%f_F%f", Completion.Value(), Angle.Value(), Feather.Value()).Hash();
}

Ref<Texture> LinearWipeEffect::CreateTexture() {
    m_alphaTexture = nullptr;
    const std::optional<Direction> direction = ToDirection(Angle.Value());
    const Vector3 size = GetNode() ? GetNode()->GetBaseSize() : Vector3();
    const int width = SaturatingCast<int>(size.x);
    const int height = SaturatingCast<int>(size.y);
    // The product is taken in 64 bits, so the int products below cannot overflow.
    if (!direction || width <= 0 || height <= 0 || int64_t{width} * height > INT_MAX) {
        return nullptr;
    }

    const List<uint8_t> ramp = GenerateAlphaInfo(direction->overRows ? height : width, direction->hidesFirst,
                                                 Completion.Value() / 100, Feather.Value());
    List<uint8_t> pixels(width * height);
    // Both sizes are above 0 here, so an empty list means that it could not be allocated.
    if (ramp.empty() || pixels.empty()) {
        return nullptr;
    }
    for (int row = 0; row < height; ++row) {
        uint8_t* line = &pixels[row * width];
        // Over rows, a line is one value repeated; over columns, each line is a copy of the ramp.
        direction->overRows ? std::fill_n(line, width, ramp[row]) : std::copy_n(ramp.data(), width, line);
    }
    m_alphaTexture = Texture::CreateTexture(width, height, TextureFormat::Alpha8, pixels.data(), width);
    return m_alphaTexture;
}

}
