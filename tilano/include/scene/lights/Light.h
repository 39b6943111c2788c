#pragma once

#include "scene/TransformNode.h"

namespace morvik::tilano {

// Shines on all that is drawn under the timeline whose child it is, and that accepts lights.
class Light : public TransformNode {
    MORVIK_NODE(Light, TransformNode)

public:
    Light();

    BaseAnimatedProperty<Color> LightColor{Color::White};
    RealAnimatedProperty Intensity{1};
};

}
