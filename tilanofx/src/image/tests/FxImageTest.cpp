/*
 * Checks which pictures share an image, how long the cache remembers them, and what softened edges
 * and shadows look like in numbers. Sharing is tested by comparing references while both images
 * are held, since the cache keeps none alive itself. The shadow tests go through GetDropShadow,
 * which works from the alpha that the image keeps, except the last one, which hands textures with
 * false sizes straight to the static functions.
 */
#include "drawables/EdgeSoft.h"
#include "graphics/Image.h"
#include "image/FxImageManager.h"
#include "jni/JObject.h"
#include "testing/Picture.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/RunningHost.h"
#include "testing/java/Bitmaps.h"

#include <thread>

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;

class Images : public DrawingJvmTest {
protected:
    Ref<FxImage> Filled(uint32_t color, int width = 10, int height = 10) {
        return manager->CreateImage(MakePlainTexture(width, height, color));
    }

    // Reads the last byte of a pixel: byte 3 of the first one in RGBA8888, and the pixel itself in
    // Alpha8. The rows are stepped by the texture's own stride, as a shadow 18 texels wide has
    // padded rows.
    static int AlphaAt(const Texture& texture, int x, int y) {
        const int bytesPerPixel = Texture::GetBytesPerPixel(texture.GetTextureFormat());
        return texture.Pixels.Value().Pointer()[y * texture.GetStride() + (x + 1) * bytesPerPixel - 1];
    }

    // In a sprite of that size, which it fills.
    static Ref<Texture> ShadowOf(const FxImage& image, const Vector2& size, int radius, uint8_t opacity) {
        const TextureFit fit{.sprite = size, .texture = image.GetTexture()->GetDimensions()};
        return image.GetDropShadow(fit.GetShownPicture(), radius, opacity);
    }

    // GoogleTest makes a new fixture for each test, so GetHashSize counts only the images of the
    // test that asks.
    Ref<FxImageManager> manager = MakeRef<FxImageManager>();
};

TEST_F(Images, pathsAreRememberedForAsLongAsTheirPictureLives) {
    const TemporaryFolder folder;
    const std::string photo = folder / "photo.jpg";
    const std::string copy = folder / "copy.jpg";
    WritePhoto(photo, 16, 8, 1);
    std::filesystem::copy(photo, copy);

    Ref<FxImage> image = manager->CreateImage(String(photo));
    ASSERT_TRUE(image && image->GetTexture());
    EXPECT_EQ(image->GetTexture()->GetDimensions(), (SizeI{16, 8}));
    // The path is new, so the file is decoded, but its pixels give a hash that is already in the
    // cache, and the new image is dropped for the old one. From then on both paths lead to it.
    EXPECT_EQ(manager->CreateImage(String(copy)), image);
    std::filesystem::remove(copy);
    EXPECT_EQ(manager->CreateImage(String(copy)), image) << "not read again";

    // The last reference goes, and with the image go its entry and both paths.
    image.reset();
    EXPECT_EQ(manager->GetHashSize(), 0);
    image = manager->CreateImage(String(photo));
    EXPECT_TRUE(image);
    // The photo's new image has the same hash as the old one, so a key left behind for the copy
    // would find it here. As there is none, the file is looked for, and it is gone.
    EXPECT_FALSE(manager->CreateImage(String(copy)));
    EXPECT_EQ(manager->GetHashSize(), 1);
}

TEST_F(Images, plainPicturesOfTwoColoursAreTwoPictures) {
    // The bytes c8 28 and c9 07 are 200, 40 and 201, 7. As 33 * 200 + 40 and 33 * 201 + 7 are both
    // 6640, a hash that multiplies by 33 and adds the next byte would take the two for one.
    EXPECT_NE(Filled(0xffc8283c), Filled(0xffc9073c));  // each 33 times the red and once the green
}

TEST_F(Images, aNinePatchIsNotThePlainPictureWithItsPixels) {
    const JavaBitmap bitmap = MakeBitmap(4, 4, TextureFormat::RGBA8888, Bytes(4 * 4 * 4, 0xff));
    const Ref<FxImage> plain = manager->CreateImage(bitmap);
    CutNinePatch(bitmap);
    // The plain image is still held, so if the hash left out the cut, the cache would return that
    // one, without any nine-patch info.
    const Ref<FxImage> ninePatch = manager->CreateImage(bitmap);

    EXPECT_FALSE(plain->GetNinePatchInfo());
    ASSERT_TRUE(ninePatch->GetNinePatchInfo());
    EXPECT_EQ(manager->CreateImage(bitmap), ninePatch);
}

TEST_F(Images, theSameBytesInAnotherShapeAreAnotherPicture) {
    const TemporaryFolder folder;
    const auto bitmap = [&](int width, int height, TextureFormat format) {
        // The same 128 bytes serve each shape used below: 4 by 8 at 4 bytes a pixel, and 8 by 8 at
        // 2.
        return manager->CreateImage(MakeBitmap(width, height, format, Bytes(4 * 8 * 4, 0xff)));
    };
    const auto photo = [&](int orientation) {
        const std::string path = folder / (std::to_string(orientation) + ".jpg");
        WritePhoto(path, 16, 8, orientation);
        return manager->CreateImage(String(path));
    };

    // Both temporaries live until the comparison is over, so the second image can't merely have
    // taken the address of a first that is gone.
    EXPECT_NE(Filled(colors::kRed, 4, 8), Filled(colors::kRed, 8, 4));
    EXPECT_NE(bitmap(4, 8, TextureFormat::RGBA8888), bitmap(8, 4, TextureFormat::RGBA8888));
    EXPECT_NE(bitmap(8, 8, TextureFormat::RGB565), bitmap(8, 8, TextureFormat::RGBA4444));
    // Orientation 3 is a half turn, which leaves the size at 16 by 8, so only the turn can tell
    // the two apart.
    EXPECT_NE(photo(1), photo(3)) << "turned by its tag alone";
    EXPECT_EQ(bitmap(4, 8, TextureFormat::RGBA8888), Filled(colors::kWhite, 4, 8)) << "whatever its source";
    const Ref<FxImage> upright = photo(1);
    const Ref<const IImage> decoded = IImage::Open(String((folder / "1.jpg").string()))->Get();
    // The bitmap decoded from the file must hash like the file's own image, which `upright` keeps
    // alive for the comparison.
    EXPECT_EQ(manager->CreateImage(static_cast<const Image&>(*decoded).GetBitmap()), upright);
}

TEST_F(Images, anImageMayOutliveItsManager) {
    const Ref<FxImage> image = Filled(colors::kRed);
    // The cache ends first. When the image goes at the end of the test, it finds the cache pointer
    // null in the mutex object that they share, and removes itself from nothing.
    manager.reset();
    EXPECT_EQ(image->GetTexture()->Width.Value(), 10);
}

TEST_F(Images, threadsThatHoldThePictureAtOnceHoldOneImage) {
    const Ref<Texture> texture = MakeQuadrants(2, 2);
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < 4; ++thread) {
        threads.emplace_back([&] {
            for (int round = 0; round < 5000; ++round) {
                // The last holder on one thread may let go just as another thread looks the image
                // up. The dying one then refuses the new reference, another takes its place, and
                // the old one must not remove that entry as it leaves.
                const Ref<FxImage> image = manager->CreateImage(texture);
                ASSERT_TRUE(image);
                ASSERT_EQ(manager->CreateImage(texture), image);
            }
        });
    }
    // Destroying the threads joins them, so no image is held any more when the cache is counted.
    threads.clear();
    EXPECT_EQ(manager->GetHashSize(), 0);
}

TEST_F(Images, edgesAreSoftenedOnceAndAFailureIsNotRemembered) {
    // RGB565 has no alpha, so softening has to give the texture a format that has.
    const Ref<FxImage> image = manager->CreateImage(MakeBitmap(8, 8, TextureFormat::RGB565, Bytes(8 * 8 * 2, 0xff)));
    const Texture& texture = *image->GetTexture();
    const auto tooHigh = static_cast<AntiAliasLevel::Enum>(4);

    EXPECT_FALSE(image->ApplyStaticAntiAlias(tooHigh, EdgeSoft::AllEdges));
    // Had the first failure been noted as the image's level, this call would find it done and
    // return true.
    EXPECT_FALSE(image->ApplyStaticAntiAlias(tooHigh, EdgeSoft::AllEdges));
    ASSERT_TRUE(image->ApplyStaticAntiAlias(AntiAliasLevel::Medium, EdgeSoft::FirstColumns));

    EXPECT_EQ(
        (std::array{AlphaAt(texture, 0, 4), AlphaAt(texture, 1, 4), AlphaAt(texture, 2, 4), AlphaAt(texture, 7, 4)}),
        (std::array{50, 100, 255, 255}));
    EXPECT_TRUE(texture.IsTransparent());
    const uint8_t* softened = texture.Pixels.Value().Pointer();
    EXPECT_TRUE(image->ApplyStaticAntiAlias(AntiAliasLevel::Medium, EdgeSoft::FirstColumns));
    // The same buffer shows that the second call returned early; another pass would have faded the
    // edge twice.
    EXPECT_EQ(texture.Pixels.Value().Pointer(), softened);
}

TEST_F(Images, aShadowIsCentredAndAsDarkAsAskedFor) {
    // The low byte is the alpha. The half-transparent colour goes through sampling and blurring,
    // the opaque one through the blurred rectangle, and both must come out the same.
    for (const uint32_t color : {0xff000080, 0xff0000ff}) {
        SCOPED_TRACE(color);
        const Ref<Texture> shadow = ShadowOf(*Filled(color), {10, 10}, 4, 200);

        ASSERT_TRUE(shadow);
        EXPECT_EQ(shadow->GetDimensions(), (SizeI{18, 18}));
        EXPECT_EQ(AlphaAt(*shadow, 9, 9), 200);
        EXPECT_EQ(AlphaAt(*shadow, 0, 0), 0);
        // The side is 10 + 2 * 4 = 18, and the picture covers texels 4 to 13. Column 3 and row 14
        // are thus the first ones outside it, on different sides, and should be about equally
        // dark.
        EXPECT_GT(AlphaAt(*shadow, 3, 9), 0);
        EXPECT_NEAR(AlphaAt(*shadow, 3, 9), AlphaAt(*shadow, 9, 14), 2);
    }
    // The side of 1 makes sure that a single clear texel is not taken for the one that stands for
    // an opaque picture.
    for (const int side : {1, 10}) {
        const Ref<FxImage> clear = Filled(0xff000000, side, side);
        EXPECT_EQ(std::ranges::max(ShadowOf(*clear, {10, 10}, 4, 200)->Pixels.Value()), 0);
    }
}

TEST_F(Images, aPictureFromAFileCastsItsShadowToo) {
    const TemporaryFolder folder;
    WritePhoto(folder / "photo.jpg", 16, 8, /*orientation=*/6);
    const Ref<FxImage> photo = manager->CreateImage(String((folder / "photo.jpg").string()));
    const Ref<Texture> ofPhoto = ShadowOf(*photo, {8, 16}, 4, 200);
    ASSERT_TRUE(ofPhoto);
    // Orientation 6 is a quarter turn, so the sprite is upright, and radius 4 adds 8 each way to
    // its 8 by 16.
    EXPECT_EQ(ofPhoto->GetDimensions(), (SizeI{16, 24}));
    EXPECT_EQ(AlphaAt(*ofPhoto, 8, 12), 200);

    const std::vector<uint8_t> opaqueThenClear{255, 0, 0, 255, 0, 0, 0, 0};
    ASSERT_TRUE(Picture::FromTopRow(2, 1, opaqueThenClear).SavePng(folder / "sticker.png"));
    const Ref<FxImage> sticker = manager->CreateImage(String((folder / "sticker.png").string()));
    const Ref<Texture> ofSticker = ShadowOf(*sticker, {8, 4}, 0, 200);
    ASSERT_TRUE(ofSticker);
    // With radius 0 the shadow is as large as the sprite. Column 3 lies at (-0.5 + 4) / 8 = 0.4375
    // and reads the opaque left texel, column 4 at 0.5625 and reads the clear right one.
    EXPECT_EQ(AlphaAt(*ofSticker, 3, 2), 200);
    EXPECT_EQ(AlphaAt(*ofSticker, 4, 2), 0);
}

TEST_F(Images, sizesThatThePixelsDoNotBackAreRefused) {
    struct Case {
        const char* what;
        TextureFormat format;
        int width, radius;
    };
    for (const auto& [what, format, width, radius] :
         std::initializer_list<Case>{{"wider than its pixels", TextureFormat::RGBA8888, 5, 1},
                                     {"so is its alpha", TextureFormat::Alpha8, 17, 1},
                                     {"a negative width", TextureFormat::RGBA8888, -4, 4},
                                     {"a negative radius", TextureFormat::RGBA8888, 4, -1},
                                     {"a radius that overflows", TextureFormat::RGBA8888, 4, INT_MAX},
                                     {"a blur that takes an hour", TextureFormat::RGBA8888, 4, 8000}}) {
        SCOPED_TRACE(what);
        // The buffer stays at 4 * 4 * 4 = 64 bytes whatever the fields claim next: 5 columns of
        // RGBA8888 would need 80, and 17 of Alpha8, padded to 20, also 80.
        const Ref<Texture> texture = MakeQuadrants(4, 4);
        texture->Format = format;
        texture->Width = width;
        EXPECT_FALSE(FxImage::CreateDropShadow(texture, {{0, 0, 1, 1}, {-2, -2}, {4, 4}}, radius, 255));
        // Softening has no radius, so it refuses only the cases with a false width, and succeeds
        // in the last three.
        EXPECT_EQ(FxImage::ApplyAntiAlias(texture, AntiAliasLevel::Low, EdgeSoft::AllEdges), width == 4);
    }
}

}
}
