/*
 * Draws with textures of several kinds in a material's slot and compares the pixels. The cases are
 * a texture that turns external between two draws, one with a separate alpha image, an emptied
 * slot, and a material that went through saving and loading. The drawing fixture holds the
 * material property, so a test changes the slot and draws again with whatever state the draw
 * before left.
 */
#include "gl2/graphics/textures/TextureDelegate.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "gl2/material/tests/MaterialDrawing.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2ext.h>

namespace morvik::tilano {
namespace {

using TextureSlots = MaterialDrawing;

// Shows another texture's image as an external one, as the frames of a video are shown.
class ExternalImage final : public TextureDelegate {
public:
    ExternalImage(TextureGL2& owner, TextureGL2& source) : TextureDelegate(GL_TEXTURE_EXTERNAL_OES, &owner) {
        // An EGL image is made from an existing GL texture, so the source's texture has to be
        // created first.
        source.CreateGLTexture();
        const auto buffer = reinterpret_cast<EGLClientBuffer>(uintptr_t{source.GetGLTexture()});
        const EGLDisplay display = eglGetCurrentDisplay();
        const EGLImage image = eglCreateImage(display, eglGetCurrentContext(), EGL_GL_TEXTURE_2D, buffer, nullptr);
        // The attaching call belongs to a GL extension and is therefore looked up at run time.
        const auto attach =
            reinterpret_cast<PFNGLEGLIMAGETARGETTEXTURE2DOESPROC>(eglGetProcAddress("glEGLImageTargetTexture2DOES"));
        // The image is attached to whichever texture is bound to the external target, so the
        // binding comes first. Destroying the EGL image afterwards leaves the texture its pixels.
        glBindTexture(GL_TEXTURE_EXTERNAL_OES, GetGLTexture());
        attach(GL_TEXTURE_EXTERNAL_OES, image);
        eglDestroyImage(display, image);
    }

    void PreRender() override {}
    void PostRender() override {}
    bool IsTransparent() const override { return false; }
    SizeI GetDimensions() const override { return {1, 1}; }
    Vector2 GetUVExtents() const override { return {1, 1}; }
    RectangleF GetUVCoordinates() const override { return {0, 0, 1, 1}; }
    TextureFormat GetFormat() const override { return TextureFormat::RGBA8888; }
};

TEST_F(TextureSlots, aTextureThatBecomesExternalIsSampledAsSuchInTheSameDraw) {
    const auto texture = static_pointer_cast<TextureGL2>(MakeTexture({0xff0000ff}));
    const auto frame = static_pointer_cast<TextureGL2>(MakeTexture({0x00ff00ff}));
    UseTexture(texture);
    // This draw sets the slot up for an ordinary 2D texture. The next one must notice the delegate
    // and sample through the external target instead.
    EXPECT_TRUE(Draws(0xff0000ff));

    texture->SetDelegate(MakeRef<ExternalImage>(*texture, *frame));

    EXPECT_TRUE(Draws(0x00ff00ff));
}

TEST_F(TextureSlots, alphaComesFromTheSecondImageOfATextureThatHasOne) {
    // Two ETC1 blocks of one colour each: red, and a grey of 0x8a.
    static constexpr uint8_t kImages[] = {0xff, 0x00, 0x00, 0, 0, 0, 0, 0, 0x88, 0x88, 0x88, 0, 0, 0, 0, 0};
    const auto texture = MakeRef<TextureGL2>();
    // An ETC1 block takes 8 bytes and covers 4x4 texels, so the first block is the whole colour
    // image and the second the whole alpha image. Red weighted by an alpha of 0x8a leaves 0x8a in
    // the red channel.
    texture->SetPixels(4, 4, TextureFormat::ETC1WithAlpha, Binary(kImages, sizeof kImages));
    UseTexture(texture);

    EXPECT_TRUE(Draws(0x8a0000ff));
}

TEST_F(TextureSlots, anEmptySlotDoesNotShowThePreviousTexture) {
    UseTexture(MakeTexture({0xff0000ff}));
    // Leaves the red texture behind in GL, where an empty slot could pick it up.
    Draw();

    property.SetTexture(blocks::kDiffuseMap, nullptr);

    EXPECT_TRUE(Draws(0x000000ff, {1, 1, 1, 1}));
}

TEST_F(TextureSlots, aSavedAndLoadedMaterialStillHeedsTransformAndWrapMode) {
    constexpr uint32_t red = 0xff0000ff;
    constexpr uint32_t blue = 0x0000ffff;
    const auto slot = graph::TextureSlot(blocks::kDiffuseMap);
    slot->OverrideWrapMode = true;
    slot->WrapModeU = TextureWrapMode::Repeat;
    const graph::Vector2Expression uv = slot->TransformUV(graph::PerVertex<Vector2>(blocks::kUV));
    const auto material = test::MakeMaterial(graph::Sample(u"Texel", *slot, graph::Interpolated(u"UV", uv)));
    Matrix3 halfAcross;
    // Element 6 is added to u. A point at u = 0.8 is blue; moved to 1.3 it repeats as 0.3, which
    // is red, while clamping would keep it blue. So the last check needs both the transform and
    // the wrap mode.
    halfAcross[6] = 0.5f;

    for (const Ref<Material>& each : {material, test::LoadMaterial(test::MaterialBytes(*material))}) {
        const auto texture = MakeTexture({red, red, blue, blue});
        property.Reset();
        property.SetMaterial(each);
        property.SetTexture(blocks::kDiffuseMap, texture);
        EXPECT_TRUE(Draw().Shows(6, 0, blue));

        texture->SetUVTransform(halfAcross);
        EXPECT_TRUE(Draw().Shows(6, 0, red));
    }
}

}
}
