/*
 * Registers a light's colour and intensity as named properties.
 */
#include "scene/lights/Light.h"

namespace morvik::tilano {

Light::Light() {
    m_properties.Register("LightColor", &LightColor);
    m_properties.Register("Intensity", &Intensity);
}

}
