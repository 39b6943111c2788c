#pragma once

#include "scene/Effect.h"
#include "scene/properties/PrimitiveProperty.h"

namespace morvik::tilano {

// Has its sprite show a blurred copy of its texture. That is made once, and costs nothing from frame to frame.
class GaussianBlurEffect : public Effect {
    MORVIK_EFFECT(GaussianBlurEffect, Effect)

public:
    GaussianBlurEffect() { RegisterProperties(); }

    RealProperty BlurDiameter{0};  // in the units of the sprite's Size

private:
    void RegisterProperties() { m_properties.Register("BlurDiameter", &BlurDiameter); }
};

}
