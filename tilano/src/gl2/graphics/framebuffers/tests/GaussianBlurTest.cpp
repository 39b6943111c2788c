/*
 * Renders blurs and checks their size, their pixels and the state they leave on the source. Blur
 * requests an effect and renders it at once, while the size test calls Apply itself to see the
 * texture before and after it is filled. Sources come from Quartered, whose white corner gives one
 * edge across and one down. Two tests first put framebuffers into the shared pool, to influence
 * which ones the effect renders into.
 */
#include "gl2/graphics/framebuffers/GaussianBlurTextureEffect.h"

#include "graphics/FramebufferManager.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Sprites.h"

#include <gmock/gmock.h>

namespace morvik::tilano {
namespace {

constexpr RectangleF kWhole{0, 0, 1, 1};
using namespace test::colors;

int RedOf(uint32_t color) {
    return static_cast<int>(color >> 24);
}

// A square whose first quarter is white.
Ref<Texture> Quartered(int side, uint32_t ground = kBlack) {
    std::vector<uint32_t> pixels;
    for (int index = 0; index < side * side; ++index) {
        // The remainder is the column, the quotient the row. With side 8, index 27 is column 3 of
        // row 3, the last white pixel.
        pixels.push_back(htobe32(index % side < side / 2 && index / side < side / 2 ? kWhite : ground));
    }
    return Texture::CreateTexture(side, side, TextureFormat::RGBA8888, pixels.data(), 4 * side);
}

class GaussianBlur : public testing::Test {
protected:
    Ref<Texture> Blur(const Ref<Texture>& source, const RectangleF& region, RealFloat strength) {
        Ref<Texture> result = GaussianBlurTextureEffect::Apply(source, region, strength);
        engine.Device().ProcessPendingRendering(PendingRenderingMode::All);
        return result;
    }

    test::GraphicsEngine engine;
};

TEST_F(GaussianBlur, softensEdgesBothWaysAndLeavesFlatAreasAlone) {
    const test::Picture picture = engine.DrawTexture(*Blur(Quartered(64), kWhole, 10));
    ASSERT_EQ((SizeI{picture.Width(), picture.Height()}), (SizeI{32, 32}));
    EXPECT_EQ(picture.At(0, 0), kWhite);
    EXPECT_EQ(picture.At(31, 31), kBlack);

    // A pixel beside the edge keeps the centre's weight and one side's: 0.204 + 0.304 + 0.094 of white.
    for (const auto& [along, red] : {std::pair{15, 154}, {16, 101}}) {
        // The edge lies between pixels 15 and 16. The first gets 0.602 * 255, about 154, and the
        // second the remaining 0.398, about 101. Checking along the top row and down the first
        // column covers both directions of the blur.
        EXPECT_NEAR(RedOf(picture.At(along, 0)), red, 2);
        EXPECT_NEAR(RedOf(picture.At(0, along)), red, 2);
    }
}

TEST_F(GaussianBlur, getsASizeByRegionAndStrengthOnceItHasRendered) {
    struct Case {
        const char* what;
        RectangleF region;
        RealFloat strength;
        SizeI size;
    };
    // Each side is the region's length in texels times 5 / strength: 8 * 5 / 1 = 40 and 4 * 5 / 1
    // = 20 in the first case, 4 * 5 / 10 = 2 in the second. The last two cases meet the limits, 1
    // below and 4096 above.
    for (const auto& [what, region, strength, size] :
         std::initializer_list<Case>{{"strength 1 enlarges", {0, 0, 1, 0.5f}, 1, {40, 20}},
                                     {"a part", {0.25f, 0.25f, 0.75f, 0.75f}, 10, {2, 2}},
                                     {"at least one pixel", kWhole, 1000, {1, 1}},
                                     {"the faintest does not take all memory", {0, 0, 1, 0}, 1e-9f, {4096, 1}}}) {
        SCOPED_TRACE(what);
        const auto result = GaussianBlurTextureEffect::Apply(Quartered(8), region, strength);
        EXPECT_EQ(result->GetDimensions(), SizeI{});
        int notices = 0;
        // Connected after Apply, so the count covers only the change from no size to the final
        // one.
        result->OnDimensionsChanged.connect([&] { ++notices; });

        engine.Device().ProcessPendingRendering(PendingRenderingMode::All);
        EXPECT_EQ(result->GetDimensions(), size);
        EXPECT_EQ(notices, 1);
    }
}

TEST_F(GaussianBlur, takesOnlyTheRegion) {
    // The region is exactly the white quarter, so a tap that read beyond it would bring in black.
    const auto result = Blur(Quartered(16), {0, 0, 0.5f, 0.5f}, 10);
    EXPECT_THAT(engine.DrawTexture(*result).Pixels(), testing::Each(kWhite));
}

TEST_F(GaussianBlur, keepsTheSourcesTransparency) {
    // Both sources have the same format; only the ground differs, opaque here and fully
    // transparent below.
    EXPECT_FALSE(Blur(Quartered(32), kWhole, 5)->IsTransparent());

    const auto source = Quartered(32, 0);
    source->Premultiply = true;
    const auto result = Blur(source, kWhole, 5);
    EXPECT_TRUE(result->IsTransparent());
    EXPECT_TRUE(result->Premultiply.Value());
    EXPECT_EQ(engine.DrawTexture(*result).At(31, 31), 0u);
}

TEST_F(GaussianBlur, fillsALargerFramebufferFromThePool) {
    FramebufferManager& pool = FramebufferManager::Instance();
    const auto obtain = [&] { return pool.Obtain({36, 36, 0}, 1, {36, 36, {}, TextureFormat::RGBA8888}); };
    // Both are obtained before the first goes back. One at a time, the pool could hand out the
    // same framebuffer twice.
    for (Ref<Framebuffer> larger : {obtain(), obtain()}) {
        pool.Recyle(larger);
    }

    const test::Picture picture = engine.DrawTexture(*Blur(Quartered(64), kWhole, 10));
    // With no larger framebuffer to reuse, this blur is 32 by 32, as in the first test.
    ASSERT_EQ((SizeI{picture.Width(), picture.Height()}), (SizeI{36, 36}));
    EXPECT_EQ(picture.At(35, 35), kBlack);
    // The kernel is symmetric, so the pixels on either side of a centred edge add up to full
    // white, as 154 + 101 do.
    EXPECT_NEAR(RedOf(picture.At(17, 0)) + RedOf(picture.At(18, 0)), 255, 3) << "the edge lies in the middle";
}

// Freeze frames leave such framebuffers in the pool, and the opaque and transparent passes leave the test on.
TEST_F(GaussianBlur, isNotDepthTestedInAPooledFramebufferThatHasDepth) {
    // Drawn before framebuffers with depth enter the pool, as the picture to compare with.
    const test::Picture expected = engine.DrawTexture(*Blur(Quartered(64), kWhole, 10));
    FramebufferManager& pool = FramebufferManager::Instance();
    const Framebuffer::InitParams params{32, 32, FramebufferDepthOption::DepthStencil, TextureFormat::RGBA8888};
    for (Ref<Framebuffer> withDepth : {pool.Obtain({32, 32, 0}, 1, params), pool.Obtain({32, 32, 0}, 1, params)}) {
        pool.Recyle(withDepth);
    }
    engine.Device().SetDepthTestEnabled(true);
    engine.Device().SetDepthWriteEnabled(true);

    EXPECT_TRUE(engine.DrawTexture(*Blur(Quartered(64), kWhole, 10)).Matches(expected));
}

TEST_F(GaussianBlur, leavesItsSourceLinearlyFilteredAndClamped) {
    const auto source = dynamic_pointer_cast<TextureGL2>(Quartered(8));
    // Strength 1 enlarges the 8 texels to 40, so the magnification filter matters.
    Blur(source, kWhole, 1);

    GLint filter = 0;
    glBindTexture(GL_TEXTURE_2D, source->GetGLTexture());
    glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, &filter);
    EXPECT_EQ(filter, GL_LINEAR);
    EXPECT_EQ(source->GetWrapMode(), TextureWrapMode::Clamp);
}

}
}
