#include "codecs/reading/RgbaConverter.h"

#include "codecs/reading/ToneMapping.h"

#include <libyuv/convert_argb.h>
#include <libyuv/row.h>
extern "C" {
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <cmath>

namespace morvik::platform {
namespace {

// A colour matrix, as either library knows it. libyuv's "ARGB" has blue first; with U and V changing places, and the
// constants for that, it has red first.
struct ColorMatrix {
    AVColorSpace space;  // the scaler numbers them alike
    const libyuv::YuvConstants* limitedRange;
    const libyuv::YuvConstants* fullRange;
};

constexpr size_t kConstantsAlignment = 32;

// libyuv's own constants have the weight of U in blue end at 2, though its arithmetic has room for more.
template <class Constants>
Constants WithBlueWeight(Constants constants, double weight) {
    if constexpr (requires { constants.kUVToR; }) {  // not on ARM
        for (size_t u = 1; u < std::size(constants.kUVToR); u += 2) {
            constants.kUVToR[u] = static_cast<uint8_t>(std::lround(64 * weight));
        }
    }
    return constants;
}

const ColorMatrix& Bt601() {
    static constexpr ColorMatrix matrix{AVCOL_SPC_BT470BG, &libyuv::kYvuI601Constants, &libyuv::kYvuJPEGConstants};
    return matrix;
}

const ColorMatrix& Bt709() {
    alignas(kConstantsAlignment) static const auto limitedRange = WithBlueWeight(libyuv::kYvuH709Constants, 2.1124);
    static constexpr ColorMatrix matrix{AVCOL_SPC_BT709, &limitedRange, &libyuv::kYvuF709Constants};
    return matrix;
}

const ColorMatrix& Bt2020() {
    alignas(kConstantsAlignment) static const auto limitedRange = WithBlueWeight(libyuv::kYvu2020Constants, 2.1418);
    static constexpr ColorMatrix matrix{AVCOL_SPC_BT2020_NCL, &limitedRange, &libyuv::kYvuV2020Constants};
    return matrix;
}

const ColorMatrix& MatrixOf(const AVFrame& frame) {
    constexpr int shortestHdSide = 720;
    if (IsHdr(frame)) {
        return Bt2020();
    }
    switch (frame.colorspace) {
        case AVCOL_SPC_BT470BG:
        case AVCOL_SPC_SMPTE170M:
            return Bt601();
        case AVCOL_SPC_BT709:
            return Bt709();
        case AVCOL_SPC_BT2020_NCL:
        case AVCOL_SPC_BT2020_CL:
            return Bt2020();
        default:  // what players assume
            return std::min(frame.width, frame.height) >= shortestHdSide ? Bt709() : Bt601();
    }
}

bool IsFullRange(const AVFrame& frame) {
    return frame.color_range == AVCOL_RANGE_JPEG || frame.format == AV_PIX_FMT_YUVJ420P;
}

const libyuv::YuvConstants& ConstantsOf(const AVFrame& frame) {
    const ColorMatrix& matrix = MatrixOf(frame);
    return IsFullRange(frame) ? *matrix.fullRange : *matrix.limitedRange;
}

// Without the range, which some formats name too.
AVPixelFormat PlainFormatOf(const AVFrame& frame) {
    switch (frame.format) {
        case AV_PIX_FMT_YUVJ420P:
            return AV_PIX_FMT_YUV420P;
        case AV_PIX_FMT_YUVJ422P:
            return AV_PIX_FMT_YUV422P;
        case AV_PIX_FMT_YUVJ444P:
            return AV_PIX_FMT_YUV444P;
        default:
            return static_cast<AVPixelFormat>(frame.format);
    }
}

// Without a buffer.
FramePtr NewTarget(AVPixelFormat format, int width, int height) {
    FramePtr frame = NewFrame();
    frame->format = format;
    frame->width = width;
    frame->height = height;
    return frame;
}

// Where a picture goes. With a negative stride it goes there from the bottom up.
struct Rows {
    uint8_t* first;
    int stride;
};

Rows RowsOf(Pixels& pixels, bool isFlipped) {
    if (isFlipped) {
        return {pixels.At(0, pixels.Height() - 1), -pixels.Stride()};
    }
    return {pixels.Data(), pixels.Stride()};
}

template <class Sample, class Function>
bool ConvertPlanes(Function convert, const AVFrame& frame, const libyuv::YuvConstants& constants, const Rows& rows) {
    enum Plane { Y, U, V };
    const auto plane = [&](Plane index) { return reinterpret_cast<const Sample*>(frame.data[index]); };
    const auto stride = [&](Plane index) { return frame.linesize[index] / static_cast<int>(sizeof(Sample)); };
    return convert(plane(Y), stride(Y), plane(V), stride(V), plane(U), stride(U), rows.first, rows.stride, &constants,
                   frame.width, frame.height) == 0;
}

// The slow way, for any format and size; the target names its own. The scaler is replaced when it does not suit.
bool Scale(SwsContext*& scaler, const AVFrame& frame, AVFrame& target) {
    // Full chroma and accurate rounding also keep the scaler from its quickest ways, which write past a row's end.
    constexpr int flags = SWS_BICUBIC | SWS_ACCURATE_RND | SWS_FULL_CHR_H_INT;
    constexpr int unchanged = 1 << 16;  // contrast and saturation, in fixed point
    scaler = sws_getCachedContext(scaler, frame.width, frame.height, PlainFormatOf(frame), target.width, target.height,
                                  static_cast<AVPixelFormat>(target.format), flags, nullptr, nullptr, nullptr);
    if (!scaler) {
        return false;
    }
    const int* coefficients = sws_getCoefficients(MatrixOf(frame).space);
    sws_setColorspaceDetails(scaler, coefficients, IsFullRange(frame), coefficients, IsFullRange(target), 0, unchanged,
                             unchanged);
    return sws_scale(scaler, frame.data, frame.linesize, 0, frame.height, target.data, target.linesize) ==
           target.height;
}

}

RgbaConverter::~RgbaConverter() {
    sws_freeContext(m_scaler);
}

void RgbaConverter::ShrinkTo(int width, int height) {
    m_mostWidth = std::max(width, 1);
    m_mostHeight = std::max(height, 1);
}

FramePtr RgbaConverter::Resize(FramePtr frame) {
    const int width = std::min(m_geometry.StretchedWidth(frame->width), m_mostWidth);
    const int height = std::min(frame->height, m_mostHeight);
    const bool isHdr = IsHdr(*frame);
    const AVPixelFormat format = isHdr ? AV_PIX_FMT_YUV420P10 : AV_PIX_FMT_YUV420P;
    if (width == frame->width && height == frame->height && (!isHdr || frame->format == format)) {
        return frame;
    }
    FramePtr resized = NewTarget(format, width, height);
    resized->color_trc = frame->color_trc;
    resized->colorspace = MatrixOf(*frame).space;  // which would be guessed from the new size
    resized->color_range = IsFullRange(*frame) ? AVCOL_RANGE_JPEG : AVCOL_RANGE_MPEG;
    const bool isDone = av_frame_get_buffer(resized.get(), 0) >= 0 && Scale(m_scaler, *frame, *resized);
    return isDone ? std::move(resized) : std::move(frame);
}

std::shared_ptr<Pixels> RgbaConverter::Convert(const AVFrame& frame) {
    auto pixels = m_pool.Acquire(frame.width, frame.height);
    return pixels && Fill(frame, *pixels) ? pixels : nullptr;
}

bool RgbaConverter::Fill(const AVFrame& frame, Pixels& pixels) {
    const Rows rows = RowsOf(pixels, m_geometry.flipsRows);
    const libyuv::YuvConstants& constants = ConstantsOf(frame);
    switch (frame.format) {
        case AV_PIX_FMT_YUV420P:
        case AV_PIX_FMT_YUVJ420P:
            return ConvertPlanes<uint8_t>(libyuv::I420ToARGBMatrix, frame, constants, rows);
        case AV_PIX_FMT_YUV420P10:
            if (IsHdr(frame)) {
                ToneMap(frame, rows.first, rows.stride);
                return true;
            }
            return ConvertPlanes<uint16_t>(libyuv::I010ToARGBMatrix, frame, constants, rows);
        default: {
            const FramePtr target = NewTarget(AV_PIX_FMT_RGB0, frame.width, frame.height);
            target->color_range = AVCOL_RANGE_JPEG;
            target->data[0] = rows.first;
            target->linesize[0] = rows.stride;
            return Scale(m_scaler, frame, *target);
        }
    }
}

}
