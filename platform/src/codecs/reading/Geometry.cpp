#include "codecs/reading/Geometry.h"

extern "C" {
#include <libavutil/display.h>
}

#include <algorithm>
#include <cmath>

namespace morvik::platform {
namespace {

// A point (x, y) is shown at (A x + C y, B x + D y).
enum MatrixEntry { A = 0, B = 1, C = 3, D = 4, EntryCount = 9 };

// Null when the stream has none.
const int32_t* DisplayMatrixOf(const AVStream& stream) {
    size_t size = 0;
    const uint8_t* matrix = av_stream_get_side_data(&stream, AV_PKT_DATA_DISPLAYMATRIX, &size);
    return size >= EntryCount * sizeof(int32_t) ? reinterpret_cast<const int32_t*>(matrix) : nullptr;
}

bool Mirrors(const int32_t* matrix) {
    return int64_t{matrix[A]} * matrix[D] < int64_t{matrix[B]} * matrix[C];
}

// It goes by where the rows point to, which a flip of their order does not change.
int RotationOf(const int32_t* matrix) {
    const double anticlockwise = av_display_rotation_get(matrix);
    const long quarterTurns = std::isfinite(anticlockwise) ? std::lround(-anticlockwise / 90) : 0;
    return static_cast<int>((quarterTurns + 4) % 4) * 90;
}

double PixelAspectOf(const AVStream& stream) {
    constexpr double leastVisible = 1.01;  // less is what rounding a size leaves, and not worth scaling every picture
    constexpr double mostCredible = 4;
    const bool isInContainer = stream.sample_aspect_ratio.num > 0;
    const double aspect = av_q2d(isInContainer ? stream.sample_aspect_ratio : stream.codecpar->sample_aspect_ratio);
    const double distortion = aspect > 0 ? std::max(aspect, 1 / aspect) : 1;
    return distortion >= leastVisible && distortion <= mostCredible ? aspect : 1;
}

}

Geometry Geometry::Of(const AVStream& stream) {
    const int32_t* matrix = DisplayMatrixOf(stream);
    return {.pixelAspect = PixelAspectOf(stream),
            .flipsRows = matrix && Mirrors(matrix),
            .rotation = matrix ? RotationOf(matrix) : 0};
}

int Geometry::StretchedWidth(int storedWidth) const {
    return static_cast<int>(std::lround(storedWidth * pixelAspect));
}

}
