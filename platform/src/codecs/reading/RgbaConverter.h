#pragma once

#include "codecs/Libav.h"
#include "codecs/reading/Geometry.h"
#include "platform/PixelPool.h"

#include <limits>

struct SwsContext;

namespace morvik::platform {

// Turns decoded pictures into RGBA for an ordinary screen, by the colours and the range that they name, and with all of
// their geometry but the rotation, which is free where they are drawn. Their size is changed first, while they take the
// fewest bytes. One thread at a time.
class RgbaConverter {
public:
    explicit RgbaConverter(const Geometry& geometry) : m_geometry(geometry) {}
    RgbaConverter(const RgbaConverter&) = delete;
    RgbaConverter& operator=(const RgbaConverter&) = delete;
    ~RgbaConverter();

    // Each side of later pictures is at most this long.
    void ShrinkTo(int width, int height);

    // The picture in the size that it is to have, and then in 4:2:0 of 8 bits if that is another. HDR is in 4:2:0 of 10
    // bits, whatever its size. The picture comes back as it was if that fails.
    FramePtr Resize(FramePtr frame);

    // Takes a picture that has been through Resize. Null on failure.
    std::shared_ptr<Pixels> Convert(const AVFrame& frame);

private:
    bool Fill(const AVFrame& frame, Pixels& pixels);

    const Geometry m_geometry;
    int m_mostWidth = std::numeric_limits<int>::max();
    int m_mostHeight = std::numeric_limits<int>::max();
    PixelPool m_pool;
    SwsContext* m_scaler = nullptr;
};

}
