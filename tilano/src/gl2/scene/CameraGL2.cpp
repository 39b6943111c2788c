/*
 * Computes the view and projection matrices of a camera. Changes to the projection properties just
 * set a flag, and the next update recalculates once, however many changed. The view follows from
 * the world matrix in every update.
 */
#include "gl2/scene/CameraGL2.h"

#include <cmath>

namespace morvik::tilano {

namespace {

// The area's bottom edge comes out on top.
Matrix4 Orthographic(const RectangleF& area, RealFloat near, RealFloat far) {
    const RealFloat height = area.top - area.bottom;
    const RealFloat depth = far - near;
    Matrix4 projection = Matrix4::Scale({2 / area.Width(), -2 / height, -2 / depth});
    projection.SetTranslation(
        {-(area.right + area.left) / area.Width(), -(area.top + area.bottom) / height, -(far + near) / depth});
    return projection;
}

Matrix4 Perspective(RealFloat verticalDegrees, RealFloat aspect, RealFloat near, RealFloat far) {
    // With 90 degrees, an aspect of 2 and near at 1, top is 1 and right is 2. The -1 in the matrix
    // makes w the distance in front of the camera.
    const RealFloat top = std::tan(verticalDegrees / 2 * Camera::kRadiansPerDegree) * near;
    const RealFloat right = aspect * top;
    const RealFloat depth = far - near;
    // clang-format off
    return {{near / right, 0,          0,                       0,
             0,            near / top, 0,                       0,
             0,            0,          -(far + near) / depth,   -1,
             0,            0,          -2 * far * near / depth, 0}};
    // clang-format on
}

}

CameraGL2::CameraGL2() {
    const auto onChange = [this](const auto&) { OnProjectionChange(); };
    Ortho.GetOnChange().connect(onChange);
    HorizontalFOV.GetOnChange().connect(onChange);
    VerticalFOV.GetOnChange().connect(onChange);
    NearClip.GetOnChange().connect(onChange);
    FarClip.GetOnChange().connect(onChange);
    Viewport.GetOnChange().connect(onChange);
    UseOrthoViewport.GetOnChange().connect(onChange);
    OrthoViewport.GetOnChange().connect(onChange);
}

void CameraGL2::InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    CalculateProjection();
    Camera::InternalUpdate(device, dt, time, synchronous);
    // Inverts the world matrix, so it has to follow the base class's update.
    m_worldMatrix.GetInverse(m_view, /*threshold=*/0);
}

void CameraGL2::CalculateProjection() {
    if (!m_projectionDirty) {
        return;
    }
    if (Ortho.Value()) {
        m_projection = Orthographic(GetOrthographicArea(), NearClip.Value(), FarClip.Value());
    } else {
        const RealFloat aspect = Viewport.Value().Width() / Viewport.Value().Height();
        if (HorizontalFOV.Value() != 0) {
            const RealFloat halfWidth = std::tan(HorizontalFOV.Value() * kRadiansPerDegree / 2);
            // A horizontal angle other than 0 overrides the vertical one: 90 degrees at an aspect
            // of 2 give 2 * atan(0.5), about 53 degrees.
            VerticalFOV = 2 * std::atan(halfWidth / aspect) * kDegreesPerRadian;
        }
        m_projection = Perspective(VerticalFOV.Value(), aspect, NearClip.Value(), FarClip.Value());
    }
    // Cleared last, because assigning VerticalFOV above sets the flag again.
    m_projectionDirty = false;
}

// Without an area of its own, the camera shows one of the viewport's size around that one's first corner.
RectangleF CameraGL2::GetOrthographicArea() const {
    if (UseOrthoViewport.Value()) {
        return OrthoViewport.Value();
    }
    // A viewport of {0, 0, 800, 600} gives the area {-400, -300, 400, 300}.
    const RectangleF& viewport = Viewport.Value();
    const RealFloat halfWidth = viewport.Width() / 2;
    const RealFloat halfHeight = viewport.Height() / 2;
    return {viewport.left - halfWidth, viewport.top - halfHeight, viewport.left + halfWidth, viewport.top + halfHeight};
}

}
