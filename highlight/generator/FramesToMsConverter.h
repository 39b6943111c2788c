#pragma once

#include "core/math/SaturatingCast.h"

#include <cmath>
#include <cstdint>

namespace morvik::zarvo {

// Between the frames of a theme's timelines and a script's milliseconds.
class FramesToMsConverter {
public:
    constexpr explicit FramesToMsConverter(float framesPerSecond) : m_framesPerSecond(framesPerSecond) {}

    // To the nearest millisecond.
    constexpr uint32_t convertFrameToMs(float frame) const {
        return SaturatingCast<uint32_t>(frame * 1000.0f / m_framesPerSecond + 0.5f);
    }

    constexpr float convertMsToFrame(uint32_t ms) const { return static_cast<float>(ms) * m_framesPerSecond / 1000.0f; }

    // The same, but the millisecond that stands for a whole frame gives exactly that frame.
    float snapMsToFrame(uint32_t ms) const {
        const float frame = convertMsToFrame(ms);
        return convertFrameToMs(std::round(frame)) == ms ? std::round(frame) : frame;
    }

private:
    float m_framesPerSecond;
};

}
