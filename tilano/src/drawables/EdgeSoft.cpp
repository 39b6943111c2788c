/*
 * Fades the borders of a picture by capping the alpha of its outermost lines, working on a private
 * copy in m_softBuffer. Apply takes existing pixels, which are either copied as they are or
 * widened from RGB565 to gain an alpha channel; CreateAlphaMask starts from an opaque mask
 * instead. Both then run Soften, which walks the chosen edges line by line. The member fields
 * describe the buffer's layout, so they must be right before Soften computes any offset.
 */
#include "drawables/EdgeSoft.h"

#include "graphics/PictureLimit.h"
#include "graphics/Texture.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>
#include <array>

namespace morvik::tilano {

namespace {

constexpr uint8_t kOpaque = 255;
constexpr int kRGBABytes = 4;

// The most alpha that each line keeps, the outermost first.
constexpr std::array<uint8_t, EdgeSoft::kMostLines> kLevels8bit = {50, 100, 200};
// The same steps on a scale of 15 instead of 255: 50 / 17 is about 3, 100 / 17 about 6 and 200 /
// 17 about 12.
constexpr std::array<uint8_t, EdgeSoft::kMostLines> kLevels4bit = {3, 6, 12};

// Every value of a narrow channel as the nearest of eight bits.
template <int bits>
constexpr auto MakeWideningTable() {
    constexpr int most = (1 << bits) - 1;
    std::array<uint8_t, most + 1> table{};
    for (int value = 0; value <= most; ++value) {
        // Adding half the divisor rounds to the nearest: for five bits, 3 becomes (765 + 15) / 31
        // = 25, where plain division would give 24.
        table[value] = static_cast<uint8_t>((value * kOpaque + most / 2) / most);
    }
    return table;
}

constexpr auto RGB565_to_RGBA8888_Lookup_Table_5bit = MakeWideningTable<5>();
constexpr auto RGB565_to_RGBA8888_Lookup_Table_6bit = MakeWideningTable<6>();

}

bool EdgeSoft::CheckFormat(TextureFormat format) {
    return format == TextureFormat::RGB565 || format == TextureFormat::RGBA4444 || format == TextureFormat::RGBA8888;
}

bool EdgeSoft::HasAlphaChannel() const {
    using enum TextureFormat;
    constexpr std::array without = {RGB565,    RGB888,           RGBX8888, ATC_RGB, Depth16,     Depth24Stencil8, ETC1,
                                    Luminance, Depth16NonLinear, Depth24,  Depth32, PVRTC_RGBA2, PVRTC_RGBA4};
    return std::ranges::find(without, m_format) == without.end();
}

bool EdgeSoft::Apply(int depth, uint32_t edges, const void* pixels, TextureFormat format, int width, int height,
                     int bytesPerPixel, int pitch, bool premultiplied) {
    m_depth = depth;
    m_edges = edges;
    m_format = format;
    m_width = width;
    m_height = height;
    m_bytesPerPixel = bytesPerPixel;
    m_pitch = pitch;
    m_premultiplied = premultiplied;
    if (!CheckFormat(format)) {
        Debug::Trace(TraceLevel::Warning, "EdgeSoft::Soften Format(%d) is not supported.\n", format);
        return false;
    }
    // The pitch may exceed the row's own bytes, for padded rows, but must not be less: ten
    // RGBA8888 pixels need at least 40.
    if (width < 0 || height < 0 || bytesPerPixel != Texture::GetBytesPerPixel(format) ||
        m_pitch < width * m_bytesPerPixel) {
        return false;
    }
    const auto* bytes = static_cast<const uint8_t*>(pixels);
    // The conversion comes first because it may change the format and pitch that Soften relies on.
    return (HasAlphaChannel() ? TransparentToTransparent(bytes) : OpaqueToTransparent(bytes)) && Soften();
}

bool EdgeSoft::CreateAlphaMask(int depth, uint32_t edges, int width, int height) {
    m_depth = depth;
    m_edges = edges;
    m_format = TextureFormat::Alpha8;
    m_width = width;
    m_height = height;
    m_bytesPerPixel = 1;
    m_pitch = width;
    // The size is checked before the product is formed, as the conditions are evaluated from left
    // to right.
    if (width <= 0 || height <= 0 || IsAbsurdSize(width, height) || !m_softBuffer.Allocate(m_pitch * height)) {
        return false;
    }
    std::fill_n(m_softBuffer.WritablePointer(), m_softBuffer.Length(), kOpaque);
    return Soften();
}

bool EdgeSoft::TransparentToTransparent(const uint8_t* pixels) {
    return m_softBuffer.Copy(pixels, m_pitch * m_height);
}

bool EdgeSoft::OpaqueToTransparent(const uint8_t* pixels) {
    // Kept before m_pitch is replaced by that of the wider, unpadded target, since the source rows
    // still lie at the old distance.
    const ptrdiff_t sourcePitch = m_pitch;
    m_format = TextureFormat::RGBA8888;
    m_bytesPerPixel = kRGBABytes;
    m_pitch = m_width * m_bytesPerPixel;
    if (!m_softBuffer.Allocate(m_pitch * m_height)) {
        return false;
    }
    Debug::Trace(TraceLevel::Info, "EdgeSoft::OpaqueToTransparent implement RGB565 to RGBA8888\n");

    uint8_t* to = m_softBuffer.WritablePointer();
    for (int row = 0; row < m_height; ++row) {
        const uint8_t* from = pixels + row * sourcePitch;
        for (int column = 0; column < m_width; ++column, from += sizeof(uint16_t)) {
            // The low byte comes first. The bytes 00 F8 make 0xF800, whose top five bits are 31,
            // so red becomes 255 and green and blue 0.
            const unsigned pixel = from[0] | from[1] << 8;
            *to++ = RGB565_to_RGBA8888_Lookup_Table_5bit[pixel >> 11];
            *to++ = RGB565_to_RGBA8888_Lookup_Table_6bit[(pixel >> 5) & 63];
            *to++ = RGB565_to_RGBA8888_Lookup_Table_5bit[pixel & 31];
            *to++ = kOpaque;
        }
    }
    return true;
}

bool EdgeSoft::Soften() {
    if (m_softBuffer.IsEmpty()) {
        Debug::Trace(TraceLevel::Debug, "EdgeSoft::Soften m_converedBuffer: null \n");
        return false;
    }
    // Where two edges meet, a pixel is visited twice and its alpha ends at the lower cap: on the
    // outermost row and the third column it gets 50, not 200, in either order.
    for (const Edges edge : {LastRows, FirstRows, FirstColumns, LastColumns}) {
        if (m_edges & edge) {
            SoftenLine(GetOffset(edge));
        }
    }
    return true;
}

EdgeSoft::Offset EdgeSoft::GetOffset(Edges edge) const {
    // The limits keep the line index within the level tables and the walk within the picture:
    // depth 5 on a picture two rows high gives two rows. A negative depth gives no lines.
    const int rows = std::min({m_depth, kMostLines, m_height});
    const int columns = std::min({m_depth, kMostLines, m_width});
    switch (edge) {
        case LastRows:
            return {(m_height - 1) * m_pitch, -m_pitch, m_bytesPerPixel, rows, m_width};
        case FirstRows:
            return {0, m_pitch, m_bytesPerPixel, rows, m_width};
        case FirstColumns:
            return {0, m_bytesPerPixel, m_pitch, columns, m_height};
        default:
            return {(m_width - 1) * m_bytesPerPixel, -m_bytesPerPixel, m_pitch, columns, m_height};
    }
}

void EdgeSoft::SoftenLine(const Offset& offset) {
    uint8_t* const bytes = m_softBuffer.WritablePointer();
    for (int line = 0; line < offset.lineCount; ++line) {
        for (int pixel = 0; pixel < offset.pixelCount; ++pixel) {
            SoftenPixel(bytes + offset.start + line * offset.lineStep + pixel * offset.pixelStep, line);
        }
    }
}

void EdgeSoft::SoftenPixel(uint8_t* pixel, int line) const {
    if (m_format == TextureFormat::RGBA4444) {  // alpha shares the first byte with blue
        constexpr uint8_t alphaBits = 0x0f;
        *pixel = (*pixel & ~alphaBits) | std::min<uint8_t>(*pixel & alphaBits, kLevels4bit[line]);
        return;
    }
    // Alpha is the last byte of the pixel. In a mask of one byte per pixel it is also the first,
    // so the colour loop below has nothing to visit.
    uint8_t& alpha = pixel[m_bytesPerPixel - 1];
    const uint8_t level = kLevels8bit[line];
    // Softening can only lower alpha. Leaving here also keeps a zero alpha away from the division
    // below.
    if (alpha <= level) {
        return;
    }
    if (m_premultiplied) {
        // Colours shrink in proportion to alpha, which must still hold its old value here: 200 at
        // alpha 255 and level 50 becomes 39.
        std::for_each(pixel, &alpha, [&](uint8_t& color) { color = color * level / alpha; });
    }
    alpha = level;
}

}
