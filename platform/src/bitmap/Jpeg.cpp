/*
 * Decodes a JPEG with libjpeg only to learn whether its data reaches all pixels; the picture
 * itself is dropped. The library reports through callbacks, which find the Decoding by
 * client_data: warnings set flags in it, while fatal errors and too many scans jump back into
 * Decode. LacksPixels sets this up, runs Decode and then judges the flags.
 */
#include "bitmap/Jpeg.h"

#include "assets/RegularFile.h"

#include <csetjmp>
#include <cstdint>
#include <cstdio>

#include <jerror.h>
#include <jpeglib.h>

#include <unistd.h>

#include <algorithm>
#include <memory>
#include <span>

namespace morvik::platform {
namespace {

// Belongs to the caller of Decode, because a longjmp would leave Decode's own changed locals
// undefined, and the decoder has to be destroyed after a jump too.
struct Decoding {
    jpeg_decompress_struct jpeg{};
    jpeg_error_mgr errors{};
    jpeg_progress_mgr progress{};
    std::jmp_buf givesUp{};
    int maxPasses = 0;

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
    // libjpeg does not expect error_exit to return. The jump runs no destructors, so Decode must
    // hold no objects that need one.
    std::longjmp(DecodingOf(jpeg).givesUp, 1);
}

void OnMessage(j_common_ptr jpeg, int level) {
    Decoding& decoding = DecodingOf(jpeg);
    switch (jpeg->err->msg_code) {
        case JWRN_HIT_MARKER:
            // A scan that ends early counts unless there was damage before. When the file is cut
            // off, JWRN_JPEG_EOF comes first and sets isDamaged itself, so a missing end marker
            // makes it count all the same.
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
    // Warnings have a negative level, mere traces do not. This comes after the switch, so that a
    // message does not count as damage before itself.
    decoding.isDamaged |= level < 0;
}

void OnProgress(j_common_ptr jpeg) {
    // A small progressive file can hold very many scans, each of which goes over the whole
    // picture, so this bounds the time.
    if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > DecodingOf(jpeg).maxPasses) {
        OnError(jpeg);
    }
}

bool HasAllScans(const jpeg_decompress_struct& jpeg) {
    if (jpeg.arith_code) {
        return false;  // this decoder does not tell when it runs out of data
    }
    const std::span components(jpeg.comp_info, jpeg.num_components);
    if (!jpeg.progressive_mode) {
        // libjpeg saves a component's quantization table when its first scan starts, so null means
        // that no scan of it came.
        return std::ranges::all_of(components, [](const auto& component) { return component.quant_table != nullptr; });
    }
    // For each coefficient this holds -1 before its first scan and then the number of low bits
    // still to come, so 0 means complete. With three components, 3 * 64 values are checked.
    const std::span missingBits(&jpeg.coef_bits[0][0], components.size() * DCTSIZE2);
    return std::ranges::all_of(missingBits, [](int bits) { return bits == 0; });
}

// At an eighth of the size, which takes the least time and memory. False when libjpeg gives up.
bool Decode(Decoding& decoding, std::FILE* file) {
    if (setjmp(decoding.givesUp) != 0) {
        return false;
    }
    jpeg_decompress_struct& jpeg = decoding.jpeg;
    jpeg_create_decompress(&jpeg);
    jpeg.progress = &decoding.progress;
    jpeg_stdio_src(&jpeg, file);
    jpeg_read_header(&jpeg, TRUE);
    // Set after the header is read, since that resets the decoding parameters to their defaults.
    jpeg.scale_denom = DCTSIZE;
    jpeg.out_color_space = jpeg.jpeg_color_space;
    jpeg_start_decompress(&jpeg);
    const JSAMPARRAY row = jpeg.mem->alloc_sarray(reinterpret_cast<j_common_ptr>(&jpeg), JPOOL_IMAGE,
                                                  jpeg.output_width * jpeg.output_components, 1);
    while (jpeg.output_scanline < jpeg.output_height) {
        jpeg_read_scanlines(&jpeg, row, 1);
    }
    // Has to come before jpeg_finish_decompress, which frees the tables that are looked at here.
    decoding.hasAllScans = HasAllScans(jpeg);
    jpeg_finish_decompress(&jpeg);
    return true;
}

}

bool LacksPixels(const RegularFile& file, int maxPasses) {
    // fclose closes the descriptor it was given, so it gets a duplicate and `file` keeps its own.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> stream(fdopen(dup(file.Descriptor()), "rb"), std::fclose);
    if (!stream) {
        return false;
    }
    Decoding decoding;
    decoding.maxPasses = maxPasses;
    decoding.progress.progress_monitor = OnProgress;
    // Fills in all the standard handlers, so our own must be set after it.
    decoding.jpeg.err = jpeg_std_error(&decoding.errors);
    decoding.jpeg.client_data = &decoding;
    decoding.errors.error_exit = OnError;
    decoding.errors.emit_message = OnMessage;
    const bool isDecoded = Decode(decoding, stream.get());
    jpeg_destroy_decompress(&decoding.jpeg);

    // A missing end marker alone does no harm if all scans came and no stray data hints at
    // something lost.
    const bool endsWithLastPixel = decoding.hasEndMarker || (decoding.hasAllScans && !decoding.hasStrayData);
    return isDecoded && (decoding.ranOutOfData || !endsWithLastPixel);
}

}
