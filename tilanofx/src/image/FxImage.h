#pragma once

#include "drawables/TextureFit.h"
#include "drawables/ninepatch/NinePatchInfo.h"
#include "graphics/IImage.h"
#include "graphics/Texture.h"
#include "jni/Handle.h"

namespace morvik::fx {

// How many lines fade out at an edge.
struct AntiAliasLevel {
    enum Enum : int32_t { None, Low, Medium, High };
};

// A picture for controls to show: a texture, and the hash of its pixels by which FxImageManager shares it.
// Any thread may call it; what touches the texture's pixels takes the host lock.
class FxImage : public Referenced {
public:
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxImage"> s_javaWrapperClass{};
    static constexpr uint64_t kNoHash = tilano::IImage::kNoHash;

    // The hash is the source's EvaluateHashValue, by which the caller has already looked for an equal image.
    FxImage(const Ref<tilano::Texture>& texture, uint64_t hash);
    FxImage(const tilano::JavaBitmap& bitmap, uint64_t hash);
    // Decodes on the calling thread.
    explicit FxImage(const String& path);

    // False when the source could not be read.
    bool IsValid() const { return m_hash != kNoHash; }
    // Null for a format that no texture has, and for a file while there is no graphics library.
    const Ref<tilano::Texture>& GetTexture() const { return m_texture; }
    // Null unless it was made from the bitmap of a nine-patch.
    const Ref<tilano::NinePatchInfo>& GetNinePatchInfo() const { return m_ninePatchInfo; }
    uint64_t GetHash() const { return m_hash; }

    // kNoHash when there is nothing to read. That of a picture also tells its size and format, and that of a nine-patch
    // how it is cut.
    static uint64_t EvaluateHashValue(const void* bytes, size_t length);
    static uint64_t EvaluateHashValue(const tilano::Texture& texture);
    static uint64_t EvaluateHashValue(const tilano::JavaBitmap& bitmap);

    // Lets the edges (EdgeSoft::Edges) fade out, for all who share the image. True at once when that has been done.
    // Needs the texture's pixels, which it has only until it is first drawn; that of a file never has them.
    bool ApplyStaticAntiAlias(AntiAliasLevel::Enum level, uint32_t edges);

    // ---- Shadows of the picture as a sprite shows it: Alpha8 textures with a texel for each unit, and the sprite's
    // middle in their own. They reach beyond the picture by the radius, and are as dark as `opacity` where darkest.

    // Also of a picture that has been drawn. Under the host lock.
    Ref<tilano::Texture> GetDropShadow(const tilano::ShownPicture& shown, int radius, uint8_t opacity) const {
        return CreateDropShadow(m_alphaMap, shown, radius, opacity);
    }
    // Null for a texture that is neither RGBA8888 nor Alpha8, or has no pixels.
    static Ref<tilano::Texture> CreateDropShadow(const tilano::Texture* texture, const tilano::ShownPicture& shown,
                                                 int radius, uint8_t opacity);
    // One byte a pixel, in rows padded to a multiple of 4.
    static bool ExtractAlphaMap(const tilano::Texture* texture, Binary& alphaMap);
    static bool ApplyAntiAlias(tilano::Texture* texture, AntiAliasLevel::Enum level, uint32_t edges);

private:
    // As an Alpha8 texture, which has one texel when all is opaque. Null for a format whose alpha can't be read.
    static Ref<tilano::Texture> CopyAlpha(const tilano::Texture& texture);
    Ref<tilano::Texture> CopyAlpha(const tilano::IImage& image) const;

    Ref<tilano::NinePatchInfo> m_ninePatchInfo;
    Ref<tilano::Texture> m_texture;
    uint64_t m_hash = kNoHash;

    // Guarded by the host lock.
    Ref<tilano::Texture> m_alphaMap;  // for the shadows, since the texture's own pixels go when it is first drawn
    AntiAliasLevel::Enum m_antiAliasLevel = AntiAliasLevel::None;
    uint32_t m_antiAliasEdges = 0;
};

}

template <>
struct morvik::jni::TypeMarshal<morvik::Ref<morvik::fx::FxImage>>
    : HandleMarshal<fx::FxImage, fx::FxImage::s_javaWrapperClass> {};
