#include "bitmap/Scaling.h"

#include "bitmap/PixelAccess.h"

#include <libyuv.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <deque>
#include <vector>

namespace morvik::platform {
namespace {

// Scales a picture's height. libyuv's own scaler is of no use here: for four channels it looks at two rows only,
// whatever the factor, and fine stripes turn into broad ones. So its blend of two rows is applied to all the rows
// below a tent, which reaches from the middle of one neighbouring new row to the middle of the other.
class RowMixer {
public:
    RowMixer(const Pixels& source, int newHeight)
        : m_source(source), m_step(static_cast<double>(source.Height()) / newHeight), m_reach(std::max(m_step, 1.0)) {}

    void MakeRow(int y, uint8_t* row) {
        m_centre = (y + 0.5) * m_step - 0.5;
        const int first = std::max(static_cast<int>(std::floor(m_centre - m_reach)) + 1, 0);
        const int end = std::min(static_cast<int>(std::ceil(m_centre + m_reach)), m_source.Height());
        const Mean mean = Mix(first, end, row, 0);
        if (mean.row != row) {
            std::memcpy(row, mean.row, m_source.Stride());
        }
    }

private:
    struct Mean {
        const uint8_t* row;
        double weight;
    };

    // By halves, because a running mean of eight bits would stop moving after a few rows.
    // The result lies in `room`, or in the source.
    Mean Mix(int first, int end, uint8_t* room, size_t depth) {
        if (end - first == 1) {
            constexpr double leastWeight = 1e-9;
            return {m_source.At(0, first), std::max(m_reach - std::abs(first - m_centre), leastWeight)};
        }
        const int middle = first + (end - first) / 2;
        const Mean upper = Mix(first, middle, Scratch(depth), depth + 1);
        const Mean lower = Mix(middle, end, Scratch(depth + 1), depth + 2);
        const double weight = upper.weight + lower.weight;
        const int lowerShare = std::min(static_cast<int>(std::lround(256 * lower.weight / weight)), 255);
        libyuv::InterpolatePlane(upper.row, 0, lower.row, 0, room, 0, m_source.Stride(), 1, lowerShare);
        return {room, weight};
    }

    uint8_t* Scratch(size_t index) {
        while (m_scratchRows.size() <= index) {
            m_scratchRows.emplace_back(m_source.Stride());
        }
        return m_scratchRows[index].data();
    }

    const Pixels& m_source;
    const double m_step;   // source rows for each new row
    const double m_reach;  // of the tent to either side, in source rows
    double m_centre = 0;   // of the row being made, in source rows
    std::deque<std::vector<uint8_t>> m_scratchRows;
};

// Scales the height and turns the picture by a quarter, so that the next call scales what was the width.
// It goes band by band: turning reads down columns, which is only fast while they are in the cache.
std::unique_ptr<Pixels> ScaleHeightAndTurn(const Pixels& source, int height, libyuv::RotationMode turn) {
    constexpr int bandHeight = 32;
    auto turned = Pixels::Create(height, source.Width());
    const auto band = Pixels::Create(source.Width(), bandHeight);
    if (!turned || !band) {
        return nullptr;
    }
    RowMixer mixer(source, height);
    for (int top = 0; top < height; top += bandHeight) {
        const int rows = std::min(bandHeight, height - top);
        for (int y = 0; y < rows; ++y) {
            mixer.MakeRow(top + y, band->At(0, y));
        }
        const int left = turn == libyuv::kRotate90 ? height - top - rows : top;
        libyuv::ARGBRotate(band->Data(), band->Stride(), turned->At(left, 0), turned->Stride(), band->Width(), rows,
                           turn);
    }
    return turned;
}

std::unique_ptr<Pixels> ScaleByArea(const Pixels& source, int width, int height) {
    const auto onItsSide = ScaleHeightAndTurn(source, height, libyuv::kRotate90);
    return onItsSide ? ScaleHeightAndTurn(*onItsSide, width, libyuv::kRotate270) : nullptr;
}

std::unique_ptr<Pixels> ScaleByNearest(const Pixels& source, int width, int height) {
    auto scaled = Pixels::Create(width, height);
    const bool done =
        scaled && libyuv::ARGBScale(source.Data(), source.Stride(), source.Width(), source.Height(), scaled->Data(),
                                    scaled->Stride(), width, height, libyuv::kFilterNone) == 0;
    return done ? std::move(scaled) : nullptr;
}

}

std::unique_ptr<Pixels> Scale(const Pixels& source, int width, int height, ScaleFilter filter) {
    if (source.Format() == ANDROID_BITMAP_FORMAT_RGBA_8888) {
        return filter == ScaleFilter::Area ? ScaleByArea(source, width, height) : ScaleByNearest(source, width, height);
    }
    const auto widened = Convert(source, ANDROID_BITMAP_FORMAT_RGBA_8888);
    const auto scaled = widened ? Scale(*widened, width, height, filter) : nullptr;
    return scaled ? Convert(*scaled, source.Format()) : nullptr;
}

}
