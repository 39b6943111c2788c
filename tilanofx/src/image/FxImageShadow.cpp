// The drop shadow of an image: its alpha as a sprite shows it, with room around it, blurred.

#include "core/diagnostics/Trace.h"
#include "core/math/RoundUp.h"
#include "core/math/SaturatingCast.h"
#include "graphics/Image.h"
#include "image/FxImage.h"
#include "text/ShadowBuilder.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <vector>

namespace morvik::fx {

using namespace tilano;

namespace {

constexpr uint8_t kOpaque = 255;

// The layout of an Alpha8 picture. Its numbers are wide, so that no size from a file can overflow them.
struct AlphaLayout {
    int64_t width;
    int64_t height;

    int64_t Stride() const { return RoundUp(width, 4); }
    // Keeps the byte count within INT_MAX, on which the casts to int further down rely. The signs
    // are checked first, so that the division never meets a height of zero.
    bool IsPossible() const { return width > 0 && height > 0 && Stride() <= INT_MAX / height; }
    int64_t ByteCount() const { return IsPossible() ? Stride() * height : 0; }
};

AlphaLayout LayoutOf(const Texture& texture) {
    return {texture.Width.Value(), texture.Height.Value()};
}

bool HasPixels(const Texture* texture) {
    return texture && !texture->Pixels.Value().IsEmpty();
}

bool AllocateTransparent(const AlphaLayout& layout, Binary& picture) {
    if (!layout.IsPossible() || !picture.Allocate(layout.ByteCount())) {
        return false;
    }
    // The drawing code relies on these zeros: it writes neither the padding of the rows nor, in
    // DrawAlpha, the texels that lie outside the sprite.
    picture.Zero();
    return true;
}

// Of a format whose pixels end in their alpha byte.
bool ExtractAlphaMapByFormat(const Texture& texture, Binary& alphaMap) {
    const AlphaLayout layout = LayoutOf(texture);
    const int bytesPerPixel = Texture::GetBytesPerPixel(texture.GetTextureFormat());
    const Binary& pixels = texture.Pixels.Value();
    // IsPossible has to come first, since a negative width would make the product negative and
    // pass the comparison. The source rows are taken to follow each other without padding: 5 by 4
    // texels of 4 bytes need 80 bytes, so a buffer of 64 is refused.
    if (!layout.IsPossible() || layout.width * layout.height * bytesPerPixel > std::ssize(pixels)) {
        return false;
    }
    if (!AllocateTransparent(layout, alphaMap)) {
        Debug::Trace(TraceLevel::Error, "[FxImage] ExtractAlphaMapByFormat failed to allocate buffer. Size = %d\n",
                     layout.ByteCount());
        return false;
    }
    const uint8_t* source = pixels.Pointer();
    uint8_t* target = alphaMap.WritablePointer();
    for (int64_t row = 0; row < layout.height; ++row, target += layout.Stride()) {
        // The source runs straight on from row to row, while the target begins each row at a
        // multiple of 4.
        for (int64_t column = 0; column < layout.width; ++column, source += bytesPerPixel) {
            target[column] = source[bytesPerPixel - 1];
        }
    }
    return true;
}

// Its middle is that of the sprite, so the side on which the picture reaches farther from there decides.
AlphaLayout LayoutOfShadow(const ShownPicture& shown, int radius) {
    // A sprite from -5 with length 10 reaches 5 both ways, which with radius 4 gives 2 * 5 + 8 =
    // 18 texels. One from -2 with length 8 reaches 6 on the far side and gives 2 * 6 + 8 = 20. The
    // sum is made in 64 bits, so a radius of INT_MAX gives a huge side for the caller to refuse,
    // and not one that has wrapped round.
    const auto side = [radius](RealFloat start, RealFloat length) {
        return SaturatingCast<int>(std::round(2 * std::max(-start, start + length))) + 2 * int64_t{radius};
    };
    return {side(shown.corner.x, shown.size.x), side(shown.corner.y, shown.size.y)};
}

// Where the middle of a row or column of texels lies, from that of them all.
RealFloat PlaceOf(int64_t index, int64_t count) {
    // Of 18 texels the first lies at -8.5, and the two in the middle at -0.5 and 0.5. Of an odd
    // count the middle one lies at 0.
    return static_cast<RealFloat>(2 * index + 1 - count) / 2;
}

// The alpha of a texture, by the coordinates that sprites have for it.
class AlphaSampler {
public:
    // Keeps a reference to the map and the transform's pointer as the texture gave it, so both
    // arguments must outlive the sampler.
    AlphaSampler(const Texture& texture, const Binary& alphaMap)
        : m_layout(LayoutOf(texture)), m_alphaMap(alphaMap), m_turn(texture.GetUVTransform()) {}

    uint8_t At(const Vector2& uv) const {
        // The bytes lie as they are stored, which for a turned picture is not as it is shown. The
        // texture's transform, when it has one, leads from the shown place to the stored one.
        const Vector3 stored = m_turn ? *m_turn * Vector3{uv.x, uv.y, 1} : Vector3{uv.x, uv.y, 1};
        const int64_t row = Texel(stored.y, m_layout.height);
        return m_alphaMap.Pointer()[row * m_layout.Stride() + Texel(stored.x, m_layout.width)];
    }

private:
    static int64_t Texel(RealFloat coordinate, int64_t count) {
        const RealFloat inPicture = coordinate - std::floor(coordinate);  // the picture may repeat
        // Of 4 texels, -0.25 wraps to 0.75 and gives texel 3, and 1.0 wraps to texel 0. A tiny
        // negative coordinate can round to exactly 1 in the subtraction, and without the limit
        // that would read past the last texel.
        return std::min(static_cast<int64_t>(inPicture * count), count - 1);
    }

    const AlphaLayout m_layout;
    const Binary& m_alphaMap;
    const Matrix3* const m_turn;
};

// Into a transparent picture with the middle of the sprite in its own.
void DrawAlpha(std::span<uint8_t> shadow, const AlphaLayout& layout, const AlphaSampler& alpha,
               const ShownPicture& shown) {
    const auto& [part, corner, size] = shown;
    for (int64_t row = 0; row < layout.height; ++row) {
        // Runs from 0 to 1 down the sprite. CreateDropShadow asks HasArea() before it comes to
        // this division.
        const RealFloat y = (PlaceOf(row, layout.height) - corner.y) / size.y;
        for (int64_t column = 0; column < layout.width && y >= 0 && y < 1; ++column) {
            const RealFloat x = (PlaceOf(column, layout.width) - corner.x) / size.x;
            if (x >= 0 && x < 1) {
                shadow[row * layout.Stride() + column] =
                    alpha.At({part.left + x * part.Width(), part.top + y * part.Height()});
            }
        }
    }
}

// The same, blurred, and as dark as `opacity` where it is darkest.
void CreateDropShadowInner(std::span<uint8_t> shadow, const AlphaLayout& layout, const AlphaSampler& alpha,
                           const ShownPicture& shown, int radius, uint8_t opacity) {
    DrawAlpha(shadow, layout, alpha, shown);
    // The stride is passed as the width, so the blur takes the padding for further columns, which
    // start out transparent.
    ShadowBuilder::BlurImage(shadow.data(), static_cast<int>(layout.Stride()), static_cast<int>(layout.height), radius);
    // A picture that is clear throughout has nothing to divide by, and stays clear.
    if (const uint8_t darkest = std::ranges::max(shadow)) {
        for (uint8_t& alpha : shadow) {
            // The product is an int, so it does not overflow a byte on the way, and no alpha
            // exceeds the darkest, so none comes out above the opacity. With opacity 200 and a
            // darkest of 160, an alpha of 80 becomes 100.
            alpha = opacity * alpha / darkest;
        }
    }
}

// Of an opaque picture, as photos are. The blur of a rectangle is that of its sides, which takes so little time that
// layout may change the picture's size in each frame.
void DrawShadowOfRectangle(std::span<uint8_t> shadow, const AlphaLayout& layout, const ShownPicture& shown, int radius,
                           uint8_t opacity) {
    const auto blurredSide = [radius](int64_t length, RealFloat start, RealFloat covered) {
        std::vector<uint8_t> side(length);
        for (int64_t index = 0; uint8_t& alpha : side) {
            const RealFloat place = PlaceOf(index++, length);
            alpha = place >= start && place < start + covered ? kOpaque : 0;
        }
        ShadowBuilder::BlurImage(side.data(), static_cast<int>(length), 1, radius);
        return side;
    };
    const std::vector<uint8_t> across = blurredSide(layout.width, shown.corner.x, shown.size.x);
    const std::vector<uint8_t> down = blurredSide(layout.height, shown.corner.y, shown.size.y);
    // The shadow is darkest where the two maxima cross, so their product stands for it. The limit
    // of 1 is for a sprite so thin that it covers the middle of no texel: its shadow stays clear
    // instead of dividing by zero.
    const int darkest = std::max(std::ranges::max(across) * std::ranges::max(down), 1);
    for (int64_t row = 0; row < layout.height; ++row) {
        // With both maxima 255 and opacity 200, the middle row weighs 200 * 255 / 65025, about
        // 0.784, and its texels of 255 come out as 200.
        const RealFloat weight = static_cast<RealFloat>(opacity) * down[row] / darkest;
        std::ranges::transform(across, shadow.begin() + row * layout.Stride(),
                               [weight](uint8_t alpha) { return static_cast<uint8_t>(alpha * weight + 0.5f); });
    }
}

}

bool FxImage::ExtractAlphaMap(const Texture* texture, Binary& alphaMap) {
    if (!HasPixels(texture)) {
        Debug::Trace(TraceLevel::Error, "[FxImage] ExtractAlphaMap failed. Source Pixels.Buffer is NULL.\n");
        return false;
    }
    switch (texture->GetTextureFormat()) {
        case TextureFormat::RGBA8888:
            return ExtractAlphaMapByFormat(*texture, alphaMap);
        case TextureFormat::Alpha8:
            // These bytes are used as they are, so their rows must already be padded: 17 by 4
            // texels need 20 * 4 = 80 bytes. The map is assigned before the check, so its content
            // counts only when the result is true.
            alphaMap = texture->Pixels.Value();
            return LayoutOf(*texture).IsPossible() && LayoutOf(*texture).ByteCount() <= std::ssize(alphaMap);
        case TextureFormat::NotSet:
            Debug::Trace(TraceLevel::Info, "[FxImage] ExtractAlphaMap failed. Source texture format does not set\n");
            return false;
        default:
            Debug::Trace(
                TraceLevel::Info,
                "[FxImage] ExtractAlphaMap failed. Source texture format does not support to extract alphaMap\n");
            return false;
    }
}

Ref<Texture> FxImage::CopyAlpha(const Texture& texture) {
    // One opaque texel stands for the whole picture, whatever its size, and sends CreateDropShadow
    // to DrawShadowOfRectangle. No pixels are read for it, so this also serves an opaque photo
    // whose texture has none.
    if (!texture.IsTransparent()) {
        return Texture::CreateTexture(1, 1, TextureFormat::Alpha8, &kOpaque, 1);
    }
    Binary alphaMap;
    return ExtractAlphaMap(&texture, alphaMap)
               ? Texture::CreateTexture(texture.Width.Value(), texture.Height.Value(), TextureFormat::Alpha8,
                                        alphaMap.Pointer(), static_cast<int>(LayoutOf(texture).Stride()))
               : nullptr;
}

// For a file, whose texture never has the pixels.
Ref<Texture> FxImage::CopyAlpha(const IImage& image) const {
    // Needs m_texture to be set. An opaque picture does without its bitmap. A transparent one that
    // is not an Image also goes to the texture, where ExtractAlphaMap finds no pixels and the
    // result is null.
    const auto* decoded = m_texture->IsTransparent() ? dynamic_cast<const Image*>(&image) : nullptr;
    if (!decoded) {
        return CopyAlpha(*m_texture);
    }
    const Ref<Texture> stored = Texture::CreateTextureFromJavaBitmap(decoded->GetBitmap());
    Ref<Texture> alphaMap = stored ? CopyAlpha(*stored) : nullptr;
    if (alphaMap) {
        // The alpha was copied in the order in which the bitmap stores it, so it needs the same
        // turn, which AlphaSampler applies as it reads.
        alphaMap->SetUVTransform(image.GetUVTransform());
    }
    return alphaMap;
}

Ref<Texture> FxImage::CreateDropShadow(const Texture* texture, const ShownPicture& shown, int radius, uint8_t opacity) {
    if (!HasPixels(texture)) {
        Debug::Trace(TraceLevel::Error, "[FxImage] CreateDropShadow failed. Source texture pixels can't access.\n");
        return nullptr;
    }
    Binary alphaMap;
    if (!ExtractAlphaMap(texture, alphaMap)) {
        Debug::Trace(TraceLevel::Error, "[FxImage] CreateDropShadow failed to extract alpha map\n");
        return nullptr;
    }
    const AlphaLayout layout = LayoutOfShadow(shown, radius);
    Binary shadow;
    const bool affordable =
        radius >= 0 && ShadowBuilder::IsAffordable(static_cast<double>(layout.width) * layout.height, radius);
    // The cost is judged before the memory is asked for, so that a huge radius allocates nothing.
    if (!shown.HasArea() || !affordable || !AllocateTransparent(layout, shadow)) {
        Debug::Trace(TraceLevel::Error, "[FxImage] CreateDropShadow failed to allocate buffer. Size = %d\n",
                     layout.ByteCount());
        return nullptr;
    }
    const std::span pixels(shadow.WritablePointer(), shadow.Length());
    const auto [columns, rows] = LayoutOf(*texture);
    // CopyAlpha makes such a texture of an opaque picture. A real picture of one opaque texel may
    // go the same way, since it fills the sprite evenly; a single texel that is clear or
    // translucent goes through the sampler.
    if (columns == 1 && rows == 1 && *alphaMap.Pointer() == kOpaque) {
        DrawShadowOfRectangle(pixels, layout, shown, radius, opacity);
    } else {
        CreateDropShadowInner(pixels, layout, {*texture, alphaMap}, shown, radius, opacity);
    }
    return Texture::CreateTexture(static_cast<int>(layout.width), static_cast<int>(layout.height),
                                  TextureFormat::Alpha8, shadow.Pointer(), static_cast<int>(layout.Stride()));
}

}
