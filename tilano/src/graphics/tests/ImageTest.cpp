/*
 * Covers opening image files, turning them upright by their orientation, rescaling, hashing and
 * rounding sizes up. Tests that need a picture write it to the fixture's path, in a temporary
 * folder, and then call Open; before that the path names no file, which one test relies on.
 */
#include "graphics/Image.h"

#include "core/math/Vector2.h"
#include "jni/JObject.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"
#include "testing/java/Bitmaps.h"
#include "testing/java/BridgeTest.h"

#include <fstream>

namespace morvik::tilano {
namespace {

class Images : public test::BridgeTest {
protected:
    Ref<const IImage> Open() const { return IImage::Open(String(StringUTF8(path.c_str())))->Get(); }

    test::CapturedTraces traces;
    const test::TemporaryFolder folder;
    const std::string path = folder / "photo.jpg";
};

TEST_F(Images, knowTheirUprightSizeAndCoordinates) {
    struct Case {
        int orientation;
        IImage::Size display;
        Vector2 stored;  // of the upright picture's (0.25, 0)
    };
    // Orientation 6 stores the upright point (x, y) at (y, 1 - x), so (0.25, 0) becomes (0, 0.75);
    // 3 turns by half, giving (0.75, 1). Orientation 9 is out of range and changes nothing.
    for (const auto& [orientation, display, stored] : std::initializer_list<Case>{{1, {30, 20}, {0.25f, 0}},
                                                                                  {3, {30, 20}, {0.75f, 1}},
                                                                                  {6, {20, 30}, {0, 0.75f}},
                                                                                  {8, {20, 30}, {1, 0.25f}},
                                                                                  {5, {20, 30}, {1, 0.25f}},
                                                                                  {9, {30, 20}, {0.25f, 0}}}) {
        SCOPED_TRACE(orientation);
        test::WritePhoto(path, 30, 20, orientation);
        const auto image = Open();
        ASSERT_TRUE(image);

        EXPECT_EQ(image->ToDisplayDimensions(image->GetPhysicalSize()), display);
        EXPECT_EQ(image->ToPhysicalDimensions(display), (IImage::Size{30, 20}));
        // The third component is 1 so that the translation in the matrix takes effect.
        const Vector3 mapped = image->GetUVTransform() * Vector3{0.25f, 0, 1};
        EXPECT_NEAR(mapped.x, stored.x, 1e-5);
        EXPECT_NEAR(mapped.y, stored.y, 1e-5);
    }
}

TEST_F(Images, thatCannotBeDecodedAreNull) {
    EXPECT_FALSE(IImage::Open({})->Get());
    EXPECT_FALSE(Open());
    // The temporary stream closes at the end of this statement, so the text is in the file before
    // Open reads it.
    std::ofstream(path) << "not a picture";
    EXPECT_FALSE(Open());
}

TEST_F(Images, keepTheirOrientationWhenRescaledAndSurviveABadSize) {
    test::WritePhoto(path, 30, 20, 6);
    const auto image = Open();
    // Rescale takes the stored size, not the upright one: 6 x 4 is displayed as 4 x 6 under
    // orientation 6.
    const auto small = image->Rescale({6, 4}, ScaleFilter::Linear)->Get();
    ASSERT_TRUE(small);
    EXPECT_EQ(small->ToDisplayDimensions(small->GetPhysicalSize()), (IImage::Size{4, 6}));

    EXPECT_FALSE(image->Rescale({0, 4}, ScaleFilter::Linear)->Get());
    EXPECT_FALSE(image->Rescale({0xffffffff, 4}, ScaleFilter::Linear)->Get());
}

TEST_F(Images, areToldApartByTheirBytes) {
    const auto hashOf = [](std::vector<uint8_t> pixels) {
        return MakeRef<Image>(test::MakeBitmap(2, 1, TextureFormat::Alpha8, pixels))->GetHash();
    };
    EXPECT_EQ(hashOf({40, 60}), hashOf({40, 60}));
    // These pairs collide in a hash that multiplies by 33 and adds: 33 * 40 + 60 and 33 * 41 + 27
    // are both 1380.
    EXPECT_NE(hashOf({40, 60}), hashOf({41, 27}));

    const JavaBitmap bitmap = test::MakeBitmap(2, 1, TextureFormat::Alpha8, {40, 60});
    const auto image = MakeRef<Image>(bitmap);
    bitmap.Call("recycle");
    // The hash is first asked for after recycling, when the bitmap no longer has pixels to read.
    EXPECT_EQ(image->GetHash(), IImage::kNoHash);
}

TEST(IImage, roundsUpToAPowerOfTwo) {
    // The next power above 0x80000001 is 2^32, which does not fit in 32 bits, so the result is 0.
    const std::pair<unsigned, unsigned> cases[] = {{0, 0}, {1, 1}, {5, 8}, {1024, 1024}, {0x80000001, 0}};
    for (const auto& [value, power] : cases) {
        EXPECT_EQ(IImage::NextPowerTwo(value), power) << value;
    }
}

}
}
