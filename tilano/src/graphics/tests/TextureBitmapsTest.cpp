/*
 * Takes pictures from Java bitmaps and drawables into textures and back again, comparing the raw
 * bytes. Most tests follow the same path: build a bitmap or rows of pixels, create a texture from
 * them, export it and compare. The others feed in sources that must be refused, and check that the
 * result is null or that the old picture survives. The fixture registers Texture by name and
 * captures traces, since some refusals are told apart only by their message.
 */
#include "graphics/Texture.h"

#include "core/registry/ClassFactory.h"
#include "jni/JObject.h"
#include "testing/CapturedTraces.h"
#include "testing/java/Bitmaps.h"
#include "testing/java/BridgeTest.h"

#include <numeric>

namespace morvik::tilano {
namespace {

using test::Bytes;
namespace graphics = jni::android::graphics;

constexpr jni::StaticClass<"com/korvi/testing/SolidDrawable"> kSolidDrawable;

class TextureBitmaps : public test::BridgeTest {
protected:
    TextureBitmaps() { ClassFactory::Instance().AddType<Texture>(u"Texture"); }

    test::CapturedTraces traces;
};

TEST_F(TextureBitmaps, comeBackUnchangedInEveryFormatAndOddSize) {
    for (const TextureFormat format :
         {TextureFormat::RGBA8888, TextureFormat::RGB565, TextureFormat::RGBA4444, TextureFormat::Alpha8}) {
        SCOPED_TRACE(static_cast<int>(format));
        // Rows are packed tightly. With a width of 3, an Alpha8 row is 3 bytes and an RGB565 row
        // 6, neither a multiple of four, so padding that leaked into the export would show.
        Bytes rows(3 * 5 * Texture::GetBytesPerPixel(format));
        // Consecutive values make a shifted or swapped row visible.
        std::iota(rows.begin(), rows.end(), 1);

        const auto texture = Texture::CreateTextureFromJavaBitmap(test::MakeBitmap(3, 5, format, rows));
        ASSERT_TRUE(texture);
        // RGB565 is the only one of these formats without alpha, so nothing in it could be
        // premultiplied.
        EXPECT_EQ(texture->Premultiply.Value(), format != TextureFormat::RGB565);

        const JavaBitmap back = texture->CreateJavaBitmapFromTexture();
        EXPECT_EQ(Texture::BitmapConfigToTextureFormat(back.Call<JavaBitmapConfig>("getConfig")), format);
        EXPECT_EQ(test::BytesOf(back), rows);
    }
}

TEST_F(TextureBitmaps, areExportedAsRGBAFromFormatsThatBitmapsLack) {
    // Each format below describes these same four pixels. The unused fourth byte of RGBX8888 is 0
    // and must still come out as 255, and BGRA8888 has red and blue exchanged.
    const Bytes rgba = {1, 2, 3, 255, 4, 5, 6, 255, 7, 8, 9, 255, 10, 11, 12, 255};
    const std::pair<TextureFormat, Bytes> cases[] = {
        {TextureFormat::RGB888, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12}},
        {TextureFormat::RGBX8888, {1, 2, 3, 0, 4, 5, 6, 0, 7, 8, 9, 0, 10, 11, 12, 0}},
        {TextureFormat::BGRA8888, {3, 2, 1, 255, 6, 5, 4, 255, 9, 8, 7, 255, 12, 11, 10, 255}},
    };
    for (const auto& [format, rows] : cases) {
        SCOPED_TRACE(static_cast<int>(format));
        // There are two rows, so half the byte count is the stride: 12 / 2 = 6 for RGB888 and 16 /
        // 2 = 8 for the others.
        const auto texture = Texture::CreateTexture(2, 2, format, rows.data(), static_cast<int>(rows.size() / 2));
        EXPECT_EQ(test::BytesOf(texture->CreateJavaBitmapFromTexture()), rgba);
    }
}

// The three cases are a texture without pixels, one without any area, and one that has pixels in a
// format no bitmap is made for.
TEST_F(TextureBitmaps, areNotExportedWithoutPixelsThatABitmapCanHold) {
    const Bytes rows(8);
    EXPECT_FALSE(Texture::CreateTexture(2, 2, TextureFormat::RGBA8888, nullptr, 0)->CreateJavaBitmapFromTexture());
    EXPECT_FALSE(Texture::CreateTexture(0, 0, TextureFormat::RGBA8888, nullptr, 0)->CreateJavaBitmapFromTexture());
    EXPECT_FALSE(Texture::CreateTexture(2, 2, TextureFormat::RGBA5551, rows.data(), 4)->CreateJavaBitmapFromTexture());
}

TEST_F(TextureBitmaps, thatAreRefusedLeaveTheOldPicture) {
    // The temporary bytes live only until the end of this statement, so the texture needs a copy
    // of its own.
    const auto texture = Texture::CreateTexture(1, 1, TextureFormat::Alpha8, Bytes{7}.data(), 1);
    const JavaBitmap recycled = test::MakeBitmap(2, 1, TextureFormat::Alpha8, {1, 2});
    recycled.Call("recycle");

    EXPECT_FALSE(texture->ReplaceFromJavaBitmap({}));
    EXPECT_FALSE(texture->ReplaceFromJavaBitmap(recycled));
    EXPECT_FALSE(
        texture->ReplaceFromAndroidBitmap(Bytes(8).data(), {.width = 2, .height = 1, .stride = 8, .format = 2}));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "not supported. (Android Bitmap Format: 2)"));
    // Checked after all three refusals, so none of them may have touched the pixel.
    EXPECT_EQ(test::BytesOf(texture->CreateJavaBitmapFromTexture()), Bytes{7});
}

TEST_F(TextureBitmaps, areTakenOutOfDrawablesThatHaveOne) {
    const JavaBitmap bitmap = test::MakeBitmap(1, 1, TextureFormat::RGBA8888, {1, 2, 3, 255});
    EXPECT_EQ(Texture::GetBitmapFromDrawable(graphics::drawable::BitmapDrawable.NewInstance(bitmap)), bitmap);

    const List<uint8_t> chunkWithoutDivisions(32);
    const auto ninePatch = graphics::NinePatch.NewInstance(bitmap, chunkWithoutDivisions);
    const auto drawable = graphics::drawable::NinePatchDrawable.NewInstance(ninePatch);
    EXPECT_EQ(Texture::GetBitmapFromNinePatchDrawable(drawable), bitmap);

    // Empties the drawable's private field by reflection, so there is no bitmap left to take and
    // creation must give null.
    drawable.GetField<jni::Object<graphics::NinePatch>>("mNinePatch").Set({});
    EXPECT_FALSE(Texture::CreateTextureFromJavaNinePatchDrawable(drawable));
}

TEST_F(TextureBitmaps, areDrawnFromOtherDrawablesAtTheirIntrinsicSize) {
    // Java colors are signed ints ordered alpha, red, green, blue, hence the cast; as RGBA bytes
    // this one is 0, 255, 0, 255.
    const int green = static_cast<int>(0xff00ff00);
    const auto texture = Texture::CreateTextureFromJavaDrawable(kSolidDrawable.NewInstance(2, 1, green));
    ASSERT_TRUE(texture);
    EXPECT_EQ(test::BytesOf(texture->CreateJavaBitmapFromTexture()), (Bytes{0, 255, 0, 255, 0, 255, 0, 255}));

    struct Case {
        const char* what;
        int side, color;
    };
    // A side of 1 << 20 asks for 2^40 pixels, far more than a bitmap can hold. In the last case
    // the drawable throws, which must end in a null texture too.
    for (const auto& [what, side, color] : std::initializer_list<Case>{
             {"size 0", 0, green}, {"no intrinsic size", -1, green}, {"too large", 1 << 20, green}, {"throws", 1, 0}}) {
        SCOPED_TRACE(what);
        EXPECT_FALSE(Texture::CreateTextureFromJavaDrawable(kSolidDrawable.NewInstance(side, side, color)));
    }
    // Only the sides 0 and -1 count as degenerate; the other two cases fail for other reasons.
    EXPECT_EQ(traces.Count("degenerate bounds"), 2u);
}

}
}
