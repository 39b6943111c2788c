#pragma once

#include "core/math/Vector2.h"
#include "object/TouchTypes.h"

namespace morvik::fx {

// What one pointer did.
struct TouchData {
    int pointerId = 0;
    TouchEvent::Enum event = TouchEvent::Move;
    Vector2 location;
    int timeMs = 0;  // on Timer::PerformanceClock
};

}
