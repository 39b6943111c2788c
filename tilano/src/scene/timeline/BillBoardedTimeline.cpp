/*
 * Keeps a timeline turned towards the viewing camera and scales it with its distance.
 * CalculateTransform watches the world matrices of camera and parent, and has FaceCamera rebuild
 * the local matrix when one of them changes. Sending a child to the front or back also renumbers
 * the globe items.
 */
#include "scene/timeline/BillBoardedTimeline.h"

#include "scene/timeline/GlobeItemTimeline.h"

#include "graphics/GraphicsDevice.h"

#include <cmath>

namespace morvik::tilano {

namespace {

// From there, one unit covers one pixel of the camera's viewport.
RealFloat GetScreenPlaneDistance(const Camera& camera) {
    const RealFloat halfAngle = camera.VerticalFOV.Value() / 2 * Camera::kRadiansPerDegree;
    // A height of 1080 and a field of view of 90 degrees give 1080 / (2 * tan 45) = 540.
    return camera.Viewport.Value().Height() / (2 * std::tan(halfAngle));
}

}

bool BillBoardedTimeline::SendChildToFront(const Ref<Node>& child) {
    if (!Timeline::SendChildToFront(child)) {
        return false;
    }
    UpdateChildrenZOrder();
    return true;
}

bool BillBoardedTimeline::SendChildToBack(const Ref<Node>& child) {
    if (!Timeline::SendChildToBack(child)) {
        return false;
    }
    UpdateChildrenZOrder();
    return true;
}

void BillBoardedTimeline::UpdateChildrenZOrder() {
    for (RealFloat place = 1; Node * child : GetChildren()) {
        if (auto* item = tilano_cast<GlobeItemTimeline>(child)) {
            item->UpdateZOrder(place * ZOrderFactor);
        }
        // Other children use up a number too: an item, a plain node and an item give the items 1
        // and 3 times the factor.
        ++place;
    }
}

void BillBoardedTimeline::CalculateTransform(GraphicsDevice& device) {
    const Camera* camera = device.GetViewingCamera();
    if (!camera) {
        return;
    }
    if (GetChildren().empty()) {
        m_transformDirty = false;
        return;
    }
    const Matrix4& parentMatrix = GetParent() ? GetParent()->GetWorldMatrix() : Matrix4::Identity;
    if (m_transformDirty || m_cameraMatrix != camera->GetWorldMatrix() || m_parentMatrix != parentMatrix) {
        m_cameraMatrix = camera->GetWorldMatrix();
        m_parentMatrix = parentMatrix;
        // A failure leaves this dirty, so the next call tries again even if neither matrix has
        // changed.
        m_transformDirty = !FaceCamera(*camera);
    }
}

// False, with the transform as it was, when the camera or the parent is flattened.
bool BillBoardedTimeline::FaceCamera(const Camera& camera) {
    Matrix4 worldToParent;
    Matrix4Decomposition eye;
    if (!m_parentMatrix.GetInverse(worldToParent) || !ComputeRotationAndScale(m_cameraMatrix, eye)) {
        return false;
    }
    const Vector3 focus = m_cameraMatrix * Vector3{0, 0, -GetScreenPlaneDistance(camera)};
    const Vector3 place = m_parentMatrix * Position.Value();
    // With the screen plane at 540, a place 1080 from the eye gets 2, which makes up for the
    // perspective.
    const RealFloat size = (eye.translation - place).Length() / (eye.translation - focus).Length();
    Scale = Vector3{size, size, 1};

    Matrix4 facing = Matrix4::Translation(place);
    facing.SetRotation(eye.rotation);
    // The parent's matrix is applied after this one, so the inverse at the end cancels it.
    m_localMatrix = Matrix4::Scale(Scale.Value()) * facing * worldToParent;
    return true;
}

}
