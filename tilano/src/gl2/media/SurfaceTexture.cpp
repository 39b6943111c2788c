/*
 * Lets GL sample the pictures that a Java surface texture receives. ToSurface makes the Java
 * object on first request, while PreRender makes the GL texture, binds it and has Java update it
 * before a draw. The rotation is reduced to a number of quarter turns once, in the constructor,
 * and from then on selects the texture transform and the order of width and height.
 */
#include "gl2/media/SurfaceTexture.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "gl2/graphics/textures/TilanoGLImageHelper.h"

#include "core/diagnostics/Trace.h"

#include <GLES2/gl2ext.h>

namespace morvik::tilano {
namespace {

// By the number of quarter turns.
constexpr Matrix3 kUprightTransforms[] = {
    {{1, 0, 0, 0, 1, 0, 0, 0, 0}},    // (u, v)
    {{0, -1, 0, 1, 0, 0, 0, 1, 0}},   // (v, 1 - u)
    {{-1, 0, 0, 0, -1, 0, 1, 1, 0}},  // (1 - u, 1 - v)
    {{0, 1, 0, -1, 0, 0, 1, 0, 0}},   // (1 - v, u)
};

// Adding 360 lifts negative angles: -90 gives 270 and so 3, while 45 gives 0. The result stays
// within 0 to 3, as the table of transforms needs.
int QuarterTurns(int degrees) {
    const bool isWhole = degrees % 90 == 0 && degrees > -360 && degrees < 360;
    return isWhole ? (degrees + 360) % 360 / 90 : 0;
}

}

bool SurfaceTexture::IsSupported() {
    const GraphicsDeviceGL2* device = GraphicsDeviceGL2::GetGraphicsDevice();
    // The answer is not remembered, so a call made too early does not spoil later ones.
    if (!device) {
        Debug::Trace(TraceLevel::Warning, "Fail to check extension support for device is not ready\n");
        return false;
    }
    return device->IsExtensionSupported("GL_OES_EGL_image_external");
}

Ref<TextureDelegate> SurfaceTexture::Create(int rotation, TextureGL2& owner) {
    return IsSupported() ? MakeRef<SurfaceTexture>(rotation, &owner) : nullptr;
}

SurfaceTexture::SurfaceTexture(int rotation, TextureGL2* owner)
    : TextureDelegate(owner), m_quarterTurns(QuarterTurns(rotation)) {
    m_uvTransform = kUprightTransforms[m_quarterTurns];
}

SurfaceTexture::~SurfaceTexture() {
    m_javaSurfaceTexture.Call("release");
}

JavaSurfaceTexture SurfaceTexture::ToSurface() {
    if (!m_javaSurfaceTexture.IsSet()) {
        // The method is looked up along with the object it belongs to, and PreRender then calls it
        // for each update.
        m_javaSurfaceTexture = s_javaClass.NewInstance(GetGLTexture());
        m_updateTransform = m_javaSurfaceTexture.GetMethod<jni::Array<float>()>("updateAndGetTransformMatrix");
    }
    return m_javaSurfaceTexture;
}

void SurfaceTexture::PreRender() {
    if (!m_glTexture) {
        m_glTexture = TilanoGLImageHelper::CreateTexture(GL_TEXTURE_EXTERNAL_OES);
    }
    glBindTexture(GL_TEXTURE_EXTERNAL_OES, m_glTexture.Get());
    m_updateTransform();  // its matrix only flips the rows, which lie as in any other texture
}

GLenum SurfaceTexture::GetGLTextureType() const {
    return GL_TEXTURE_EXTERNAL_OES;
}

bool SurfaceTexture::IsTransparent() const {
    return !m_owner->FullyOpaque.Value();
}

SizeI SurfaceTexture::GetDimensions() const {
    const int width = m_owner->Width.Value();
    const int height = m_owner->Height.Value();
    // An owner of 1920x1080 turned once or three times reports 1080x1920; two turns keep the
    // order.
    return m_quarterTurns % 2 == 0 ? SizeI{width, height} : SizeI{height, width};
}

}
