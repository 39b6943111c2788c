/*
 * Makes the alpha image of a text's soft shadow. The glyphs are measured to size a zeroed buffer
 * with a margin for the blur, their coverage is merged into it, and the blurred result is scaled
 * back to the strength of the densest glyph. The image comes with its area in layout coordinates.
 * A shadow without pixels is returned when softness is not positive and finite, or when the size
 * is too small or cannot be had.
 */
#include "text/SoftShadow.h"

#include "text/ShadowBuilder.h"
#include "text/glyphs/ListGlyphLayout.h"
#include "text/layout/LayoutParameters.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"

namespace morvik::tilano {
namespace {

// Beyond this a shadow would take more memory than any text is worth.
constexpr double kMostPixels = 4096 * 4096;

struct VerticalReach {
    int top = 0;            // of the highest glyph
    int belowBaseline = 0;  // of the one that hangs lowest
};

VerticalReach MeasureReach(const ListGlyphLayout& layout) {
    // Starting from the layout's height lets any higher glyph lower the value, as y grows
    // downwards.
    VerticalReach reach{.top = SaturatingCast<int>(layout.m_extents.height)};
    for (const GlyphInstance& instance : layout.m_glyphs) {
        // An instance without a font adds no pixels, and its m_glyph is not touched. The functions
        // below keep to the same rule.
        if (instance.m_font) {
            const Glyph& glyph = *instance.m_glyph;
            reach.top = std::min(reach.top, SaturatingCast<int>(instance.m_position.y));
            // A glyph 20 high with its origin at 15 hangs 5 pixels below the baseline.
            reach.belowBaseline = std::max(reach.belowBaseline, glyph.m_size.height - glyph.m_origin.y);
        }
    }
    return reach;
}

RealFloat LeftEdge(RealFloat width, int horzAlignment) {
    switch (horzAlignment) {
        case TextHorzAlignment::Center:
            // Cut to whole pixels: a width of 101 starts at -50 when centred and at -101 when
            // aligned right.
            return -std::trunc(width / 2);
        case TextHorzAlignment::Right:
            return -std::trunc(width);
        default:
            return 0;
    }
}

// A shadow without any glyph yet. It has no pixels when it cannot be had.
SoftShadow AllocateShadow(double width, double height, RealFloat softness) {
    // Rounds the row length up to a multiple of 4, so 101.7 becomes 101 and then 104. The sizes
    // stay doubles until the limit has been checked, since huge ones would not fit an int.
    const double pitch = std::ceil(std::trunc(width) / 4) * 4;
    const double pixels = pitch * std::trunc(height);
    if (pitch < 1 || height < 1) {
        return {};
    }
    SoftShadow shadow;
    // A NaN size gets past the test above but fails this comparison, so it is refused before
    // anything is allocated.
    const bool affordable = pixels <= kMostPixels && ShadowBuilder::IsAffordable(pixels, softness);
    if (!affordable || !shadow.pixels.Allocate(static_cast<size_t>(pixels))) {
        Debug::Trace(TraceLevel::Error, "[TextLayoutWorker] Failed to allocate shadow buffer. Size = %d\n",
                     SaturatingCast<int>(pixels));
        return {};
    }
    // AddGlyph keeps the larger of the old and new values, so the buffer must start at 0.
    shadow.pixels.Zero();
    shadow.width = static_cast<int>(pitch);
    shadow.height = static_cast<int>(height);
    return shadow;
}

// The glyph's coverage, faded as its corners are.
std::vector<uint8_t> GetGlyphContent(const GlyphInstance& instance) {
    const auto [width, height] = instance.m_glyph->m_size;
    std::vector<uint8_t> content(size_t{width} * height);
    instance.m_glyph->CopyOutContent(content.data(), width);

    const CornerColors& corners = instance.m_colors;
    if (std::ranges::all_of(corners, [](const Color& color) { return color.a == 1; })) {
        return content;
    }
    for (size_t row = 0; row < height; ++row) {
        // Alpha is interpolated down both sides and then across. With 1 at the top corners and 0
        // at the bottom ones, row 5 of 10 has alpha 0.5 and turns a coverage of 200 into 100.
        const RealFloat down = static_cast<RealFloat>(row) / height;
        const RealFloat left = std::lerp(corners[Corner::TopLeft].a, corners[Corner::BottomLeft].a, down);
        const RealFloat right = std::lerp(corners[Corner::TopRight].a, corners[Corner::BottomRight].a, down);
        for (size_t column = 0; column < width; ++column) {
            uint8_t& pixel = content[row * width + column];
            pixel = SaturatingCast<uint8_t>(pixel * std::lerp(left, right, static_cast<RealFloat>(column) / width));
        }
    }
    return content;
}

// Clipped to the shadow. Where the boxes of two glyphs overlap, neither erases the other.
void AddGlyph(SoftShadow& shadow, const GlyphInstance& instance, int64_t left, int64_t top) {
    const auto [width, height] = instance.m_glyph->m_size;
    const std::vector<uint8_t> content = GetGlyphContent(instance);
    uint8_t* pixels = shadow.pixels.WritablePointer();
    // A glyph whose left is -3 starts at x = 0 and reads from its own column 3, so clipping does
    // not shift it.
    for (int64_t y = std::max<int64_t>(top, 0); y < std::min<int64_t>(top + height, shadow.height); ++y) {
        for (int64_t x = std::max<int64_t>(left, 0); x < std::min<int64_t>(left + width, shadow.width); ++x) {
            uint8_t& pixel = pixels[y * shadow.width + x];
            pixel = std::max(pixel, content[(y - top) * width + (x - left)]);
        }
    }
}

// `corner` is the point of the layout that lands `margin` pixels inside the shadow.
void GetGlyphsContent(SoftShadow& shadow, const List<GlyphInstance>& instances, const Vector2& corner, int64_t margin) {
    for (const GlyphInstance& instance : instances) {
        if (instance.m_font) {
            // With right-aligned text 100 wide, corner.x is -100. A glyph at -100 then has place 0
            // and lands exactly at the margin.
            const Vector2 place = instance.m_position - corner;
            AddGlyph(shadow, instance, margin + SaturatingCast<int>(place.x), margin + SaturatingCast<int>(place.y));
        }
    }
}

// From 0 to 255.
uint8_t DensestAlpha(const List<GlyphInstance>& instances) {
    RealFloat densest = 0;
    for (const GlyphInstance& instance : instances) {
        for (const Color& corner : instance.m_colors) {
            densest = std::max(densest, instance.m_font ? corner.a : 0);
        }
    }
    return SaturatingCast<uint8_t>(std::round(densest * 255));
}

void ScalePeakTo(std::span<uint8_t> pixels, uint8_t wanted) {
    // The span must not be empty, which the caller has ruled out. An image with nothing in it has
    // peak 0 and is left alone, as the division would fail.
    if (const int peak = std::ranges::max(pixels); peak != 0) {
        for (uint8_t& pixel : pixels) {
            // With a peak of 100 and 255 wanted, 50 becomes 127. No pixel exceeds the peak, so no
            // result exceeds wanted.
            pixel = static_cast<uint8_t>(wanted * pixel / peak);
        }
    }
}

}

SoftShadow SoftShadow::BuildShadowBuffer(const ListGlyphLayout& layout, int horzAlignment, RealFloat softness) {
    if (!std::isfinite(softness) || softness <= 0) {
        return {};
    }
    const auto [width, height] = layout.m_extents;
    const VerticalReach reach = MeasureReach(layout);
    // With softness 4, extents of 100 by 30, top 6 and 5 below the baseline, this asks for 108 by
    // 30 - 6 + 5 + 8 = 37 pixels.
    SoftShadow shadow =
        AllocateShadow(width + 2 * softness, height - reach.top + reach.belowBaseline + 2 * softness, softness);
    if (shadow.pixels.empty()) {
        return {};
    }
    // A softness below 1 gives radius 0, for which BlurImage returns at once and the glyphs stay
    // sharp.
    const int radius = SaturatingCast<int>(softness);
    const Vector2 corner{LeftEdge(width, horzAlignment), static_cast<RealFloat>(reach.top)};
    GetGlyphsContent(shadow, layout.m_glyphs, corner, radius);
    ShadowBuilder::BlurImage(shadow.pixels.WritablePointer(), shadow.width, shadow.height, radius);
    // Must follow the blur, which spreads thin strokes out and lowers their peak.
    ScalePeakTo({shadow.pixels.WritablePointer(), shadow.pixels.size()}, DensestAlpha(layout.m_glyphs));

    const Vector2 topLeft = corner - Vector2{softness, softness};
    // Uses the buffer's size with its rounded-up width, not the text's, so that one pixel covers
    // one unit of the layout.
    shadow.area = {topLeft.x, topLeft.y, topLeft.x + shadow.width, topLeft.y + shadow.height};
    return shadow;
}

}
