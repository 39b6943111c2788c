#pragma once

#include "codecs/Libav.h"
#include "codecs/reading/Geometry.h"
#include "platform/PixelPool.h"

struct SwsContext;

namespace morvik::platform {

// Turns decoded pictures into RGBA, by the colour matrix and range that they name, and with all of their geometry but
// the rotation, which is free where they are drawn. One thread at a time.
class RgbaConverter {
public:
    explicit RgbaConverter(const Geometry& geometry) : m_geometry(geometry) {}
    RgbaConverter(const RgbaConverter&) = delete;
    RgbaConverter& operator=(const RgbaConverter&) = delete;
    ~RgbaConverter();

    // Null on failure.
    std::shared_ptr<Pixels> Convert(const AVFrame& frame);

private:
    bool Fill(const AVFrame& frame, Pixels& pixels);

    const Geometry m_geometry;
    PixelPool m_pool;
    SwsContext* m_scaler = nullptr;
};

}
