/*
 * Reads rectangles back from the surface and compares single pixels with what was painted there.
 * Two one-pixel marks in opposite corners of the rectangle show both its position and the order of
 * its rows. The first read creates a texture, the second fills that same texture again, and
 * ColorAt turns its bytes into the form of the colour constants.
 */
#include "gl2/graphics/tests/Quads.h"

namespace morvik::tilano {
namespace {

// Rows are found by the stride, which may be more than width times bytes per pixel. Alpha is set
// to 0xff, so formats with three and four bytes compare with the same constants.
uint32_t ColorAt(const Texture& texture, int x, int y) {
    const int bytesPerPixel = Texture::GetBytesPerPixel(texture.GetTextureFormat());
    const uint8_t* pixel = texture.Pixels.Value().data() + y * texture.GetStride() + x * bytesPerPixel;
    return pixel[0] << 24 | pixel[1] << 16 | pixel[2] << 8 | 0xff;
}

TEST(ReadBackTest, givesTheRectangleOfEverySurfaceFormatInEitherRowOrder) {
    struct Case {
        const char* what;
        DeviceFormat surface;
        TextureFormat texture;
    };
    for (const auto& [what, surface, format] :
         std::initializer_list<Case>{{"with alpha", DeviceFormat::RGBA8888, TextureFormat::RGBA8888},
                                     {"without", DeviceFormat::RGB888, TextureFormat::RGB888},
                                     {"16 bits", DeviceFormat::RGB565, TextureFormat::RGBA8888}}) {
        SCOPED_TRACE(what);
        test::GraphicsEngine engine(64, 48, surface);
        GraphicsDeviceGL2& device = engine.Device();
        engine.Draw([&] {
            device.DebugRect({2, 4, 3, 5}, {}, engine.PixelsToClipSpace(), kRedColor);
            device.DebugRect({6, 6, 7, 7}, {}, engine.PixelsToClipSpace(), kGreenColor);
        });

        Texture* created = nullptr;
        ASSERT_TRUE(device.ReadPixels({2, 4, 7, 7}, &created, ReadPixelsMode::TopDown));
        const Ref<Texture> texture = created;
        EXPECT_EQ(texture->GetTextureFormat(), format);
        // The rectangle from (2, 4) to (7, 7) is 5 wide and 3 high, right and bottom being
        // exclusive.
        EXPECT_EQ(texture->Pixels.Value().size(), 3u * texture->GetStride());
        EXPECT_EQ(ColorAt(*texture, 0, 0), kRed);
        EXPECT_EQ(ColorAt(*texture, 4, 2), kGreen);

        // Rows now count from the bottom of the 48: 48 - 7 = 41 and 48 - 4 = 44. The red mark in
        // row 4 from the top is row 43 here, index 2 of the result, and the green one is row 41,
        // index 0.
        ASSERT_TRUE(device.ReadPixels({2, 41, 7, 44}, &created, ReadPixelsMode::BottomUp));
        EXPECT_EQ(ColorAt(*texture, 0, 2), kRed);
        EXPECT_EQ(ColorAt(*texture, 4, 0), kGreen);
    }
}

TEST(ReadBackTest, refusesAnEmptyOrVastRectangle) {
    test::GraphicsEngine engine;
    // The second is 1 - 5 = -4 wide, and the third has 2^40 pixels, more than 32 bits can count.
    for (const RectangleI rectangle : {RectangleI{}, {5, 5, 1, 9}, {0, 0, 1 << 20, 1 << 20}}) {
        Texture* texture = nullptr;
        EXPECT_FALSE(engine.Device().ReadPixels(rectangle, &texture, ReadPixelsMode::TopDown));
        EXPECT_EQ(texture, nullptr);
    }
}

}
}
