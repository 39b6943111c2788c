#pragma once

#include "scene/Effect.h"
#include "scene/properties/AnimatedProperty.h"

namespace morvik::tilano {

// Describes a motion blur. Nothing draws it, and it is not registered: it is saved but not loaded.
class DirectionalBlurEffect : public Effect {
    MORVIK_EFFECT(DirectionalBlurEffect, Effect)

public:
    DirectionalBlurEffect() { RegisterProperties(); }

    Vector3AnimatedProperty Direction;
    RealAnimatedProperty Magnitude{0};

private:
    void RegisterProperties() {
        m_properties.Register("Direction", &Direction);
        m_properties.Register("Magnitude", &Magnitude);
    }
};

}
