#pragma once

#include "gl2/graphics/GLName.h"
#include "graphics/AndroidClasses.h"
#include "graphics/TextureFormat.h"

#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"

namespace morvik::tilano {

// A platform's graphic buffer: pixels that the CPU writes and GL samples without a copy between.
class TilanoGLImageHelper : public Referenced {
public:
    // A linearly filtered, clamped texture without an image. It stays bound to the target. Render thread.
    static GLName CreateTexture(GLenum target);

    virtual bool CreateSurface(int width, int height, TextureFormat format) = 0;
    virtual SurfaceInfo GetInfo() const = 0;
    virtual void* Lock() = 0;
    virtual void Unlock() = 0;
    // Makes the surface the image of that texture.
    virtual void BindToTexture(GLenum target, GLuint texture) = 0;
    virtual JavaBitmap CreateJavaBitmap() = 0;
};

// Null: this platform has no such buffers, so no texture is ever promoted to them.
Ref<TilanoGLImageHelper> CreateTilanoGLImageHelper();

}
