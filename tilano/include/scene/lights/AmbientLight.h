#pragma once

#include "scene/lights/Light.h"

namespace morvik::tilano {

// A light without a direction.
class AmbientLight : public Light {
    MORVIK_NODE(AmbientLight, Light)
};

}
