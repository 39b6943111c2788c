/*
 * Holds a globe item's z-order, can centre a camera on a stored position, and works out how the
 * item faces the viewer.
 */
#include "scene/timeline/GlobeItemTimeline.h"

namespace morvik::tilano {

void GlobeItemTimeline::CopyFrom(const GlobeItemTimeline& other) {
    Timeline::CopyFrom(other);
    m_zOrder = other.m_zOrder;
}

void GlobeItemTimeline::UpdateZOrder(RealFloat zOrder) {
    m_zOrder = zOrder;
    m_transformDirty = true;
}

void GlobeItemTimeline::UseCentralizedCamera(Matrix4& camera) const {
    camera.SetTranslation({m_centralizedCameraPosition.x, m_centralizedCameraPosition.y, camera.GetTranslation().z});
}

void GlobeItemTimeline::CameraShiftRule(Matrix4& camera) const {
    if (m_centralizeCamera) {
        UseCentralizedCamera(camera);
    }
}

Timeline* GlobeItemTimeline::GetGlobeController() const {
    // Two levels up, past the direct parent; an item without a parent has none.
    return GetParent() ? tilano_cast<Timeline>(GetParent()->GetParent()) : nullptr;
}

bool GlobeItemTimeline::GetNormalAndLookAtVectorsInViewspace(const Camera* camera, Vector3& normal,
                                                             Vector3& lookAt) const {
    if (!camera) {
        return false;
    }
    constexpr Vector3 kForward{0, 0, 1};
    const Matrix4 toView = GetWorldMatrix() * camera->GetViewMatrix();
    const Vector3 origin = toView.GetTranslation();
    normal = toView * kForward - origin;
    normal.Normalize();
    // The eye is at the origin of view space, so an item at (0, 0, -10) looks along (0, 0, 1).
    // Orthographic rays are parallel, so there the position does not count.
    lookAt = camera->Ortho.Value() ? kForward : -origin;
    lookAt.Normalize();
    return true;
}

}
