#pragma once

#include "core/math/Vector2.h"
#include "core/memory/Ref.h"
#include "scene/Node.h"

namespace morvik::tilano {

// One node that the pick ray hit.
struct SelectionPoint {
    Ref<Node> node;
    Vector2 point;        // on the node's geometry
    RealFloat depth = 0;  // along the ray; smaller is nearer
};

}
