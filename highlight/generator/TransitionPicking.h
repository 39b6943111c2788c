#pragma once

#include "highlight/generator/MarkovPicker.h"
#include "highlight/generator/ScriptTimeline.h"

namespace morvik::zarvo {

// One for each cut between two items; nothing where the cut stays plain.
using PickedTransitions = std::vector<std::optional<TimedTransition>>;

PickedTransitions pickTransitions(const ScriptTimeline& timeline, MarkovPicker& picker);

// Makes neighbours overlap for as long as their transition runs, with its switch frame where they met.
void adjustTimelineForTransitions(const PickedTransitions& transitions, ScriptTimeline& timeline);

}
