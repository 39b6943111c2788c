#pragma once

#include "gl2/graphics/GLName.h"
#include "graphics/AndroidClasses.h"
#include "graphics/TextureFormat.h"

#include "core/callables/MulticastEvent.h"
#include "core/diagnostics/MemoryTracer.h"
#include "core/math/Matrix3.h"
#include "core/math/Rectangle.h"
#include "core/math/Size.h"
#include "core/math/Vector2.h"
#include "core/memory/Referenced.h"

#include <optional>

namespace morvik::tilano {

class TextureGL2;

// Another source of what a texture shows: while a TextureGL2 has a delegate, it passes these questions on to it.
// Render thread; it may be released on any.
class TextureDelegate : public ITraceable, public virtual Referenced {
public:
    // Around the draws that sample the texture.
    virtual void PreRender() = 0;
    virtual void PostRender() = 0;

    virtual bool IsTransparent() const = 0;
    virtual bool IsPremultiplied() const;  // as the owner says, unless overridden
    virtual SizeI GetDimensions() const = 0;
    virtual Vector2 GetUVExtents() const = 0;
    virtual RectangleF GetUVCoordinates() const = 0;
    virtual TextureFormat GetFormat() const = 0;

    virtual GLuint GetGLTexture() const { return m_glTexture.Get(); }
    virtual GLenum GetGLTextureType() const { return m_target; }
    virtual GLuint GetGLTextureAlpha() const { return 0; }
    virtual GLenum GetGLTextureAlphaType() const { return m_target; }

    // Null when there is none.
    virtual const Matrix3* GetUVTransform() const { return m_uvTransform ? &*m_uvTransform : nullptr; }
    virtual const Matrix3* GetColorConvTransform() const { return nullptr; }

    // Where a producer sends its frames; empty for a delegate that takes none.
    virtual JavaSurfaceTexture ToSurface() { return {}; }

    void Emit(MemoryTracer* tracer) override;

    event<void()> OnDimensionsChanged;

protected:
    explicit TextureDelegate(TextureGL2* owner) : m_owner(owner) {}
    // Also makes a GL texture of that target, so it needs the render thread.
    TextureDelegate(GLenum target, TextureGL2* owner);

    void ReleaseGLTexture() { m_glTexture.Reset(); }

    TextureGL2* const m_owner;  // holds the delegate
    const GLenum m_target = GL_TEXTURE_2D;
    GLName m_glTexture;
    std::optional<Matrix3> m_uvTransform;
};

}
