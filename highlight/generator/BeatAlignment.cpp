/*
 * Spreads a timeline's unused time over its items, shifts the cuts between them onto nearby beats,
 * then stretches the durations to cover the gaps. The passes share the item vector and depend on
 * their order: the first moves only the starts, so the second can read each duration as a minimum,
 * and the last overwrites those durations with the distance to the next start. Beats must be in
 * ascending order, since they are consumed front to back.
 */
#include "highlight/generator/BeatAlignment.h"

#include "core/diagnostics/Trace.h"
#include "highlight/generator/BrevanRules.h"

#include <algorithm>
#include <limits>

namespace morvik::zarvo {

namespace {

using Item = ScriptTimeline::Item;

// How much longer than that the item could be shown.
uint32_t ReserveMs(const Item& item, uint32_t shownMs) {
    // Only a window is bound by its video's length here; the maximum leaves the decision to the
    // other limits in the callers' std::min.
    if (item.mode != VideoPlaybackMode::WINDOW) {
        return std::numeric_limits<uint32_t>::max();
    }
    return item.media->getDurationMs() - shownMs;
}

// Moves the starts apart, and leaves the durations as the least that each item must keep.
void DistributeSpareTime(ScriptTimeline& timeline) {
    std::vector<Item>& items = timeline.items;
    std::vector<uint32_t> extraMs(items.size());
    // Unsigned, so the items' total must not exceed the timeline's length.
    uint32_t spareMs = timeline.lengthMs - timeline.calculateTotalDuration();

    // Windows that are full refuse their share, so rounds repeat until one places nothing.
    for (uint32_t beforeMs = 0; spareMs != beforeMs;) {
        beforeMs = spareMs;
        // Below 1 ms per item the quotient would be 0 and end the loop early, so the first item
        // with room takes the rest: 10 ms over three stills gives 3 each, then 1 more to the
        // first.
        const uint32_t shareMs = spareMs < items.size() ? spareMs : spareMs / items.size();
        for (size_t index = 0; index < items.size(); ++index) {
            const uint32_t reserveMs = ReserveMs(items[index], items[index].durationMs + extraMs[index]);
            const uint32_t addedMs = std::min({shareMs, reserveMs, spareMs});
            extraMs[index] += addedMs;
            spareMs -= addedMs;
        }
    }
    if (spareMs != 0) {
        Debug::Trace(TraceLevel::Info, "Not enough content to fill timeline\n");
    }
    for (size_t index = 1; index < items.size(); ++index) {
        items[index].startMs = items[index - 1].endMs() + extraMs[index - 1];
    }
}

// The latest beat from `fromMs` up to the cut, unless the next one is before `untilMs` and closer; 0 for none.
// Drops the beats that it has looked at.
uint32_t TakeBeat(std::span<const uint32_t>& beatsMs, uint32_t fromMs, uint32_t cutMs, uint32_t untilMs) {
    const auto take = [&] { return std::exchange(beatsMs, beatsMs.subspan(1)).front(); };
    const auto nextIsBefore = [&](uint32_t timeMs) { return !beatsMs.empty() && beatsMs.front() < timeMs; };

    while (nextIsBefore(fromMs)) {
        take();
    }
    uint32_t bestMs = 0;
    while (nextIsBefore(cutMs)) {
        bestMs = take();
    }
    // A tie keeps the earlier beat. For a cut at 5000 and a range of 4600 to 5300, beats 4700 and
    // 5200 are 300 and 200 away, so 5200 wins.
    if (nextIsBefore(untilMs)) {
        if (const uint32_t laterMs = take(); delta(laterMs, cutMs) < delta(bestMs, cutMs)) {
            bestMs = laterMs;
        }
    }
    return bestMs;
}

// The last cut stays where it is.
void alignToBeats(std::vector<Item>& items, std::span<const uint32_t> beatsMs) {
    if (items.size() < 2 || beatsMs.empty()) {
        return;
    }
    int aligned = 0;
    for (size_t index = 1; index + 1 < items.size(); ++index) {
        const Item& before = items[index - 1];
        Item& after = items[index];
        const uint32_t cutMs = after.startMs;
        // The previous start may already have moved to a beat, so the room is measured from its
        // new place.
        const uint32_t beforeMs = cutMs - before.startMs;
        const uint32_t afterMs = items[index + 1].startMs - cutMs;

        // What one side gains, the other must be able to spare.
        const uint32_t backwardMs = std::min(ReserveMs(after, afterMs), beforeMs - before.durationMs);
        const uint32_t forwardMs = std::min(ReserveMs(before, beforeMs), afterMs - after.durationMs);
        if (const uint32_t beatMs = TakeBeat(beatsMs, cutMs - backwardMs, cutMs, cutMs + forwardMs)) {
            after.startMs = beatMs;
            ++aligned;
        }
    }
    Debug::Trace(TraceLevel::Info, "Beat-aligned %d out of %d items\n", aligned, items.size());
}

void CloseGaps(ScriptTimeline& timeline) {
    std::vector<Item>& items = timeline.items;
    for (size_t index = 0; index + 1 < items.size(); ++index) {
        items[index].durationMs = items[index + 1].startMs - items[index].startMs;
    }

    Item& last = items.back();
    const uint32_t restMs = timeline.lengthMs - last.startMs;
    last.durationMs = last.mode == VideoPlaybackMode::STILL ? restMs : std::min(restMs, last.media->getDurationMs());
    // A video of 2000 ms that starts 3000 ms before the end is followed by a still of 1000 ms.
    if (last.durationMs < restMs) {
        timeline.addItem(last.media, restMs - last.durationMs, VideoPlaybackMode::STILL);
    }
}

}

void distributeAndBeatAlignTimeline(ScriptTimeline& timeline, std::span<const uint32_t> beatsMs) {
    DistributeSpareTime(timeline);
    alignToBeats(timeline.items, beatsMs);
    CloseGaps(timeline);
}

}
