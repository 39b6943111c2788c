// The drop shadow of an image: its alpha, with room around it, blurred.

#include "core/diagnostics/Trace.h"
#include "core/math/RoundUp.h"
#include "graphics/Image.h"
#include "image/FxImage.h"
#include "text/ShadowBuilder.h"

#include <algorithm>
#include <climits>

namespace morvik::fx {

using namespace tilano;

namespace {

// The layout of an Alpha8 picture. Its numbers are wide, so that no size from a file can overflow them.
struct AlphaLayout {
    int64_t width;
    int64_t height;

    int64_t Stride() const { return RoundUp(width, 4); }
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
    picture.Zero();
    return true;
}

// Of a format whose pixels end in their alpha byte.
bool ExtractAlphaMapByFormat(const Texture& texture, Binary& alphaMap) {
    const AlphaLayout layout = LayoutOf(texture);
    const int bytesPerPixel = Texture::GetBytesPerPixel(texture.GetTextureFormat());
    const Binary& pixels = texture.Pixels.Value();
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
        for (int64_t column = 0; column < layout.width; ++column, source += bytesPerPixel) {
            target[column] = source[bytesPerPixel - 1];
        }
    }
    return true;
}

// `shadow` is transparent, and laid out as `outer` says.
void CreateDropShadowInner(std::span<uint8_t> shadow, const AlphaLayout& outer, int radius, uint8_t opacity,
                           const Binary& alphaMap, const AlphaLayout& inner) {
    for (int64_t row = 0; row < inner.height; ++row) {
        std::copy_n(alphaMap.Pointer() + row * inner.Stride(), inner.width,
                    &shadow[(row + radius) * outer.Stride() + radius]);
    }
    ShadowBuilder::BlurImage(shadow.data(), static_cast<int>(outer.Stride()), static_cast<int>(outer.height), radius);
    if (const uint8_t darkest = std::ranges::max(shadow)) {
        for (uint8_t& alpha : shadow) {
            alpha = opacity * alpha / darkest;
        }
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

Ref<Texture> FxImage::ReadAlpha(const String& path) {
    const Ref<const IImage> image = IImage::Open(path)->Get();
    const auto* decoded = dynamic_cast<const Image*>(image.get());
    const Ref<Texture> stored = decoded ? Texture::CreateTextureFromJavaBitmap(decoded->GetBitmap()) : nullptr;
    Binary alphaMap;
    if (!stored || !ExtractAlphaMap(stored, alphaMap)) {
        return nullptr;
    }
    const AlphaLayout from = LayoutOf(*stored);
    const auto [width, height] = image->ToDisplayDimensions(image->GetPhysicalSize());
    std::vector<uint8_t> upright;
    upright.reserve(size_t{width} * height);
    for (RealFloat y = 0.5f; y < height; ++y) {
        for (RealFloat x = 0.5f; x < width; ++x) {
            const Vector3 at = image->GetUVTransform() * Vector3(x / width, y / height, 1);
            const auto column = std::min(static_cast<int64_t>(at.x * from.width), from.width - 1);
            const auto row = std::min(static_cast<int64_t>(at.y * from.height), from.height - 1);
            upright.push_back(alphaMap.Pointer()[row * from.Stride() + column]);
        }
    }
    return Texture::CreateTexture(width, height, TextureFormat::Alpha8, upright.data(), width);
}

Ref<Texture> FxImage::CreateDropShadow(const Texture* texture, int radius, uint8_t opacity) {
    if (!HasPixels(texture)) {
        Debug::Trace(TraceLevel::Error, "[FxImage] CreateDropShadow failed. Source texture pixels can't access.\n");
        return nullptr;
    }
    Binary alphaMap;
    if (!ExtractAlphaMap(texture, alphaMap)) {
        Debug::Trace(TraceLevel::Error, "[FxImage] CreateDropShadow failed to extract alpha map\n");
        return nullptr;
    }
    const AlphaLayout inner = LayoutOf(*texture);
    const AlphaLayout outer{inner.width + 2 * int64_t{radius}, inner.height + 2 * int64_t{radius}};
    Binary shadow;
    const bool affordable =
        radius >= 0 && ShadowBuilder::IsAffordable(static_cast<double>(outer.width) * outer.height, radius);
    if (!affordable || !AllocateTransparent(outer, shadow)) {
        Debug::Trace(TraceLevel::Error, "[FxImage] CreateDropShadow failed to allocate buffer. Size = %d\n",
                     outer.ByteCount());
        return nullptr;
    }
    CreateDropShadowInner({shadow.WritablePointer(), shadow.Length()}, outer, radius, opacity, alphaMap, inner);
    return Texture::CreateTexture(static_cast<int>(outer.width), static_cast<int>(outer.height), TextureFormat::Alpha8,
                                  shadow.Pointer(), static_cast<int>(outer.Stride()));
}

}
