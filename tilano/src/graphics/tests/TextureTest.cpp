/*
 * Checks a texture's own storage: copying rows in and out, scanning for transparency, texture
 * coordinates, saving and loading, and sharing between clones. Pixels, Levels and the size fields
 * describe the same data, and several tests change one of them on purpose to see how the others
 * are checked against it. Source rows may be packed, while stored rows are padded to four bytes,
 * so sizes and strides differ between the two sides.
 */
#include "graphics/Texture.h"

#include "core/registry/ClassFactory.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Content.h"
#include "testing/java/Bitmaps.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using test::Bytes;

// Copies everything that is stored, including the padding at the end of rows.
Bytes PixelsOf(const Texture& texture) {
    return {texture.Pixels.Value().begin(), texture.Pixels.Value().end()};
}

// One row of white RGBA pixels with these alphas.
Bytes RowWithAlphas(const Bytes& alphas) {
    Bytes row;
    for (const uint8_t alpha : alphas) {
        row.insert(row.end(), {255, 255, 255, alpha});
    }
    return row;
}

TEST(Texture, padsRowsToFourBytesWithoutReadingPastTheSource) {
    const Bytes source = {1, 2, 3, 4, 5, 6};
    Texture texture;
    ASSERT_TRUE(texture.Initialize(3, 2, TextureFormat::Alpha8, source.data(), 3));

    // Each 3-byte row gains one zero. The source has no byte after its 6, so the last row must be
    // copied as 3 bytes and not as a full stride of 4.
    EXPECT_EQ(PixelsOf(texture), (Bytes{1, 2, 3, 0, 4, 5, 6, 0}));
    EXPECT_EQ(texture.GetStride(), 4);
    // The one level is 3 x 2, starts at offset 0 and takes 2 * 4 = 8 bytes.
    EXPECT_EQ(texture.Levels.Value(), (List<MipLevel>{{3, 2, 0, 8}}));
}

TEST(Texture, keepsOnlySizeAndFormatWhenThereAreNoRowsToCopy) {
    const Bytes source(64);
    struct Case {
        const char* what;
        int width;
        TextureFormat format;
        const void* pixels;
        bool succeeds;
    };
    // The last row would be 2^30 * 4 = 2^32 bytes, which wraps to 0 in 32 bits; it has to be
    // refused before the 64-byte source is read.
    for (const auto& [what, width, format, pixels, succeeds] : std::initializer_list<Case>{
             {"no pixels", 4, TextureFormat::RGBA8888, nullptr, true},
             {"compressed", 4, TextureFormat::ETC1, source.data(), false},
             {"unknown format", 4, TextureFormat{32}, source.data(), false},
             {"a row of more than 2 GB", 1 << 30, TextureFormat::RGBA8888, source.data(), false}}) {
        SCOPED_TRACE(what);
        Texture texture;
        // Filled first, so that the empty Pixels and Levels below show that old data is dropped
        // even on failure.
        texture.Initialize(1, 1, TextureFormat::Alpha8, source.data(), 1);

        EXPECT_EQ(texture.Initialize(width, 4, format, pixels, 16), succeeds);
        EXPECT_EQ(texture.GetDimensions(), (SizeI{width, 4}));
        EXPECT_EQ(texture.GetTextureFormat(), format);
        EXPECT_TRUE(texture.Pixels.Value().IsEmpty());
        EXPECT_TRUE(texture.Levels.Value().empty());
    }
}

TEST(Texture, isTransparentByItsNewestPixels) {
    struct Case {
        const char* what;
        TextureFormat format;
        Bytes alphas;
        bool transparent;
    };
    // One texture serves all cases, so an answer remembered from the previous pixels would fail
    // the next one.
    Texture texture;
    // A single alpha of 254 is enough to make a scanned format transparent. RGBA4444 is not
    // scanned and answers by its format, while RGBX8888 has no alpha to look at.
    for (const auto& [what, format, alphas, transparent] :
         std::initializer_list<Case>{{"all opaque", TextureFormat::RGBA8888, {255, 255}, false},
                                     {"translucent after opaque", TextureFormat::RGBA8888, {255, 254}, true},
                                     {"opaque BGRA", TextureFormat::BGRA8888, {255, 255}, false},
                                     {"a format that is not scanned", TextureFormat::RGBA4444, {255, 255}, true},
                                     {"a fourth byte that is no alpha", TextureFormat::RGBX8888, {0, 0}, false}}) {
        SCOPED_TRACE(what);
        texture.Replace(2, 1, format, RowWithAlphas(alphas).data(), 8);
        EXPECT_EQ(texture.IsTransparent(), transparent);
    }
}

TEST(Texture, scansOnlyTheAreaAskedForAndOnlyBytesThatItHas) {
    Texture texture;
    texture.Initialize(3, 1, TextureFormat::RGBA8888, RowWithAlphas({255, 255, 0}).data(), 12);
    // Right and bottom are exclusive, so this covers the two opaque pixels and the next line only
    // the clear third one. The last rectangle is cut down to the picture.
    EXPECT_FALSE(texture.IsTransparent(RectangleI{0, 0, 2, 1}));
    EXPECT_TRUE(texture.IsTransparent(RectangleI{2, 0, 3, 1}));
    EXPECT_FALSE(texture.IsTransparent(RectangleI{-5, -5, 2, 1000}));

    // The level now starts far beyond the 12 bytes stored. Nothing can be scanned, so the format
    // decides, and the two opaque pixels count as transparent.
    texture.Levels.Reference()[0].offset = 0xfffffff0;  // as a damaged file may claim
    EXPECT_TRUE(texture.IsTransparent(RectangleI{0, 0, 2, 1}));
}

TEST(Texture, samplesOnlyThePictureWithinLargerStoredData) {
    Texture texture;
    EXPECT_EQ(texture.GetUVCoordinates(), (RectangleF{0, 0, 1, 1}));

    texture.SetPixels(512, 512, TextureFormat::ETC1, {});
    texture.SourceWidth = 400;
    texture.SourceHeight = 300;
    // The picture fills 400 / 512 = 0.78125 of the width and 300 / 512 = 0.5859375 of the height.
    // Flipping exchanges top and bottom within that part, not within the whole 512.
    EXPECT_EQ(texture.GetUVCoordinates(), (RectangleF{0, 0, 0.78125f, 0.5859375f}));
    texture.SetFlipped(true);
    EXPECT_EQ(texture.GetUVCoordinates(), (RectangleF{0, 0.5859375f, 0.78125f, 0}));
}

TEST(Texture, copiesRowsOutOrLeavesTheDestinationAlone) {
    test::CapturedTraces traces;
    Texture texture;
    // Filled with nines, so that any write by a failing copy would show.
    Bytes out(4, 9);
    EXPECT_FALSE(texture.CopyOutBuffer(out.data(), 2, false));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "source or target is NULL"));

    texture.Initialize(2, 2, TextureFormat::Alpha8, Bytes{1, 2, 3, 4}.data(), 2);
    // Three rows no longer agree with the stored two, so the copy must be refused.
    texture.Height = 3;
    EXPECT_FALSE(texture.CopyOutBuffer(out.data(), 2, false));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "do not match"));
    EXPECT_EQ(out, Bytes(4, 9));

    texture.Height = 2;
    // The last argument writes the bottom row first. The target stride is 2, so the padding of the
    // stored rows is left out.
    EXPECT_TRUE(texture.CopyOutBuffer(out.data(), 2, true));
    EXPECT_EQ(out, (Bytes{3, 4, 1, 2}));
}

TEST(Texture, comesBackFromAFileAsItWasSaved) {
    Texture saved;
    saved.Initialize(1, 1, TextureFormat::RGBA8888, Bytes{1, 2, 3, 4}.data(), 4);
    saved.ID = 77;
    saved.Premultiply = true;
    // A second level makes sure that the whole list is saved, not just the first entry.
    saved.Levels.Reference().push_back({1, 1, 0, 4});

    const auto in = test::MakeContent([&](Serializer& out) { EXPECT_TRUE(saved.Save(out)); });
    const auto element = in->Enter("Type");
    Texture loaded;
    ASSERT_TRUE(loaded.Load(*in));

    EXPECT_EQ(loaded.GetID(), 77u);
    EXPECT_EQ(loaded.GetTextureFormat(), TextureFormat::RGBA8888);
    EXPECT_EQ(PixelsOf(loaded), (Bytes{1, 2, 3, 4}));
    EXPECT_EQ(loaded.Levels.Value(), saved.Levels.Value());
    EXPECT_TRUE(loaded.Premultiply.Value());
    EXPECT_TRUE(loaded.IsFileMapped());
    // Starts at 1, so the expected 0 can only come from the file.
    uint32_t decompressedSize = 1;
    EXPECT_TRUE(in->Read("DataDecompressedSize", decompressedSize));
    EXPECT_EQ(decompressedSize, 0u);
}

TEST(Texture, cloneSharesThePixelsUntilOneOfThemIsReplaced) {
    ClassFactory::Instance().AddType<Texture>(u"Texture");
    const auto original = Texture::CreateTexture(4, 1, TextureFormat::Alpha8, Bytes{1, 2, 3, 4}.data(), 4);
    const auto clone = original->Clone();
    EXPECT_EQ(clone->Pixels.Value().Pointer(), original->Pixels.Value().Pointer());

    // Replace must give the original new storage; writing into the shared pixels would change the
    // clone as well.
    original->Replace(4, 1, TextureFormat::Alpha8, Bytes{5, 6, 7, 8}.data(), 4);
    EXPECT_EQ(PixelsOf(*clone), (Bytes{1, 2, 3, 4}));
}

}
}
