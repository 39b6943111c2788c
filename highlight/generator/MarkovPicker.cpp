/*
 * Makes weighted draws from two pools, segments and transitions, each of which remembers its own
 * last pick. A caller's requirements become a test that sets the weight of unfit candidates to
 * zero, and one shared `draw` does the rest. Results depend on the order of the candidates and of
 * the calls, since each successful pick advances the shared random generator and changes the next
 * weights.
 */
#include "highlight/generator/MarkovPicker.h"

#include "core/diagnostics/Trace.h"
#include "highlight/generator/BrevanRules.h"

#include <numeric>

namespace morvik::zarvo {

namespace {

// Against one usual candidate, a repeated segment has 5 chances in 15 and a repeated transition 1
// in 11.
constexpr uint32_t kUsualWeight = 10;
constexpr uint32_t kRepeatedSegmentWeight = 5;
constexpr uint32_t kRepeatedTransitionWeight = 1;

uint32_t FramesToMs(int frames, const FramesToMsConverter& converter) {
    // A negative frame number wraps to a huge one, and so becomes a time too long to fit.
    return converter.convertFrameToMs(static_cast<float>(static_cast<uint32_t>(frames)));
}

}

uint32_t GetTransitionDurationMs(ITransition& transition, const FramesToMsConverter& converter) {
    return FramesToMs(transition.GetDurationInFrames(), converter);
}

uint32_t GetTransitionOutTimeMs(ITransition& transition, const FramesToMsConverter& converter) {
    return FramesToMs(transition.GetSwitchFrameNumber(), converter);
}

uint32_t GetTransitionInTimeMs(ITransition& transition, const FramesToMsConverter& converter) {
    // Taken as the difference, so that both parts add up to the rounded duration. An out time of
    // 700 in a duration of 500 wraps to 4294967096.
    return GetTransitionDurationMs(transition, converter) - GetTransitionOutTimeMs(transition, converter);
}

MarkovPicker::MarkovPicker(RandomGenerator& random, std::vector<ISegment*> segments,
                           const std::vector<ITransition*>& transitions, const FramesToMsConverter& converter)
    : m_random(random),
      m_segments{kRepeatedSegmentWeight, std::move(segments)},
      m_transitions{kRepeatedTransitionWeight, {}} {
    for (ITransition* transition : transitions) {
        m_transitions.candidates.push_back({transition->GetScriptName(), GetTransitionOutTimeMs(*transition, converter),
                                            GetTransitionInTimeMs(*transition, converter)});
    }
}

template <class Candidate, class Fits>
const Candidate* MarkovPicker::draw(Pool<Candidate>& pool, Fits fits) {
    std::vector<uint32_t> weights;
    for (const Candidate& candidate : pool.candidates) {
        // The number of weights so far is the index of this candidate. Unfit ones keep their place
        // with weight 0, so indices match the pool.
        const uint32_t weight = weights.size() == pool.last ? pool.repeatWeight : kUsualWeight;
        weights.push_back(fits(candidate) ? weight : 0);
    }
    const uint32_t sum = std::reduce(weights.begin(), weights.end());
    // Returns before the draw, so a failed pick uses no random word and leaves `last` as it was.
    if (sum == 0) {
        return nullptr;
    }

    size_t index = 0;
    // With weights 10, 0 and 5, a lot of 12 becomes 2 after the first, passes the second and stops
    // at the third. The lot is below the sum, so the index stays in range.
    for (uint32_t lot = m_random.next(sum); lot >= weights[index]; ++index) {
        lot -= weights[index];
    }
    pool.last = index;
    return &pool.candidates[index];
}

ISegment* MarkovPicker::pick(const SegmentRequirements& requirements) {
    const auto& [format, minDurationMs, mode] = requirements;
    Debug::Trace(TraceLevel::Debug, "SegmentRequirements: mediaFormat=%i, minDurationMs=%u, playbackMode=%u\n", format,
                 minDurationMs, mode);
    ISegment* const* picked = draw(m_segments, [&](const ISegment* segment) {
        return BrevanRules::CompatiblePlaybackMode(mode, segment->GetSupportedMediaType()) &&
               BrevanRules::CompatibleFormats(format, segment->GetSupportedMediaFormat());
    });
    return picked ? *picked : nullptr;
}

std::optional<TimedTransition> MarkovPicker::pick(const TransitionRequirements& requirements) {
    Debug::Trace(TraceLevel::Debug, "TransitionRequirements: maxTransitionOutTimeMs=%u, maxTransitionInTimeMs=%u\n",
                 requirements.maxOutTimeMs, requirements.maxInTimeMs);
    const TimedTransition* picked = draw(m_transitions, [&](const TimedTransition& transition) {
        return transition.outTimeMs < requirements.maxOutTimeMs && transition.inTimeMs < requirements.maxInTimeMs;
    });
    return picked ? std::optional(*picked) : std::nullopt;
}

}
