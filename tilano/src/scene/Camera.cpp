/*
 * Registers the camera's fields by name and derives a perspective view from a lens or from a
 * viewing distance. Both setups reduce their input to half the vertical angle, which
 * SetupPerspective turns into the field of view, viewport and clip planes.
 */
#include "scene/Camera.h"

#include <cmath>

namespace morvik::tilano {

Camera::Camera() {
    RegisterProperties();
}

void Camera::RegisterProperties() {
    m_properties.Register("Ortho", &Ortho);
    m_properties.Register("HorizontalFOV", &HorizontalFOV);
    m_properties.Register("VerticalFOV", &VerticalFOV);
    m_properties.Register("NearClip", &NearClip);
    m_properties.Register("FarClip", &FarClip);
    m_properties.Register("Viewport", &Viewport);
    m_properties.Register("UseOrthoViewport", &UseOrthoViewport);
    m_properties.Register("OrthoViewport", &OrthoViewport);
}

void Camera::SetupMillimeter(RealFloat focalLength, RealFloat aperture, RealFloat width, RealFloat height, bool place) {
    const RealFloat halfAngle = std::atan(aperture / 2 / focalLength);
    SetupPerspective(halfAngle, width, height);
    if (place) {
        // Centred, and as far back as makes the given height fill the view: height 200 at a half
        // angle of 45 degrees gives a distance of 100.
        Position = {width / 2, height / 2, height / 2 / std::tan(halfAngle)};
    }
}

void Camera::SetupDistance(RealFloat distance, RealFloat width, RealFloat height) {
    SetupPerspective(std::atan(height / 2 / distance), width, height);
    Position = {width / 2, height / 2, distance};
}

void Camera::SetupPerspective(RealFloat halfAngle, RealFloat width, RealFloat height) {
    Ortho = false;
    // A half angle of 45 degrees is stored as -90.
    VerticalFOV = -(halfAngle * 2 * kDegreesPerRadian);
    Viewport = {0, 0, width, -height};
    NearClip = DefaultNearClip;
    FarClip = DefaultFarClip;
}

void Camera::Emit(MemoryTracer* tracer) {
    TransformNode::Emit(tracer);
    tracer->EmitTag(u"Camera");
}

}
