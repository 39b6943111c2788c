#pragma once

#include "content/scenes/Frame.h"
#include "scene/timeline/Timeline.h"

#include <functional>
#include <optional>
#include <vector>

namespace morvik::content {

struct TransitionStage;

// One way from a picture to the next. It lasts `frames`, an even number below 54, and its middle lies on the cut.
// Beside a video it is picked only if the video has that much to spare, so every theme should have one of 14 or less.
struct Transition {
    String name;
    int frames = 0;
    std::function<void(TransitionStage&)> animate;
};

// Where something goes, in degrees clockwise; any angle between these will do for a wipe.
inline constexpr float kRightwards = 0;
inline constexpr float kDownwards = 90;
inline constexpr float kLeftwards = 180;
inline constexpr float kUpwards = 270;

Transition CrossFade(int frames);
// Out to a colour, and in from it.
Transition Dip(int frames, Color color);
// A cross-fade in a burst of light that never quite hides the pictures.
Transition Flare(int frames, Color color);
// Flies into the old picture while the new one appears.
Transition ZoomThrough(int frames);

// The new picture shoves the old one out.
Transition Push(int frames, float heading);
// The new picture slides over the old one, which gives way a little and falls into its shadow.
Transition Cover(int frames, float heading);
// The new picture is thrown onto the old one like a card, turning by `spin` degrees on its way.
Transition Toss(int frames, float heading, float spin);

// A straight edge crosses the screen, with a band of each colour before it.
Transition Wipe(int frames, float heading, std::vector<Color> bands, float bandWidth);
Transition Blinds(int frames, float heading);
// Opens from a line through the middle, towards `heading` and away from it.
Transition Doors(int frames, float heading);
// Opens as a circle.
Transition Iris(int frames, std::optional<Color> rim = {});

// `number` tells it from the theme's other transitions of its kind.
void AddTransition(tilano::Timeline& root, const Transition& transition, const Frame& frame, int number);

}
