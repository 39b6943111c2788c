#pragma once

#include "gl2/graphics/GLName.h"
#include "gl2/graphics/textures/TextureDelegate.h"
#include "graphics/Texture.h"

#include "core/threads/Mutex.h"

#include <memory>
#include <optional>
#include <span>

namespace morvik::tilano {

class SurfaceRing;
class TilanoGLImageHelper;

// A texture with its GL objects. The first draw uploads the pixels; a texture made at run time then drops them,
// while a loaded one keeps them and can be uploaded again. With a delegate it shows what that supplies instead.
// GL work needs the render thread. Replace may come from any thread at any time, and so may the last release.
class TextureGL2 : public Texture {
public:
    // Makes the delegate behind PromoteToSurface; gives null where surface textures are not supported.
    using SurfaceTextureFactory = Ref<TextureDelegate> (*)(int rotation, TextureGL2& owner);

    TextureGL2();
    ~TextureGL2() override;

    // Set at start-up by the media classes.
    static void SetSurfaceTextureFactory(SurfaceTextureFactory factory);

    // ---- Drawing

    // Every use in a draw lies between these. They may nest; PreRender returns how deep it was called.
    int PreRender();
    void PostRender();

    // 0 when there is none.
    GLuint GetGLTexture() const;
    GLenum GetGLTextureType() const;
    // The second texture of TextureFormat::ETC1WithAlpha.
    GLuint GetGLTextureAlpha() const;
    GLenum GetGLTextureAlphaType() const;

    // Uploads now. Levels without pixels get storage that nothing has filled, as render targets want it.
    // False when the format has no GL counterpart.
    bool CreateGLTexture();
    // A new GL texture, left unbound; none when the format has no GL counterpart. A level that this GL cannot take,
    // or that does not lie within the pixels, is traced and gets no image. Adds the others' bytes to `allocated`.
    static GLName CreateGLTexture(std::span<const uint8_t> pixels, std::span<const MipLevel> levels,
                                  TextureFormat format, TextureWrapMode wrapMode, uint32_t& allocated);
    void ReleaseGLTexture();

    // ---- Content

    using Texture::Initialize;
    FutureTexture Initialize(const Ref<const IImage>& image) override;
    // Off the render thread only the size changes at once; the rest follows before the texture is next drawn.
    void Replace(int width, int height, TextureFormat format, const void* pixels, int stride) override;
    // Completes the last such Replace. Render thread.
    void FlushAsyncOperations();
    bool PrepareToDraw() override;
    void ReleaseTexture() override { ReleaseGLTexture(); }

    // Null only clears the delegate.
    bool SetDelegate(const Ref<TextureDelegate>& delegate);
    void ClearDelegate();

    using Texture::IsTransparent;
    bool IsTransparent() const override;
    bool IsPremultiplied() const override;
    TextureFormat GetTextureFormat() const override;
    int GetStride() const override;
    SizeI GetDimensions() const override;
    Vector2 GetUVExtents() const override;
    RectangleF GetUVCoordinates() const override;
    const Matrix3* GetUVTransform() const override;

    void Emit(MemoryTracer* tracer) override;

    // ---- Promotion. Render thread.

    JavaSurfaceTexture PromoteToSurface(int rotation) override;
    bool Promote(bool doubleBuffered) override;
    bool Demote() override;
    bool IsPromoted() const override;
    bool GetSurfaceInfo(SurfaceInfo* info) const override;
    bool Lockable() override;
    void* Lock() override;
    void Unlock() override;
    int Swap() override;
    int Current() const override;
    int Count() const override;
    JavaBitmap CreateJavaBitmapFromPromotedTexture(int index) override;

protected:
    // One of the surfaces for Promote, or null.
    virtual Ref<TilanoGLImageHelper> CreateImageHelper() const;

private:
    struct Replacement {
        int width;
        int height;
        TextureFormat format;
        Binary rows;
    };

    void ShowSurface(TilanoGLImageHelper& surface);
    void UploadPixels();
    bool IsLongerThanGLTakes() const;
    void OnDelegateDimensionsChanged();
    // Promoted, and swapped at least once: before that the old pixels still show.
    bool ShowsSurfaces() const;

    GLName m_glTexture;
    GLName m_glAlphaTexture;
    int m_preRenderDepth = 0;
    Ref<TextureDelegate> m_delegate;
    std::unique_ptr<SurfaceRing> m_surfaces;  // null unless promoted

    mutable Mutex m_replaceMutex;  // keeps a Replace apart from the render thread's use of size and pixels
    std::optional<Replacement> m_pendingReplace;
};

}
