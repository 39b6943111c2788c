/*
 * Decodes the first picture of a WebP file into premultiplied pixels. The whole file is read into
 * memory first, the demuxer then finds the frame inside those bytes, and the decoder writes it
 * into the new pixels, divided by a whole number when it is too large. The demuxer and its frame
 * only point into the bytes, so these have to outlive both. A failure at any stage ends in null
 * pixels.
 */
#include "bitmap/Webp.h"

#include "assets/RegularFile.h"

#include <webp/decode.h>
#include <webp/demux.h>

#include <algorithm>
#include <cmath>
#include <new>
#include <string_view>

namespace morvik::platform {
namespace {

struct Bytes {
    std::unique_ptr<uint8_t[]> first;
    size_t count = 0;
};

// The whole of a WebP file, and nothing of any other. It is a copy: a mapping would end the process when the file
// shrinks or its disk fails.
Bytes ReadWebp(const RegularFile& file) {
    constexpr std::string_view container = "RIFF";
    constexpr std::string_view kind = "WEBP";
    constexpr off_t headerSize = 12;  // the container's size lies between the two
    // 536,870,912 bytes, which bounds the allocation below.
    constexpr off_t largestFile = 1 << 29;

    char header[headerSize];
    const bool fits = file.Size() >= headerSize && file.Size() <= largestFile;  // by now it may be longer or shorter
    if (!fits || file.Read(0, header, headerSize) != headerSize ||
        !std::string_view(header, headerSize).starts_with(container) ||
        !std::string_view(header, headerSize).ends_with(kind)) {
        return {};
    }
    const auto rest = static_cast<size_t>(file.Size() - headerSize);
    Bytes bytes{std::unique_ptr<uint8_t[]>(new (std::nothrow) uint8_t[headerSize + rest]), headerSize + rest};
    // The copy returns the place just after the header, so the rest of the file lands at offset
    // 12. Fewer bytes than expected count as a failure.
    if (!bytes.first ||
        file.Read(headerSize, std::ranges::copy(header, bytes.first.get()).out, rest) != static_cast<ssize_t>(rest)) {
        return {};
    }
    return bytes;
}

// Each side is divided by the same whole step, rounded up so that a side never becomes zero. With
// 4000 by 3000 and a limit of 1,000,000 the excess is 12, its root about 3.46 and the step 4,
// which gives 1000 by 750.
std::unique_ptr<Pixels> DecodeFrame(const WebPIterator& frame, int maxPixels) {
    const double excess = static_cast<double>(frame.width) * frame.height / std::max(maxPixels, 1);
    const int step = std::max(static_cast<int>(std::ceil(std::sqrt(excess))), 1);
    auto pixels = Pixels::Create((frame.width + step - 1) / step, (frame.height + step - 1) / step);
    WebPDecoderConfig config;
    if (!pixels || !WebPInitDecoderConfig(&config)) {
        return nullptr;
    }
    config.options.use_scaling = step > 1;
    config.options.scaled_width = pixels->Width();
    config.options.scaled_height = pixels->Height();
    config.output.colorspace = MODE_rgbA;  // premultiplied
    config.output.is_external_memory = true;
    // The decoder writes straight into memory that the pixels own, so there is no output buffer to
    // free afterwards.
    config.output.u.RGBA = {pixels->Data(), pixels->Stride(), pixels->ByteCount()};
    const bool isDecoded = WebPDecode(frame.fragment.bytes, frame.fragment.size, &config) == VP8_STATUS_OK;
    return isDecoded ? std::move(pixels) : nullptr;
}

}

DecodedWebp DecodeWebp(const RegularFile& file, int maxPixels, int limit) {
    const Bytes bytes = ReadWebp(file);
    const WebPData data{bytes.first.get(), bytes.count};
    // For empty bytes, as after a failed read, this gives null.
    const std::unique_ptr<WebPDemuxer, decltype(&WebPDemuxDelete)> demuxer(WebPDemux(&data), WebPDemuxDelete);
    WebPIterator frame;
    // Frames count from 1; 0 would ask for the last one.
    if (!demuxer || !WebPDemuxGetFrame(demuxer.get(), 1, &frame)) {
        return {};
    }
    // In 64 bits, as the product of two large sides can overflow an int.
    const bool isWithinLimit = int64_t{frame.width} * frame.height <= limit;
    DecodedWebp decoded{isWithinLimit ? DecodeFrame(frame, maxPixels) : nullptr, frame.has_alpha != 0};
    // Only now, since the decoding and the alpha flag above both read the frame.
    WebPDemuxReleaseIterator(&frame);
    return decoded;
}

}
