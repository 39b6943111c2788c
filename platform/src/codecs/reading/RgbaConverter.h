#pragma once

#include "codecs/Libav.h"
#include "platform/PixelPool.h"

struct SwsContext;

namespace morvik::platform {

// Turns decoded pictures into RGBA, by the colour matrix and range that they name. One thread at a time.
class RgbaConverter {
public:
    RgbaConverter() = default;
    RgbaConverter(const RgbaConverter&) = delete;
    RgbaConverter& operator=(const RgbaConverter&) = delete;
    ~RgbaConverter();

    // Null on failure.
    std::shared_ptr<Pixels> Convert(const AVFrame& frame);

private:
    bool ConvertRareFormat(const AVFrame& frame, Pixels& pixels);

    PixelPool m_pool;
    SwsContext* m_scaler = nullptr;
};

}
