#pragma once

#include "gl2/graphics/textures/TextureDelegate.h"
#include "jni/JObject.h"

#include "core/memory/Ref.h"

namespace morvik::tilano {

// Shows what a Java producer, such as a decoder, draws into a surface texture. A rotation of the picture becomes a
// transform of the texture coordinates.
// Clips are loaded on workers, so any thread may make it and ask for its surface: GL is touched only by PreRender.
class SurfaceTexture final : public TextureDelegate {
public:
    // Whether the device has external textures; false while there is no device.
    static bool IsSupported();
    // What TextureGL2::PromoteToSurface uses. Null unless they are supported.
    static Ref<TextureDelegate> Create(int rotation, TextureGL2& owner);

    // `rotation` is in degrees clockwise; one that is no multiple of 90 counts as none.
    SurfaceTexture(int rotation, TextureGL2* owner);
    ~SurfaceTexture() override;

    // Always the same object.
    JavaSurfaceTexture ToSurface() override;

    // Latches the producer's newest picture.
    void PreRender() override;
    void PostRender() override {}

    GLenum GetGLTextureType() const override;
    // A producer may leave parts clear, unless the owner is declared to be opaque, as that of a clip is.
    bool IsTransparent() const override;
    // Whatever Java draws has its colours multiplied by their alpha.
    bool IsPremultiplied() const override { return IsTransparent(); }
    // Of the upright picture.
    SizeI GetDimensions() const override;
    Vector2 GetUVExtents() const override { return {1, 1}; }
    RectangleF GetUVCoordinates() const override { return {0, 0, 1, 1}; }
    TextureFormat GetFormat() const override { return TextureFormat::NotSet; }

private:
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/SurfaceTexture"> s_javaClass{};

    const int m_quarterTurns;
    jni::Object<s_javaClass> m_javaSurfaceTexture;
    function<jni::Array<float>()> m_updateTransform;
};

}
