#pragma once

#include "object/ControlAttributes.h"

#include <cstdint>

namespace morvik::tilano {
class RenderableNode;
}

namespace morvik::fx::controls {

// What a scene file says about softening the edges of a control's pictures.
struct AntiAliasSettings {
    // Reads "Enable Antialias", "Level", "Left", "Right", "Top" and "Bottom". When it is enabled without a level, it
    // takes the default and traces the warning, a format that is given `enabled` and `level`.
    static AntiAliasSettings Load(const ControlAttributes& attributes, int defaultLevel, const char* warning);

    // Gives the node a wipe that does it, unless the device multisamples or the node has a wipe already.
    void SoftenEdges(tilano::RenderableNode& node) const;

    bool enabled = false;
    int level = 0;       // how many lines fade out
    uint32_t edges = 0;  // EdgeSoft::Edges
};

}
