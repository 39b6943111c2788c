#include "bitmap/Webp.h"

#include <webp/decode.h>
#include <webp/demux.h>

#include <algorithm>
#include <cmath>

namespace morvik::platform {
namespace {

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
    config.output.u.RGBA = {pixels->Data(), pixels->Stride(), pixels->ByteCount()};
    const bool isDecoded = WebPDecode(frame.fragment.bytes, frame.fragment.size, &config) == VP8_STATUS_OK;
    return isDecoded ? std::move(pixels) : nullptr;
}

}

DecodedWebp DecodeWebp(std::span<const std::byte> file, int maxPixels) {
    const WebPData data{reinterpret_cast<const uint8_t*>(file.data()), file.size()};
    const std::unique_ptr<WebPDemuxer, decltype(&WebPDemuxDelete)> demuxer(WebPDemux(&data), WebPDemuxDelete);
    WebPIterator frame;
    if (!demuxer || !WebPDemuxGetFrame(demuxer.get(), 1, &frame)) {
        return {};
    }
    DecodedWebp decoded{DecodeFrame(frame, maxPixels), frame.has_alpha != 0};
    WebPDemuxReleaseIterator(&frame);
    return decoded;
}

}
