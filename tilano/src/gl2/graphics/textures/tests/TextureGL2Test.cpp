/*
 * Draws textures with a test engine and compares the pixels that come back, along with the errors
 * that get traced. The test's own thread acts as the render thread: work that other threads leave
 * for it waits until RunRenderQueue, so a test can choose whether a draw or the queue comes first.
 * Small helpers turn colours, written red byte first, into pixels and textures. The later groups
 * feed in Java bitmaps and photos, and swap surfaces that stand in for graphic buffers.
 */
#include "gl2/graphics/textures/TextureGL2.h"

#include "gl2/graphics/FullscreenQuad.h"
#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/textures/TilanoGLImageHelper.h"
#include "graphics/Image.h"
#include "jni/JObject.h"
#include "material/MaterialProperty.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/Content.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Sprites.h"
#include "testing/java/Bitmaps.h"
#include "testing/java/Jvm.h"

#include <gmock/gmock.h>

#include <numeric>
#include <thread>

namespace morvik::tilano {
namespace {

using test::Bytes;
using testing::ElementsAre;
using testing::IsEmpty;

using namespace test::colors;

// An RGBA row of that colour.
Bytes Row(uint32_t color, int width = 1) {
    Bytes row;
    for (int byte = 0; byte < 4 * width; ++byte) {
        // The highest byte comes first: 0x11223344 gives 0x11, 0x22, 0x33, 0x44 by shifts of 24,
        // 16, 8 and 0, and the conversion to a byte drops the rest.
        row.push_back(color >> (24 - byte % 4 * 8));
    }
    return row;
}

void Paint(Texture& texture, uint32_t color, int width = 1) {
    texture.Replace(width, 1, TextureFormat::RGBA8888, Row(color, width).data(), 4 * width);
}

// Without the faint tints that JPEG leaves.
uint32_t Pure(uint32_t color) {
    // Moves each byte's top bit to its lowest and multiplies by 0xff, so a byte turns to 0 or 0xff
    // without a carry: 0xfe0301ff gives 0x01000001, then 0xff0000ff.
    return (color >> 7 & 0x01010101) * 0xff;
}

Ref<TextureGL2> MakeTexture(int width, int height, TextureFormat format, const Bytes& pixels) {
    Binary bytes;
    bytes.Copy(pixels.data(), pixels.size());
    auto texture = MakeRef<TextureGL2>();
    texture->SetPixels(width, height, format, bytes);
    return texture;
}

Ref<TextureGL2> Solid(uint32_t color) {
    return MakeTexture(1, 1, TextureFormat::RGBA8888, Row(color));
}

Ref<TextureGL2> SavedAndLoaded(Texture& texture) {
    const auto in = test::MakeContent([&](Serializer& out) { texture.Save(out); });
    const auto element = in->Enter("Type");
    auto loaded = MakeRef<TextureGL2>();
    EXPECT_TRUE(loaded->Load(*in));
    return loaded;
}

class TexturesGL2 : public testing::Test {
protected:
    std::vector<uint32_t> Shown(Texture& texture) { return engine.DrawTexture(texture).Pixels(); }

    test::GraphicsEngine engine;
    test::CapturedTraces traces;
};

TEST_F(TexturesGL2, showTheirPixelsInEveryFormatThatThisGLHas) {
    struct Case {
        TextureFormat format;
        Bytes pixel;
        uint32_t shown;
    };
    // Pixels of 16 bits are stored low byte first: {0xc1, 0x07} is 0x07c1, whose five green bits
    // and alpha bit are set, so it shows green. A format without alpha shows as opaque, one
    // without colour as black, and the float 0x3f800000 is 1, thus white.
    for (const auto& [format, pixel, shown] :
         std::initializer_list<Case>{{TextureFormat::RGB565, {0x00, 0xf8}, kRed},
                                     {TextureFormat::RGBA5551, {0xc1, 0x07}, kGreen},
                                     {TextureFormat::RGBA4444, {0x34, 0x12}, 0x11223344},
                                     {TextureFormat::RGB888, {1, 2, 3}, 0x010203ff},
                                     {TextureFormat::RGBA8888, {1, 2, 3, 4}, 0x01020304},
                                     {TextureFormat::RGBA8888Alternate, {1, 2, 3, 4}, 0x01020304},
                                     {TextureFormat::BGRA8888, {1, 2, 3, 4}, 0x03020104},
                                     {TextureFormat::Alpha8, {0x40}, 0x00000040},
                                     {TextureFormat::Luminance, {0x40}, 0x404040ff},
                                     {TextureFormat::LuminanceFloat, {0, 0, 0x80, 0x3f}, kWhite}}) {
        SCOPED_TRACE(static_cast<int>(format));
        EXPECT_THAT(Shown(*MakeTexture(1, 1, format, pixel)), ElementsAre(shown));
    }
    EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty());
}

TEST_F(TexturesGL2, splitETC1WithAlphaIntoItsTwoImages) {
    // Blocks of one colour; a level of 2 x 2 still takes a whole block for each half.
    const auto texture = MakeTexture(2, 2, TextureFormat::ETC1WithAlpha,
                                     {0xff, 0, 0, 0, 0, 0, 0, 0, /* alpha */ 0x44, 0x44, 0x44, 0, 0, 0, 0, 0});
    // Each half holds one base colour and zero pixel indices, for which ETC1 adds 2 to every
    // channel: ff 00 00 becomes ff 02 02, as ff is clamped, and the alpha's 44 becomes 46.
    EXPECT_EQ(Shown(*texture).front(), 0xff020246);
    // ETC1 takes four bits a texel, so two images of 2 x 2 come to 4 bytes; the 16 bytes of the
    // whole blocks are not what is counted.
    EXPECT_EQ(texture->GetAllocatedSize(), 4u);
    EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty());
}

TEST_F(TexturesGL2, refuseWhatTheyCannotUploadWithoutAGLError) {
    struct Case {
        const char* what;
        TextureFormat format;
        MipLevel level;
        const char* trace;
    };
    // A level is width, height, offset and size. 4 x 5 pixels need 80 of the 64 bytes; 0xffffffff
    // plus 64 wraps to 63, and 2^31 x 2^31 x 4 wraps to 0, which would both pass for a fit. In the
    // last case the colour half fills the bytes from 56 to the end, so nothing is left for alpha.
    for (const auto& [what, format, level, trace] : std::initializer_list<Case>{
             {"ATC", TextureFormat::ATC_RGB, {4, 4, 0, 8}, "does not support ATITC RGB compressed texture"},
             {"PVRTC", TextureFormat::PVRTC_RGBA4, {8, 8, 0, 32}, "does not support PVRTC compressed texture"},
             {"BGR", TextureFormat::BGR888, {4, 4, 0, 48}, "does not support 24bpp BGR texture"},
             {"a level larger than the pixels", TextureFormat::RGBA8888, {4, 5, 0, 64}, "does not lie within"},
             {"an offset that wraps in 32 bits",
              TextureFormat::RGBA8888,
              {4, 4, 0xffffffff, 64},
              "does not lie within"},
             {"a size that wraps in 64 bits",
              TextureFormat::RGBA8888,
              {1u << 31, 1u << 31, 0, 64},
              "does not lie within"},
             {"an alpha half past the end", TextureFormat::ETC1WithAlpha, {4, 4, 56, 8}, "does not lie within"}}) {
        SCOPED_TRACE(what);
        traces.Clear();
        const auto texture = MakeTexture(4, 4, format, Bytes(64));
        texture->Levels = List<MipLevel>{level};

        // A refused level is traced but does not make the call fail. The list must hold this one
        // trace alone, so a GL error traced besides would fail the case.
        EXPECT_TRUE(texture->CreateGLTexture());
        EXPECT_THAT(traces.Texts(TraceLevel::Error), ElementsAre(testing::HasSubstr(trace)));
    }
    EXPECT_FALSE(MakeTexture(4, 4, TextureFormat::ARGB4444, Bytes(32))->CreateGLTexture());
}

TEST_F(TexturesGL2, withoutPixelsGetNoStorageOfAbsurdSize) {
    // 16000 x 16000 x 4 is about a gigabyte. No pixels back that claim, so the size is refused
    // with an error, while the call still returns true.
    EXPECT_TRUE(MakeTexture(16000, 16000, TextureFormat::RGBA8888, {})->CreateGLTexture());
    EXPECT_THAT(traces.Texts(TraceLevel::Error), ElementsAre(testing::HasSubstr("too large")));
}

TEST_F(TexturesGL2, areFilteredByTheirLevelsAndWrapMode) {
    struct Case {
        TextureWrapMode wrapMode;
        bool mips;
        GLint filter;
    };
    for (const auto& [wrapMode, mips, filter] :
         std::initializer_list<Case>{{TextureWrapMode::Clamp, false, GL_LINEAR},
                                     {TextureWrapMode::ClampNearest, false, GL_NEAREST},
                                     {TextureWrapMode::Repeat, true, GL_LINEAR_MIPMAP_LINEAR}}) {
        // Room for both levels: 2 x 2 x 4 = 16 bytes, then 1 x 1 x 4 = 4 at offset 16. The cases
        // without mips leave the last 4 unused.
        const auto texture = MakeTexture(2, 2, TextureFormat::RGBA8888, Bytes(20));
        texture->SetWrapMode(wrapMode);
        if (mips) {
            texture->Levels.Reference().push_back({1, 1, 16, 4});
        }
        texture->CreateGLTexture();

        GLint chosen = 0;
        glBindTexture(GL_TEXTURE_2D, texture->GetGLTexture());
        glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, &chosen);
        EXPECT_EQ(chosen, filter);
    }
}

TEST_F(TexturesGL2, keepTheirPixelsAfterTheUploadOnlyWhenLoaded) {
    const auto made = Solid(kRed);
    // Saved before the first draw, since that draw takes the pixels from made.
    const auto loaded = SavedAndLoaded(*made);
    Shown(*made);
    Shown(*loaded);
    EXPECT_TRUE(made->Pixels.Value().IsEmpty());

    // With the GL texture gone, the next draw has to upload again, which works because loaded
    // still has its pixels.
    loaded->ReleaseTexture();
    EXPECT_EQ(loaded->GetAllocatedSize(), 0u);
    EXPECT_THAT(Shown(*loaded), ElementsAre(kRed));
}

TEST_F(TexturesGL2, showPixelsFromAnotherThreadInEveryFollowingFrame) {
    // Runs both orders: the draw may come before the queued work or after it, and neither may
    // bring back red or the blue that is 3 pixels wide.
    for (const bool dispatcherRunsFirst : {false, true}) {
        SCOPED_TRACE(dispatcherRunsFirst);
        const auto texture = Solid(kRed);
        Shown(*texture);

        // Joined at once, so both calls are over, in this order, before the render thread goes on.
        std::jthread([&] {
            Paint(*texture, kBlue, 3);
            Paint(*texture, kGreen, 2);
        }).join();
        EXPECT_EQ(texture->GetDimensions(), (SizeI{2, 1}));
        if (dispatcherRunsFirst) {
            engine.RunRenderQueue();
        }
        for (int frame = 0; frame < 3; ++frame) {
            EXPECT_THAT(Shown(*texture), ElementsAre(kGreen, kGreen));
            engine.RunRenderQueue();
        }
    }
}

TEST_F(TexturesGL2, doNotLetAnOlderReplaceOvertakeANewerOne) {
    const auto texture = Solid(kRed);
    std::jthread([&] { Paint(*texture, kBlue); }).join();
    Paint(*texture, kGreen);
    // If blue's upload is still queued from the other thread, it runs after green was set here and
    // must not win.
    engine.RunRenderQueue();
    EXPECT_THAT(Shown(*texture), ElementsAre(kGreen));
}

TEST_F(TexturesGL2, neverShowBlackWhileAnotherThreadKeepsReplacing) {
    const auto texture = Solid(kRed);
    // Declared after the texture, so its destructor, which asks for a stop and joins, runs while
    // the texture still exists, even when an assertion ends the test early.
    const std::jthread producer([&](const std::stop_token& stop) {
        for (int frame = 0; !stop.stop_requested(); ++frame) {
            Paint(*texture, frame % 2 ? kRed : kGreen);
            std::this_thread::yield();
        }
    });
    for (int frame = 0; frame < 100; ++frame) {
        ASSERT_THAT(Shown(*texture).front(), testing::AnyOf(kRed, kGreen));
        engine.RunRenderQueue();
    }
}

TEST_F(TexturesGL2, releasedElsewhereAreDeletedOnTheRenderThread) {
    auto texture = Solid(kRed);
    texture->CreateGLTexture();
    const GLuint name = texture->GetGLTexture();

    std::jthread([&] { texture.reset(); }).join();
    // The last reference is gone, but the name survives until the render thread runs its queue,
    // where GL calls are allowed.
    EXPECT_TRUE(glIsTexture(name));
    engine.RunRenderQueue();
    EXPECT_FALSE(glIsTexture(name));
}

TEST_F(TexturesGL2, outliveTheirDeviceWithoutTouchingTheNextOnesObjects) {
    auto stale = Solid(kBlue);
    const auto loaded = SavedAndLoaded(*Solid(kRed));
    stale->CreateGLTexture();
    loaded->CreateGLTexture();
    const GLuint staleName = stale->GetGLTexture();

    engine.RestartDevice();
    const auto fresh = Solid(kGreen);
    fresh->CreateGLTexture();
    ASSERT_EQ(fresh->GetGLTexture(), staleName) << "the test needs a context that uses names again";
    // The name that stale was given now belongs to fresh; deleting it here would take away fresh's
    // picture.
    stale.reset();

    EXPECT_THAT(Shown(*loaded), ElementsAre(kRed));
    EXPECT_THAT(Shown(*fresh), ElementsAre(kGreen));
}

// ---- From Java

class JavaTexturesGL2 : public TexturesGL2 {
protected:
    JavaTexturesGL2() { jni::VM::Set(test::StartJvm()); }
};

TEST_F(JavaTexturesGL2, showBitmapsOfOddWidthUnsheared) {
    struct Case {
        TextureFormat format;
        Bytes pixel;
        uint32_t shown;
        uint32_t ground;
    };
    for (const auto& [format, pixel, shown, ground] :
         std::initializer_list<Case>{{TextureFormat::RGBA8888, {1, 2, 3, 4}, 0x01020304, 0},
                                     {TextureFormat::RGB565, {0x00, 0xf8}, kRed, 0x000000ff},
                                     {TextureFormat::RGBA4444, {0x34, 0x12}, 0x11223344, 0},
                                     {TextureFormat::Alpha8, {0x40}, 0x00000040, 0}}) {
        SCOPED_TRACE(static_cast<int>(format));
        Bytes rows(3 * 2 * pixel.size());
        // The marked pixel opens the second row, at index 3. A reader that got the row length
        // wrong, say 8 bytes for the 6 of three RGB565 pixels, would miss it there.
        std::ranges::copy(pixel, rows.begin() + 3 * pixel.size());
        const JavaBitmap bitmap = test::MakeBitmap(3, 2, format, rows);
        const auto secondRowBeginsWithIt = ElementsAre(ground, ground, ground, shown, ground, ground);

        EXPECT_THAT(Shown(*Texture::CreateTextureFromJavaBitmap(bitmap)), secondRowBeginsWithIt);
        const auto uncopied = MakeRef<Image>(bitmap)->GetTexture();
        if (format == TextureFormat::Alpha8) {
            Shown(*uncopied);
            EXPECT_TRUE(traces.Contains(TraceLevel::Error, "unexpected byte alignment"));
        } else {
            EXPECT_THAT(Shown(*uncopied), secondRowBeginsWithIt);
        }
    }
}

TEST_F(JavaTexturesGL2, blendATranslucentImageAsTheyDoItsBitmap) {
    const JavaBitmap halfWhite = test::MakeBitmap(1, 1, TextureFormat::RGBA8888, Row(0x80808080));
    MaterialProperty material;
    material.SetMaterial(materials::kMip);
    for (const auto& texture :
         {Texture::CreateTextureFromJavaBitmap(halfWhite), MakeRef<Image>(halfWhite)->GetTexture()}) {
        material.SetTexture(blocks::kDiffuseMap, texture);
        // The bitmap's colour is already multiplied by its alpha: 0x80 over black stays 0x80,
        // while multiplying once more would leave about 0x40.
        EXPECT_TRUE(engine.Draw([&] { DrawFullscreenQuad(engine.Device(), material); }).Shows(0, 0, 0x808080ff));
    }
}

TEST_F(JavaTexturesGL2, showAPanoramaThatIsWiderThanGLTakes) {
    const int width = gl::GetInteger(GL_MAX_TEXTURE_SIZE) + 2;
    const JavaBitmap panorama = test::MakeBitmap(width, 1, TextureFormat::RGBA8888, Row(kGreen, width));
    MaterialProperty material;
    material.SetMaterial(materials::kMip);
    for (const auto& texture :
         {Texture::CreateTextureFromJavaBitmap(panorama), MakeRef<Image>(panorama)->GetTexture()}) {
        material.SetTexture(blocks::kDiffuseMap, texture);
        EXPECT_TRUE(engine.Draw([&] { DrawFullscreenQuad(engine.Device(), material); }).Shows(0, 0, kGreen));
        EXPECT_EQ(texture->GetDimensions(), (SizeI{width, 1}));
    }
}

TEST_F(JavaTexturesGL2, comeBackFromTheRenderTargetAsTheSameBitmap) {
    // The bytes run from 1 to 60 without a repeat, so a swapped row, pixel or channel cannot go
    // unnoticed.
    Bytes rows(3 * 5 * 4);
    std::iota(rows.begin(), rows.end(), 1);
    MaterialProperty copy;
    copy.SetMaterial(materials::kMip);
    copy.SetTexture(blocks::kDiffuseMap,
                    Texture::CreateTextureFromJavaBitmap(test::MakeBitmap(3, 5, TextureFormat::RGBA8888, rows)));

    constexpr RectangleI area{0, 0, 3, 5};
    GraphicsDeviceGL2& device = engine.Device();
    device.ApplyViewport(area);
    DrawFullscreenQuad(device, copy);
    Texture* capture = nullptr;
    ASSERT_TRUE(device.ReadPixels(area, &capture, ReadPixelsMode::BottomUp));
    EXPECT_EQ(test::BytesOf(CreatePlatformImage(capture)), rows);
}

TEST_F(JavaTexturesGL2, showPhotosUpright) {
    struct Case {
        int orientation;
        SizeI size;
        std::array<uint32_t, 4> corners;  // in reading order
    };
    const test::TemporaryFolder folder;
    const std::string path = folder / "photo.jpg";
    // The photo is stored as 64 x 32 with red and green above blue and white. Orientation 6 asks
    // for a quarter turn clockwise: the stored bottom left, blue, becomes the top left, and the
    // sides swap to 32 x 64. Orientation 8 turns the other way, and 3 by half a turn.
    for (const auto& [orientation, size, corners] :
         std::initializer_list<Case>{{1, {64, 32}, {kRed, kGreen, kBlue, kWhite}},
                                     {3, {64, 32}, {kWhite, kBlue, kGreen, kRed}},
                                     {6, {32, 64}, {kBlue, kRed, kWhite, kGreen}},
                                     {8, {32, 64}, {kGreen, kWhite, kRed, kBlue}}}) {
        SCOPED_TRACE(orientation);
        test::WritePhoto(path, 64, 32, orientation);
        const test::Picture picture =
            engine.DrawTexture(*IImage::Open(String(StringUTF8(path.c_str())))->Get()->GetTexture());

        ASSERT_EQ((SizeI{picture.Width(), picture.Height()}), size);
        const int right = size.width - 1;
        const int bottom = size.height - 1;
        EXPECT_EQ((std::array{Pure(picture.At(0, 0)), Pure(picture.At(right, 0)), Pure(picture.At(0, bottom)),
                              Pure(picture.At(right, bottom))}),
                  corners);
    }
}

// ---- Promotion

// A graphic buffer of one pixel, which copies where a real one would share.
class CopyingSurface : public TilanoGLImageHelper {
public:
    bool CreateSurface(int, int, TextureFormat) override { return true; }
    SurfaceInfo GetInfo() const override { return {1, 1, 4, TextureFormat::RGBA8888}; }
    void* Lock() override { return m_pixel; }
    void Unlock() override {}
    JavaBitmap CreateJavaBitmap() override { return {}; }
    // Copies the pixel as it is now, so a later write through Lock shows only after the next bind.
    void BindToTexture(GLenum target, GLuint texture) override {
        glBindTexture(target, texture);
        glTexImage2D(target, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, m_pixel);
    }

private:
    uint8_t m_pixel[4]{};
};

// Every call makes a surface of its own, so a texture that asks twice gets two separate pixels,
// one to show and one to write.
class PromotableTexture : public TextureGL2 {
    Ref<TilanoGLImageHelper> CreateImageHelper() const override { return MakeRef<CopyingSurface>(); }
};

TEST_F(TexturesGL2, stayAsTheyAreWhereThePlatformHasNoGraphicBuffers) {
    const auto texture = Solid(kRed);
    EXPECT_FALSE(texture->Promote(true));
    EXPECT_FALSE(texture->Lock());
    EXPECT_EQ(texture->Count(), 0);
    EXPECT_THAT(Shown(*texture), ElementsAre(kRed));
}

TEST_F(TexturesGL2, showTheSurfaceSwappedLastAndKeepItWhenDemoted) {
    const auto texture = MakeRef<PromotableTexture>();
    Paint(*texture, kRed);
    ASSERT_TRUE(texture->Promote(true));

    uint32_t previous = kRed;
    for (const uint32_t color : {kGreen, kBlue, kWhite}) {
        engine.Device().Finish();
        ASSERT_TRUE(texture->Lockable());
        std::memcpy(texture->Lock(), Row(color).data(), 4);
        texture->Unlock();
        // A write stays hidden until Swap: after green is written the draw still shows red, then
        // exchange makes green the colour expected while blue is written.
        EXPECT_THAT(Shown(*texture), ElementsAre(std::exchange(previous, color)));
        texture->Swap();
    }
    EXPECT_TRUE(texture->Demote());
    EXPECT_FALSE(texture->IsPromoted());
    EXPECT_THAT(Shown(*texture), ElementsAre(kWhite));
}

}
}
