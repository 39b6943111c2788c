/*
 * Paints a theme's icon by working out each pixel from its distance to simple shapes. The
 * landscape is painted from back to front, then graded, then framed, and last cut to a tile with
 * round corners. The frame comes after the grade, so its colour stays as the theme gives it.
 */
#include "content/scenes/Icon.h"

#include <algorithm>
#include <cmath>

namespace morvik::content {

namespace {

// How much of a pixel lies in a shape, given how far outside of it its middle is.
float Inside(float distance) {
    // The picture is 2 wide, so this is one pixel. The edge fades over two, with a half at
    // distance 0.
    constexpr float kPixel = 2.0f / kIconSize.width;
    return SmoothStep(kPixel, -kPixel, distance);
}

float DistanceFromTile(Vector2 at, Vector2 halfSize, float cornerRadius) {
    // Near a side only one of the two is above 0 and the edge is straight; near a corner both are,
    // which rounds it.
    const Vector2 beyond{std::max(std::abs(at.x) - halfSize.x + cornerRadius, 0.0f),
                         std::max(std::abs(at.y) - halfSize.y + cornerRadius, 0.0f)};
    return beyond.Length() - cornerRadius;
}

Color PaintLandscape(Vector2 at, const Color& accent) {
    constexpr Vector2 kSun{0.36f, -0.3f};
    constexpr int kRidges = 3;
    Color color = Mix(accent, Rgb(0xFFF3E0), 0.8f * SmoothStep(-1.1f, 0.5f, at.y));
    color = Mix(color, Rgb(0xFFFCF0), Inside((at - kSun).Length() - 0.22f));
    for (int ridge = 0; ridge < kRidges; ++ridge) {
        // y grows downwards, so a pixel below the crest has a negative distance and is filled.
        // Each later ridge covers the lower part of the one before.
        const float crest = 0.1f + 0.25f * ridge + 0.13f * std::sin(2.6f * at.x + 2.2f * ridge + 0.4f);
        color = Mix(color, Mix(accent, Rgb(0x101828), 0.15f + 0.28f * ridge), Inside(crest - at.y));
    }
    return color;
}

}

Canvas PaintIcon(const ThemeDesign& theme) {
    constexpr float kFrameWidthPerUnit = 420;  // a frame is drawn bolder than it is, to be seen at this size
    // A width of 42 leaves a window that reaches to 0.9.
    const Vector2 window = Vector2{1, 1} - theme.frame.width / kFrameWidthPerUnit;
    const auto paint = [&](Vector2 at) {
        Color color = theme.grade.Apply(PaintLandscape(at, theme.accent));
        if (theme.frame.width != Vector2{}) {
            color = Mix(theme.frame.color, color, Inside(DistanceFromTile(at, window, 0.03f)));
        }
        return Faded(color, Inside(DistanceFromTile(at, {1, 1}, 0.16f)));
    };
    return {kIconSize, paint};
}

}
