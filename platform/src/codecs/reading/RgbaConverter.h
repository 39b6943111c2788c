#pragma once

#include "codecs/Libav.h"
#include "codecs/reading/Geometry.h"
#include "platform/PixelPool.h"

#include <limits>

struct SwsContext;

namespace morvik::platform {

// Turns decoded pictures into RGBA, by the colour matrix and range that they name, and with all of their geometry but
// the rotation, which is free where they are drawn. Their size is changed first, while they take the fewest bytes.
// One thread at a time.
class RgbaConverter {
public:
    explicit RgbaConverter(const Geometry& geometry) : m_geometry(geometry) {}
    RgbaConverter(const RgbaConverter&) = delete;
    RgbaConverter& operator=(const RgbaConverter&) = delete;
    ~RgbaConverter();

    // Each side of later pictures is at most this long.
    void ShrinkTo(int width, int height);

    // Null on failure.
    std::shared_ptr<Pixels> Convert(const AVFrame& frame);

private:
    bool Fill(const AVFrame& frame, Pixels& pixels);
    const AVFrame* Resize(const AVFrame& frame, int width, int height);

    const Geometry m_geometry;
    int m_mostWidth = std::numeric_limits<int>::max();
    int m_mostHeight = std::numeric_limits<int>::max();
    PixelPool m_pool;
    SwsContext* m_scaler = nullptr;
    FramePtr m_resized;
};

}
