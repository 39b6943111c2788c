#pragma once

#include "content/Asset.h"
#include "core/callables/MulticastEvent.h"
#include "core/math/Matrix3.h"
#include "core/math/Rectangle.h"
#include "core/math/Size.h"
#include "core/math/Vector2.h"
#include "core/threads/Future.h"
#include "graphics/AndroidClasses.h"
#include "graphics/TextureFormat.h"
#include "scene/properties/PrimitiveProperty.h"

#include <android/bitmap.h>

#include <optional>

namespace morvik::tilano {

class IImage;

inline constexpr char16_t STREAMING_TEXTURE_NAME[] = u"StreamingTexture";

// A picture to draw with: its size, its format and, until a GPU has them, its pixels. Textures are made by the
// class name "Texture", so that they are the graphics library's subclass once that is registered.
// It has no lock: its users take turns, normally under the host lock.
class Texture : public Asset<> {
public:
    using FutureTexture = Ref<Future<Ref<Texture>>>;

    Texture();

    // Null when the registry cannot make one. Without pixels the texture has only a size and a format.
    static Ref<Texture> CreateTexture(int width, int height, TextureFormat format, const void* pixels, int stride);
    static FutureTexture CreateTexture(const Ref<const IImage>& image);
    // Shares the pixels. The identity, the wrap mode and the UV transform are not copied.
    virtual Ref<Texture> Clone() const;

    // Copies rows that lie `stride` bytes apart. False when there are pixels and they cannot be copied.
    virtual bool Initialize(int width, int height, TextureFormat format, const void* pixels, int stride);
    // The future holds this texture, or null when it cannot show the image.
    virtual FutureTexture Initialize(const Ref<const IImage>& image);
    // As Initialize, for a texture that may be on screen. The pixels are not needed after the call.
    virtual void Replace(int width, int height, TextureFormat format, const void* pixels, int stride);
    // Makes the rows the only level, without copying them. They lie as GetStride says, and may be empty.
    void SetPixels(int width, int height, TextureFormat format, const Binary& rows);
    // Hands the picture to the GPU, where there is one, before the first draw would. False when that cannot take it.
    // Render thread.
    virtual bool PrepareToDraw() { return true; }
    // Gives up the GPU's copy.
    virtual void ReleaseTexture() {}

    // ---- As an entry of the texture library

    bool Load(Deserializer& in) override;
    virtual void OnReloaded();
    void Emit(MemoryTracer* tracer) override;
    // Stands in for the ID of a texture that was made at run time: 31 bits from its address.
    uint32_t GetIdentityHash() const;

    // ---- Formats. The sizes are -1 where a format has none.

    static int GetBitsPerPixel(TextureFormat format);
    static int GetBytesPerPixel(TextureFormat format);
    static bool IsTransparent(TextureFormat format);
    static bool IsCompressed(TextureFormat format);
    static bool IsDepthFormat(TextureFormat format);

    virtual TextureFormat GetTextureFormat() const { return Format.Value(); }
    bool IsCompressed() const { return IsCompressed(Format.Value()); }
    // Nothing is compressed at run time: this tells whether the texture already is.
    virtual bool Compress() { return IsCompressed(); }

    // ---- Size and texture coordinates

    // Of the picture, which may be smaller than the stored data.
    virtual SizeI GetDimensions() const { return {SourceWidth.Value(), SourceHeight.Value()}; }
    // The picture's share of the stored width and height.
    virtual Vector2 GetUVExtents() const;
    virtual RectangleF GetUVCoordinates() const;
    // Applied to texture coordinates before sampling; null when there is none.
    virtual const Matrix3* GetUVTransform() const { return m_uvTransform ? &*m_uvTransform : nullptr; }
    void SetUVTransform(const Matrix3& transform) { m_uvTransform = transform; }

    // A flipped texture stores its bottom row first.
    bool IsFlipped() const { return m_flipped; }
    void SetFlipped(bool flipped) { m_flipped = flipped; }
    TextureWrapMode GetWrapMode() const { return m_wrapMode; }
    void SetWrapMode(TextureWrapMode mode) { m_wrapMode = mode; }

    // ---- Pixels

    // Bytes from one stored row to the next, a multiple of 4; 0 where the format has no rows.
    virtual int GetStride() const;
    // False, with nothing written, unless the texture holds exactly the rows of one level.
    bool CopyOutBuffer(void* destination, int destinationStride, bool flip) const;
    // A loaded texture keeps its pixels after the upload.
    bool IsFileMapped() const { return m_fileMapped; }
    // Bytes on the GPU.
    uint32_t GetAllocatedSize() const { return m_allocatedSize; }

    virtual bool IsTransparent() const;
    // Looks at the pixels where it can, and otherwise answers for the whole texture.
    bool IsTransparent(const RectangleI& area) const;
    // Updates and returns FullyOpaque. A texture that is declared opaque stays so.
    bool CalculateTransparency();
    // Whether the colours it shows are already multiplied by alpha.
    virtual bool IsPremultiplied() const { return Premultiply.Value(); }

    // ---- Java bitmaps and drawables. Failures give null or false, and leave a texture as it was.

    static TextureFormat BitmapConfigToTextureFormat(const JavaBitmapConfig& config);
    static JavaBitmapConfig TextureFormatToBitmapConfig(TextureFormat format);

    static Ref<Texture> CreateTextureFromJavaBitmap(const JavaBitmap& bitmap);
    static Ref<Texture> CreateTextureFromJavaDrawable(const JavaDrawable& drawable);
    static Ref<Texture> RenderTextureFromJavaDrawable(const JavaDrawable& drawable);
    static Ref<Texture> CreateTextureFromJavaNinePatchDrawable(const JavaNinePatchDrawable& drawable);
    bool ReplaceFromJavaBitmap(const JavaBitmap& bitmap);
    bool ReplaceFromJavaDrawable(const JavaDrawable& drawable);
    virtual bool ReplaceFromAndroidBitmap(const void* pixels, const AndroidBitmapInfo& info);

    // A bitmap drawable's own bitmap; any other drawable is drawn into a new one, at its intrinsic size.
    static JavaBitmap GetBitmapFromDrawable(const JavaDrawable& drawable);
    static JavaBitmap GetBitmapFromNinePatchDrawable(const JavaNinePatchDrawable& drawable);
    // Needs the pixels, which a texture made at run time has only until it is first drawn.
    virtual JavaBitmap CreateJavaBitmapFromTexture();

    // ---- Promotion: the pixels move into surfaces that others fill. A plain texture refuses.

    // To a Java SurfaceTexture whose frames are turned by `rotation` degrees.
    virtual JavaSurfaceTexture PromoteToSurface(int /*rotation*/) { return {}; }
    // To surfaces that the CPU writes between Lock and Unlock, and that Swap shows.
    virtual bool Promote(bool /*doubleBuffered*/) { return false; }
    virtual bool Demote() { return true; }
    virtual bool IsPromoted() const { return false; }
    virtual bool GetSurfaceInfo(SurfaceInfo* /*info*/) const { return false; }
    virtual bool Lockable() { return false; }
    virtual void* Lock() { return nullptr; }
    virtual void Unlock() {}
    // Swap and Current give the index of the surface that is written next.
    virtual int Swap() { return -1; }
    virtual int Current() const { return -1; }
    virtual int Count() const { return 0; }
    virtual JavaBitmap CreateJavaBitmapFromPromotedTexture(int /*index*/) { return {}; }

    StringProperty Name;
    ExtendedProperty<int> Width{0};  // of the stored data
    ExtendedProperty<int> Height{0};
    ExtendedProperty<int> SourceWidth{0};  // of the picture in its top left corner
    ExtendedProperty<int> SourceHeight{0};
    ExtendedProperty<TextureFormat> Format{TextureFormat::NotSet};
    BinaryProperty Pixels;  // of all levels; may be shared with clones
    ListProperty<MipLevel> Levels;
    ExtendedProperty<bool> DisableCompression{false};  // for authoring tools
    StringProperty AssetName;
    ExtendedProperty<bool> Premultiply{false};  // of the pixels; see IsPremultiplied
    ExtendedProperty<bool> FullyOpaque{false};

    // Raised when the source that the texture shows changes its size.
    event<void()> OnDimensionsChanged;

protected:
    // The rows, each padded with zeros to a multiple of 4 bytes. Empty without pixels, rows or memory.
    static Binary CopyRows(int width, int height, TextureFormat format, const void* pixels, int stride);

    void SetSize(int width, int height);
    bool InternalSave(Serializer& out) override;

    uint32_t m_allocatedSize = 0;

private:
    // An empty texture of the registered class.
    static Ref<Texture> Create();

    bool m_flipped = false;
    bool m_fileMapped = false;
    TextureWrapMode m_wrapMode = TextureWrapMode::Clamp;
    std::optional<Matrix3> m_uvTransform;
};

}
