#include "highlight/generator/TransitionPicking.h"

#include "core/diagnostics/Trace.h"
#include "highlight/generator/BrevanRules.h"

#include <algorithm>

namespace morvik::zarvo {

namespace {

using Item = ScriptTimeline::Item;

bool IsVideoStill(const zarvoapi::IMediaItem& media) {
    return media.getMediaItemType() == korvi::MediaItemType::PHOTO &&
           media.getDurationMs() == BrevanRules::VideoThumbnailSegmentTimeMs;
}

// How far the item may reach into its neighbour. It has two ends, so each gets half of what there is: of the
// neighbour's time, and of the video that its own window leaves unused.
uint32_t ReachMs(const Item& item, const Item& neighbour) {
    uint32_t reachMs = neighbour.durationMs;
    if (item.mode == VideoPlaybackMode::WINDOW && item.isVideo()) {
        reachMs = std::min(reachMs, item.media->getDurationMs() - item.durationMs);
    }
    return reachMs / 2;
}

TransitionRequirements RequirementsBetween(const Item& from, const Item& to) {
    if (IsVideoStill(*from.media)) {  // nothing fits, so that it cuts straight into its video
        Debug::Trace(TraceLevel::Debug, "Found video thumbnail segment, picking short transition.\n");
        return {.maxOutTimeMs = from.durationMs / 2, .maxInTimeMs = 0};
    }
    return {.maxOutTimeMs = ReachMs(to, from), .maxInTimeMs = ReachMs(from, to)};
}

}

PickedTransitions pickTransitions(const ScriptTimeline& timeline, MarkovPicker& picker) {
    PickedTransitions transitions;
    for (size_t cut = 0; cut + 1 < timeline.items.size(); ++cut) {
        transitions.push_back(picker.pick(RequirementsBetween(timeline.items[cut], timeline.items[cut + 1])));
        if (const auto& picked = transitions.back()) {
            Debug::Trace(TraceLevel::Debug, "picked transition %s\n", picked->name);
        } else {
            // A hard cut, as there is beside every short video.
            Debug::Trace(TraceLevel::Warning, "GeneratorCore::pickTransitions(): Failed to pick a transition!\n");
        }
    }
    return transitions;
}

void adjustTimelineForTransitions(const PickedTransitions& transitions, ScriptTimeline& timeline) {
    for (size_t cut = 0; cut < transitions.size(); ++cut) {
        if (const auto& transition = transitions[cut]) {
            timeline.items[cut].durationMs += transition->inTimeMs;
            timeline.items[cut + 1].startMs -= transition->outTimeMs;
            timeline.items[cut + 1].durationMs += transition->outTimeMs;
        }
    }
}

}
