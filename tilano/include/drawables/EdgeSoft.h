#pragma once

#include "core/memory/Binary.h"
#include "graphics/TextureFormat.h"

#include <cstddef>

namespace morvik::tilano {

// Makes a copy of a picture that fades out over its outermost rows and columns, so that it needs no anti-aliasing.
// One object serves one picture, on one thread.
class EdgeSoft {
public:
    // Bits that name the edges as they lie in memory. On a sprite the first rows are the top.
    enum Edges : uint32_t { FirstColumns = 1, LastColumns = 2, LastRows = 4, FirstRows = 8, AllEdges = 15 };

    static constexpr int kMostLines = 3;

    // Whether Apply takes that format: RGB565, RGBA4444 or RGBA8888.
    static bool CheckFormat(TextureFormat format);

    // Softens `depth` lines at each of the `edges`. `pixels` are `height` rows that lie `pitch` bytes apart.
    bool Apply(int depth, uint32_t edges, const void* pixels, TextureFormat format, int width, int height,
               int bytesPerPixel, int pitch, bool premultiplied);
    // The same for a picture of one alpha byte a pixel that is opaque but for those edges. Its rows are not padded.
    bool CreateAlphaMask(int depth, uint32_t edges, int width, int height);

    // The result. RGB565 has become RGBA8888 without padding; the other formats keep their layout.
    const Binary& GetSoftBuffer() const { return m_softBuffer; }
    TextureFormat GetFormat() const { return m_format; }
    bool HasAlphaChannel() const;

private:
    // The walk over one edge. Steps are in bytes.
    struct Offset {
        ptrdiff_t start;  // of the first pixel of the outermost line
        ptrdiff_t lineStep;
        ptrdiff_t pixelStep;
        int lineCount;
        int pixelCount;
    };

    bool TransparentToTransparent(const uint8_t* pixels);
    bool OpaqueToTransparent(const uint8_t* pixels);
    bool Soften();
    Offset GetOffset(Edges edge) const;
    void SoftenLine(const Offset& offset);
    void SoftenPixel(uint8_t* pixel, int line) const;

    int m_depth = 0;
    TextureFormat m_format = TextureFormat::NotSet;
    int m_width = 0;
    int m_height = 0;
    ptrdiff_t m_bytesPerPixel = 0;
    ptrdiff_t m_pitch = 0;
    uint32_t m_edges = 0;
    bool m_premultiplied = false;
    Binary m_softBuffer;
};

}
