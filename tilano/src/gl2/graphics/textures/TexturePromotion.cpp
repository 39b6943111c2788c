// A TextureGL2 whose pixels others fill: through a Java surface texture, or through a platform's graphic buffers.

#include "gl2/graphics/textures/TextureGL2.h"

#include "gl2/graphics/textures/SurfaceRing.h"
#include "scene/Dirty.h"

namespace morvik::tilano {
namespace {

std::atomic<TextureGL2::SurfaceTextureFactory> s_surfaceTextureFactory = nullptr;

}

void TextureGL2::SetSurfaceTextureFactory(SurfaceTextureFactory factory) {
    s_surfaceTextureFactory = factory;
}

JavaSurfaceTexture TextureGL2::PromoteToSurface(int rotation) {
    // Read once, so that the test and the call use the same factory even if another thread sets it
    // in between.
    const SurfaceTextureFactory factory = s_surfaceTextureFactory;
    const Ref<TextureDelegate> delegate = factory ? factory(rotation, *this) : nullptr;
    if (!delegate) {
        return {};
    }
    SetDelegate(delegate);
    return delegate->ToSurface();
}

Ref<TilanoGLImageHelper> TextureGL2::CreateImageHelper() const {
    return CreateTilanoGLImageHelper();
}

bool TextureGL2::Promote(bool doubleBuffered) {
    // Surfaces that exist are kept, whatever doubleBuffered says now.
    if (!m_surfaces) {
        // The CPU fills surfaces pixel by pixel, which compressed blocks do not allow.
        const TextureFormat format = IsCompressed() ? TextureFormat::RGBA8888 : Format.Value();
        List<Ref<TilanoGLImageHelper>> surfaces(doubleBuffered ? 2 : 1);
        for (auto& surface : surfaces) {
            surface = CreateImageHelper();
            if (!surface || !surface->CreateSurface(Width.Value(), Height.Value(), format)) {
                return false;
            }
        }
        // Stored only when every surface has been made, so a failure leaves the texture as it was.
        m_surfaces = std::make_unique<SurfaceRing>(std::move(surfaces));
    }
    Dirty::SetDirty();
    return true;
}

bool TextureGL2::Demote() {
    // Moved out first, so that ShowsSurfaces is already false when Replace brings the content back
    // as ordinary pixels. A delegate is cleared only when there are no surfaces.
    if (const std::unique_ptr<SurfaceRing> surfaces = std::move(m_surfaces)) {
        TilanoGLImageHelper& last = surfaces->LastFilled();
        const SurfaceInfo info = last.GetInfo();
        Replace(info.width, info.height, info.format, last.Lock(), info.stride);
        // Possible right away, because Replace has copied the rows.
        last.Unlock();
    } else {
        ClearDelegate();
    }
    Dirty::SetDirty();
    return true;
}

bool TextureGL2::IsPromoted() const {
    return ShowsSurfaces() || m_delegate;
}

bool TextureGL2::ShowsSurfaces() const {
    return m_surfaces && m_surfaces->WasSwapped();
}

bool TextureGL2::GetSurfaceInfo(SurfaceInfo* info) const {
    if (!info || !m_surfaces) {
        return false;
    }
    *info = m_surfaces->Current().GetInfo();
    return true;
}

bool TextureGL2::Lockable() {
    return m_surfaces && m_surfaces->IsCurrentFree();
}

void* TextureGL2::Lock() {
    // Promotes to a single surface when there is none yet, and gives null if that fails. Lockable,
    // in contrast, says false for such a texture.
    return m_surfaces || Promote(false) ? m_surfaces->LockCurrent() : nullptr;
}

void TextureGL2::Unlock() {
    if (m_surfaces) {
        m_surfaces->Current().Unlock();
    }
}

int TextureGL2::Swap() {
    if (m_surfaces) {
        // The first swap ends the showing of the old pixels. The format follows the surface, since
        // Promote may have chosen RGBA8888 for a compressed texture.
        if (!m_surfaces->WasSwapped()) {
            ReleaseGLTexture();
            Format = m_surfaces->Current().GetInfo().format;
        }
        // Bound before Advance, which changes what Current means. Of two surfaces, 0 is shown and
        // 1 becomes current; LastFilled then gives (1 + 2 - 1) % 2 = 0.
        ShowSurface(m_surfaces->Current());
        m_surfaces->Advance();
        Dirty::SetDirty();
    }
    return Current();
}

void TextureGL2::ShowSurface(TilanoGLImageHelper& surface) {
    // One GL texture serves all swaps; only the surface bound to it changes.
    if (!m_glTexture) {
        m_glTexture = TilanoGLImageHelper::CreateTexture(GL_TEXTURE_2D);
    }
    surface.BindToTexture(GL_TEXTURE_2D, m_glTexture.Get());
}

int TextureGL2::Current() const {
    return m_surfaces ? m_surfaces->CurrentIndex() : -1;
}

int TextureGL2::Count() const {
    return m_surfaces ? m_surfaces->Count() : 0;
}

JavaBitmap TextureGL2::CreateJavaBitmapFromPromotedTexture(int index) {
    // The order matters: a negative index promotes nothing, while Promote must come before Count,
    // which is 0 until there are surfaces.
    if (index < 0 || !Promote(false) || index >= Count()) {
        return {};
    }
    return m_surfaces->At(index).CreateJavaBitmap();
}

}
