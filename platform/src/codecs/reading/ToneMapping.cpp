#include "codecs/reading/ToneMapping.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <functional>
#include <future>
#include <vector>

// Every pixel of an HDR clip passes here, so all powers and logarithms are looked up.
namespace morvik::platform {
namespace {

// Red, green and blue, and a lane that is left over.
template <class T>
using Color [[gnu::vector_size(4 * sizeof(T))]] = T;

// What each of BT.2020's gives in BT.709, as linear light. The last lane takes the luminance.
constexpr int kLuminance = 3;
constexpr Color<float> kRed{1.66049f, -0.12455f, -0.01815f, 0.2627f};
constexpr Color<float> kGreen{-0.58764f, 1.1329f, -0.10058f, 0.678f};
constexpr Color<float> kBlue{-0.07285f, -0.00835f, 1.11873f, 0.0593f};

constexpr double kPageWhite = 203;  // cd/m²

// The light of each code. Codes are twice as fine as samples of 10 bits, and chroma may lead them far beyond black and
// white.
constexpr int kCodes = 8192;
constexpr int kBlackCode = 3072;
constexpr int kStepsToWhite = 2 * 1023;
using LightTable = std::array<float, kCodes>;

template <class Function>
LightTable TabulateLight(Function lightOf) {
    LightTable table;
    for (int code = 0; code < kCodes; ++code) {
        const double signal = std::clamp(1.0 * (code - kBlackCode) / kStepsToWhite, 0.0, 1.0);
        table[code] = static_cast<float>(lightOf(signal));
    }
    return table;
}

// Before the camera, where 1 is the brightest that a signal can tell.
double SceneLightOfHlg(double signal) {
    return signal <= 0.5 ? signal * signal / 3 : (std::exp((signal - 0.55991073) / 0.17883277) + 0.28466892) / 12;
}

// By which a screen of 1000 cd/m² multiplies the light of a scene; it shows a page's white at 75 %. Its gamma follows
// the luminance, since one for each colour by itself would make all of them more vivid.
float HlgScreenGain(double luminance) {
    return static_cast<float>(1000 * std::pow(luminance, 0.2) / kPageWhite);
}

// On the screen, where 1 is a page's white.
double LightOfPq(double signal) {
    const double root = std::pow(signal, 32 / 2523.0);
    return 10'000 * std::pow(std::max(root - 0.8359375, 0.0) / (18.8515625 - 18.6875 * root), 8192 / 1305.0) /
           kPageWhite;
}

// What samples of 10 bits add to the codes of red, green and blue.
struct SampleWeights {
    SampleWeights(float black, float white, float chromaRange)
        : ofY(kStepsToWhite / (white - black)),
          ofU(Color<float>{0, -0.16455f, 1.8814f} * (kStepsToWhite / chromaRange)),
          ofV(Color<float>{1.4746f, -0.57135f, 0} * (kStepsToWhite / chromaRange)),
          offset(kBlackCode + 0.5f - black * ofY - 512 * (ofU + ofV)) {}

    Color<int> CodesOf(float y, float u, float v) const {
        const auto codes = __builtin_convertvector(y * ofY + u * ofU + v * ofV + offset, Color<int>);
        return codes & (kCodes - 1);  // a raw clip may hold samples that are too large
    }

    float ofY;
    Color<float> ofU, ofV, offset;
};

// A function of light from 0 to 1. The first bits of a float tell that to a 256th, however dark.
template <class Result>
class TableByLight {
public:
    explicit TableByLight(Result (*function)(double light)) {
        for (uint32_t i = 0; i < m_results.size(); ++i) {
            m_results[i] = function(std::bit_cast<float>(i << kUnusedBits | 1 << (kUnusedBits - 1)));
        }
    }
    Result operator[](float light) const { return m_results[std::bit_cast<uint32_t>(light) >> kUnusedBits]; }

private:
    static constexpr int kUnusedBits = 15;

    std::array<Result, (std::bit_cast<uint32_t>(1.0f) >> kUnusedBits) + 1> m_results;
};

// What an ordinary screen is given for linear light.
uint8_t ByteOf(double light) {
    return static_cast<uint8_t>(std::lround(255 * std::pow(light, 1 / 2.4)));
}

// Makes room for what is brighter than a page, without an end. Its brightest colour decides, so that it keeps its hue.
Color<float> RollOff(Color<float> light) {
    constexpr float room = 0.38f;  // of the light that the screen gives
    const float brightest = std::max({light[0], light[1], light[2]});
    const float excess = brightest - (1 - room);
    return excess > 0 ? light * ((1 - room + room * excess / (room + excess)) / brightest) : light;
}

void ToneMapLines(int first, int end, const AVFrame& frame, uint8_t* rgba, int stride) {
    static const LightTable hlg = TabulateLight(SceneLightOfHlg);
    static const TableByLight hlgScreenGain(HlgScreenGain);
    static const LightTable pq = TabulateLight(LightOfPq);
    static const TableByLight bytes(ByteOf);
    const bool isHlg = frame.color_trc == AVCOL_TRC_ARIB_STD_B67;
    const LightTable& lightOf = isHlg ? hlg : pq;
    const SampleWeights weights =
        frame.color_range == AVCOL_RANGE_JPEG ? SampleWeights(0, 1023, 1023) : SampleWeights(64, 940, 896);

    for (int line = first; line < end; ++line) {
        const auto row = [&](int plane, int index) {
            return reinterpret_cast<const uint16_t*>(frame.data[plane] + ptrdiff_t{index} * frame.linesize[plane]);
        };
        const uint16_t* y = row(0, line);
        const uint16_t* u = row(1, line / 2);
        const uint16_t* v = row(2, line / 2);
        uint8_t* pixel = rgba + ptrdiff_t{line} * stride;
        for (int x = 0; x < frame.width; ++x, pixel += 4) {
            const Color<int> codes = weights.CodesOf(y[x], u[x / 2], v[x / 2]);
            Color<float> light = kRed * lightOf[codes[0]] + kGreen * lightOf[codes[1]] + kBlue * lightOf[codes[2]];
            if (isHlg) {
                light *= hlgScreenGain[light[kLuminance]];
            }
            light = RollOff(light > 0 ? light : Color<float>{});  // BT.709 has fewer colours
            pixel[0] = bytes[light[0]];
            pixel[1] = bytes[light[1]];
            pixel[2] = bytes[light[2]];
            pixel[3] = UINT8_MAX;
        }
    }
}

}

bool IsHdr(const AVFrame& frame) {
    return frame.color_trc == AVCOL_TRC_ARIB_STD_B67 || frame.color_trc == AVCOL_TRC_SMPTE2084;
}

// On one thread, a preview would not keep pace with a clip of 60 pictures a second.
void ToneMap(const AVFrame& frame, uint8_t* rgba, int stride) {
    constexpr int bandCount = 4;
    const int lines = frame.height / bandCount + 1;
    std::vector<std::future<void>> bands;
    for (int first = lines; first < frame.height; first += lines) {
        const int end = std::min(first + lines, frame.height);
        bands.push_back(std::async(ToneMapLines, first, end, std::cref(frame), rgba, stride));
    }
    ToneMapLines(0, std::min(lines, frame.height), frame, rgba, stride);
    for (const std::future<void>& band : bands) {
        band.wait();
    }
}

}
