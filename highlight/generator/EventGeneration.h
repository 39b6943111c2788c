#pragma once

#include "highlight/generator/TransitionPicking.h"

// From a finished timeline, which has at least one item, to the lists of a script.
namespace morvik::zarvo {

// One for each item. Videos start at their beginning; with `random`, those that are long enough take a draw.
std::vector<MediaItemContentSelection> selectContentOffsets(const ScriptTimeline& timeline, RandomGenerator* random);

// Picks a segment for each item. Segment events and transition events take turns without a gap, up to the end event.
// Nothing when no segment fits one of the items.
std::optional<std::vector<ContentEvent>> generateContentEvents(const ScriptTimeline& timeline,
                                                               const PickedTransitions& transitions,
                                                               const std::vector<MediaItemContentSelection>& selections,
                                                               MarkovPicker& picker);

// The end plate closes the highlight, unless it would fill all of it.
std::vector<BrandingEvent> generateBrandingEvents(uint32_t lengthMs, std::optional<uint32_t> endPlateMs);

// The track repeats and fades out at the end. Without one, or with one of no length, there is one null event.
std::vector<AudioEvent> generateAudioEvents(uint32_t lengthMs,
                                            const std::shared_ptr<const zarvoapi::IMusicItem>& musicItem);

// The theme's moving layer stands still while a video plays, and goes on from there afterwards.
std::vector<GlobalMotionEvent> generateGlobalMotionEvents(const std::vector<ContentEvent>& contentEvents,
                                                          uint32_t lengthMs);

}
