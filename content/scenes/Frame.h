#pragma once

#include "core/math/Color.h"
#include "core/math/Vector2.h"
#include "scene/timeline/Timeline.h"

namespace morvik::content {

// A border around every picture, which travels with it through the transitions.
struct Frame {
    Vector2 width;  // at the sides, and at the top and bottom
    Color color;

    // What it leaves of the screen.
    Vector2 Window() const;
    void AddTo(tilano::Timeline& parent, bool antiAliased = false) const;
};

}
