#pragma once

#include "highlight/generator/FramesToMsConverter.h"
#include "highlight/generator/RandomGenerator.h"
#include "highlight/script/ScriptEvents.h"
#include "highlight/theme/ISegment.h"
#include "highlight/theme/ITransition.h"

#include <optional>

namespace morvik::zarvo {

// The out time is the part of a transition before its switch frame, the in time the part after it. A switch frame
// outside the transition gives a time that fits nowhere.
uint32_t GetTransitionDurationMs(ITransition& transition, const FramesToMsConverter& converter);
uint32_t GetTransitionOutTimeMs(ITransition& transition, const FramesToMsConverter& converter);
uint32_t GetTransitionInTimeMs(ITransition& transition, const FramesToMsConverter& converter);

struct TimedTransition {
    std::string name;
    uint32_t outTimeMs = 0;
    uint32_t inTimeMs = 0;
};

struct SegmentRequirements {
    zarvoapi::MediaItemFormat::Enum mediaFormat;
    uint32_t minDurationMs;  // only traced: every segment outlasts every item
    VideoPlaybackMode::Enum playbackMode;
};

// A transition's times must be below these.
struct TransitionRequirements {
    uint32_t maxOutTimeMs;
    uint32_t maxInTimeMs;
};

// Draws segments and transitions among those that fit, the one drawn last being less likely than the others.
// A pick is one draw; when nothing fits there is none.
class MarkovPicker {
public:
    // The random generator and the segments must outlive it.
    MarkovPicker(RandomGenerator& random, std::vector<ISegment*> segments, const std::vector<ITransition*>& transitions,
                 const FramesToMsConverter& converter);

    // Null when none fits.
    ISegment* pick(const SegmentRequirements& requirements);
    std::optional<TimedTransition> pick(const TransitionRequirements& requirements);

private:
    template <class Candidate>
    struct Pool {
        uint32_t repeatWeight;
        std::vector<Candidate> candidates;
        size_t last = 0;  // so the first of the list starts out as less likely
    };

    template <class Candidate, class Fits>
    const Candidate* draw(Pool<Candidate>& pool, Fits fits);

    RandomGenerator& m_random;
    Pool<ISegment*> m_segments;
    Pool<TimedTransition> m_transitions;
};

}
