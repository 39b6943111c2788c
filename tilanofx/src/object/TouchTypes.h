#pragma once

#include <cstdint>

// The words in which a view and its controls talk about touches.
namespace morvik::fx {

struct TouchEvent {
    enum Enum : int32_t {
        Down = 1,
        Move,
        Up,
        Cancel,
        Timer,  // one that the control has set on the stroke ran out
        UpAll,  // the last pointer went up; controls hear Up
    };
};

// Where a control stands among those that one touch hits.
struct TouchOpacity {
    enum Enum : int32_t {
        Normal = 1,  // by its depth
        Opaque,      // by its depth, and hides all behind it
        Topmost,     // before all others
    };
};

// A control's answer to a touch.
struct TouchResult {
    enum Enum : int32_t {
        NotHandled,  // after Down and Move it hears no more of the stroke
        Handled,
        Capture,  // all other controls lose the stroke
    };
};

}
