#pragma once

#include "core/containers/List.h"
#include "core/math/Vector2.h"
#include "object/FxControl.h"
#include "scene/Node.h"

namespace morvik::fx {

// A control that wants the strokes which begin on a node. The control takes it away as it ends.
struct TouchHandler {
    FxControl* control = nullptr;
    Ref<tilano::Node> node;

    bool operator==(const TouchHandler& other) const { return control == other.control && node == other.node; }
};

// A handler's part in one stroke. Under the host lock.
struct TouchHandlerDetails : TouchHandler {
    // As it is made, it is one that has run out or was cleared.
    struct TimerDetails {
        int startMs = -1;
        int durationMs = 0;

        bool IsRunning() const { return durationMs > 0; }
    };

    Ref<FxControl> GetControl() const { return control; }
    TouchOpacity::Enum GetControlTouchOpacity() const { return control->GetTouchOpacity(); }
    bool IsFiltered() const { return filterCount > 0; }

    List<TimerDetails> timers;  // by timer index
    Vector2 hitPosition;        // on the node, where the stroke began
    RealFloat depth = 0;        // smaller is nearer
    int filterCount = 0;        // of the touch filters that cover the control
    bool hitInside = true;      // the stroke is over the node
    bool started = false;       // it has heard Down
    bool ended = false;         // it has heard Up or Cancel
};

}
