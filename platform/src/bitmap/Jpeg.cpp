#include "bitmap/Jpeg.h"

#include <csetjmp>
#include <cstdint>
#include <cstdio>

#include <jerror.h>
#include <jpeglib.h>

#include <algorithm>

namespace morvik::platform {
namespace {

struct Decoding {
    jpeg_decompress_struct jpeg{};
    jpeg_error_mgr errors{};
    std::jmp_buf givesUp{};

    bool isDamaged = false;
    bool ranOutOfData = false;  // in the middle of a scan, and not for damage before that
    bool hasEndMarker = true;
    bool hasStrayData = false;  // that belongs to no pixel
    bool hasAllScans = false;
};

Decoding& DecodingOf(j_common_ptr jpeg) {
    return *static_cast<Decoding*>(jpeg->client_data);
}

void OnError(j_common_ptr jpeg) {
    std::longjmp(DecodingOf(jpeg).givesUp, 1);
}

void OnMessage(j_common_ptr jpeg, int level) {
    Decoding& decoding = DecodingOf(jpeg);
    switch (jpeg->err->msg_code) {
        case JWRN_HIT_MARKER:
            decoding.ranOutOfData |= !decoding.isDamaged || !decoding.hasEndMarker;
            break;
        case JWRN_JPEG_EOF:
            decoding.hasEndMarker = false;
            break;
        case JWRN_EXTRANEOUS_DATA:
            decoding.hasStrayData = true;
            break;
        default:
            break;
    }
    decoding.isDamaged |= level < 0;
}

bool HasAllScans(const jpeg_decompress_struct& jpeg) {
    if (jpeg.arith_code) {
        return false;  // this decoder does not tell when it runs out of data
    }
    const std::span components(jpeg.comp_info, jpeg.num_components);
    if (!jpeg.progressive_mode) {
        return std::ranges::all_of(components, [](const auto& component) { return component.quant_table != nullptr; });
    }
    const std::span missingBits(&jpeg.coef_bits[0][0], components.size() * DCTSIZE2);
    return std::ranges::all_of(missingBits, [](int bits) { return bits == 0; });
}

// At an eighth of the size, which takes the least time and memory. False when libjpeg gives up.
bool Decode(Decoding& decoding, std::span<const std::byte> file) {
    if (setjmp(decoding.givesUp) != 0) {
        return false;
    }
    jpeg_decompress_struct& jpeg = decoding.jpeg;
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const uint8_t*>(file.data()), file.size());
    jpeg_read_header(&jpeg, TRUE);
    jpeg.scale_denom = DCTSIZE;
    jpeg.out_color_space = jpeg.jpeg_color_space;
    jpeg_start_decompress(&jpeg);
    const JSAMPARRAY row = jpeg.mem->alloc_sarray(reinterpret_cast<j_common_ptr>(&jpeg), JPOOL_IMAGE,
                                                  jpeg.output_width * jpeg.output_components, 1);
    while (jpeg.output_scanline < jpeg.output_height) {
        jpeg_read_scanlines(&jpeg, row, 1);
    }
    decoding.hasAllScans = HasAllScans(jpeg);
    jpeg_finish_decompress(&jpeg);
    return true;
}

}

bool LacksPixels(std::span<const std::byte> file) {
    Decoding decoding;
    decoding.jpeg.err = jpeg_std_error(&decoding.errors);
    decoding.jpeg.client_data = &decoding;
    decoding.errors.error_exit = OnError;
    decoding.errors.emit_message = OnMessage;
    const bool isDecoded = Decode(decoding, file);
    jpeg_destroy_decompress(&decoding.jpeg);

    const bool endsWithLastPixel = decoding.hasEndMarker || (decoding.hasAllScans && !decoding.hasStrayData);
    return isDecoded && (decoding.ranOutOfData || !endsWithLastPixel);
}

}
