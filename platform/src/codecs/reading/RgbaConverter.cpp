#include "codecs/reading/RgbaConverter.h"

#include <libyuv/convert_argb.h>
extern "C" {
#include <libswscale/swscale.h>
}

namespace morvik::platform {
namespace {

// A colour matrix, as either library knows it. libyuv's "ARGB" has blue first; with U and V changing places, and the
// constants for that, it has red first.
struct ColorMatrix {
    int scalerSpace;
    const libyuv::YuvConstants* limitedRange;
    const libyuv::YuvConstants* fullRange;
};

constexpr ColorMatrix kBt601{SWS_CS_ITU601, &libyuv::kYvuI601Constants, &libyuv::kYvuJPEGConstants};
constexpr ColorMatrix kBt709{SWS_CS_ITU709, &libyuv::kYvuH709Constants, &libyuv::kYvuF709Constants};
constexpr ColorMatrix kBt2020{SWS_CS_BT2020, &libyuv::kYvu2020Constants, &libyuv::kYvuV2020Constants};

const ColorMatrix& MatrixOf(const AVFrame& frame) {
    constexpr int shortestHdSide = 720;
    switch (frame.colorspace) {
        case AVCOL_SPC_BT470BG:
        case AVCOL_SPC_SMPTE170M:
            return kBt601;
        case AVCOL_SPC_BT709:
            return kBt709;
        case AVCOL_SPC_BT2020_NCL:
        case AVCOL_SPC_BT2020_CL:
            return kBt2020;
        default:  // what players assume
            return std::min(frame.width, frame.height) >= shortestHdSide ? kBt709 : kBt601;
    }
}

bool IsFullRange(const AVFrame& frame) {
    return frame.color_range == AVCOL_RANGE_JPEG || frame.format == AV_PIX_FMT_YUVJ420P;
}

template <class Sample, class Function>
bool ConvertPlanes(Function convert, const AVFrame& frame, Pixels& pixels) {
    enum Plane { Y, U, V };
    const auto plane = [&](Plane index) { return reinterpret_cast<const Sample*>(frame.data[index]); };
    const auto stride = [&](Plane index) { return frame.linesize[index] / static_cast<int>(sizeof(Sample)); };
    const ColorMatrix& matrix = MatrixOf(frame);
    return convert(plane(Y), stride(Y), plane(V), stride(V), plane(U), stride(U), pixels.Data(), pixels.Stride(),
                   IsFullRange(frame) ? matrix.fullRange : matrix.limitedRange, frame.width, frame.height) == 0;
}

}

RgbaConverter::~RgbaConverter() {
    sws_freeContext(m_scaler);
}

std::shared_ptr<Pixels> RgbaConverter::Convert(const AVFrame& frame) {
    auto pixels = m_pool.Acquire(frame.width, frame.height);
    if (!pixels) {
        return nullptr;
    }
    switch (frame.format) {
        case AV_PIX_FMT_YUV420P:
        case AV_PIX_FMT_YUVJ420P:
            return ConvertPlanes<uint8_t>(libyuv::I420ToARGBMatrix, frame, *pixels) ? pixels : nullptr;
        case AV_PIX_FMT_YUV420P10:
            return ConvertPlanes<uint16_t>(libyuv::I010ToARGBMatrix, frame, *pixels) ? pixels : nullptr;
        default:
            return ConvertRareFormat(frame, *pixels) ? pixels : nullptr;
    }
}

bool RgbaConverter::ConvertRareFormat(const AVFrame& frame, Pixels& pixels) {
    // Full chroma and accurate rounding also keep the scaler from its quickest ways, which write past a row's end.
    constexpr int flags = SWS_BILINEAR | SWS_ACCURATE_RND | SWS_FULL_CHR_H_INT;
    constexpr int unchanged = 1 << 16;  // contrast and saturation, in fixed point
    m_scaler = sws_getCachedContext(m_scaler, frame.width, frame.height, static_cast<AVPixelFormat>(frame.format),
                                    frame.width, frame.height, AV_PIX_FMT_RGB0, flags, nullptr, nullptr, nullptr);
    if (!m_scaler) {
        return false;
    }
    const int* coefficients = sws_getCoefficients(MatrixOf(frame).scalerSpace);
    sws_setColorspaceDetails(m_scaler, coefficients, IsFullRange(frame), coefficients, true, 0, unchanged, unchanged);
    uint8_t* const planes[AV_NUM_DATA_POINTERS] = {pixels.Data()};
    const int strides[AV_NUM_DATA_POINTERS] = {pixels.Stride()};
    return sws_scale(m_scaler, frame.data, frame.linesize, 0, frame.height, planes, strides) == frame.height;
}

}
