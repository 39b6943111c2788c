#pragma once

#include "scene/TransformNode.h"

namespace morvik::tilano {

// How the timeline whose child it is gets projected. It looks along its own negative z axis.
// This class only describes that; a back end's subclass makes the matrices.
class Camera : public TransformNode {
    MORVIK_NODE(Camera, TransformNode)

public:
    static constexpr RealFloat DefaultNearClip = 100;
    static constexpr RealFloat DefaultFarClip = 100000;
    static constexpr RealFloat kRadiansPerDegree = 0.017453292f;
    static constexpr RealFloat kDegreesPerRadian = 57.29578f;

    Camera();

    BaseAnimatedProperty<bool> Ortho{false};
    RealAnimatedProperty HorizontalFOV{0};  // in degrees; unless it is 0, VerticalFOV follows from it
    RealAnimatedProperty VerticalFOV{45};   // in degrees; negative, with a negative viewport height, when y runs down
    RealAnimatedProperty NearClip{DefaultNearClip};
    RealAnimatedProperty FarClip{DefaultFarClip};
    RectangleAnimatedProperty Viewport{RectangleF{0, 0, 800, 480}};
    BaseAnimatedProperty<bool> UseOrthoViewport{false};
    RectangleAnimatedProperty OrthoViewport;

    // Both make it a perspective camera that shows the area from the origin to (width, height), with y running down.
    // `aperture` is the film's height, in the unit of the focal length. Without `place` the camera is not moved.
    void SetupMillimeter(RealFloat focalLength, RealFloat aperture, RealFloat width, RealFloat height, bool place);
    void SetupDistance(RealFloat distance, RealFloat width, RealFloat height);

    // As of the last update.
    virtual const Matrix4& GetViewMatrix() const { return Matrix4::Identity; }
    virtual const Matrix4& GetProjectionMatrix() const { return Matrix4::Identity; }

    void Emit(MemoryTracer* tracer) override;

private:
    void RegisterProperties();
    void SetupPerspective(RealFloat halfAngle, RealFloat width, RealFloat height);
};

}
