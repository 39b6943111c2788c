/*
 * Saves the 2D camera's properties when built and restores them when destroyed, with an update so
 * that its matrices match them again.
 */
#include "gl2/scene/BorrowedCamera.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/scene/CameraGL2.h"

namespace morvik::tilano {

namespace {

// Both saving and restoring go through here, so a property that borrowers change but this list
// lacks would stay changed afterwards.
void CopyView(const Camera& from, Camera& to) {
    to.Position = from.Position.Value();
    to.Rotation = from.Rotation;
    to.Ortho = from.Ortho;
    to.HorizontalFOV = from.HorizontalFOV;
    to.VerticalFOV = from.VerticalFOV;
    to.NearClip = from.NearClip;
    to.FarClip = from.FarClip;
    to.Viewport = from.Viewport;
    to.UseOrthoViewport = from.UseOrthoViewport;
    to.OrthoViewport = from.OrthoViewport;
}

}

BorrowedCamera::BorrowedCamera(GraphicsDeviceGL2& device)
    : m_device(device), m_camera(*device.Get2DCamera()), m_saved(MakeRef<Camera>()) {
    CopyView(m_camera, *m_saved);
}

BorrowedCamera::~BorrowedCamera() {
    CopyView(*m_saved, m_camera);
    Update();
}

void BorrowedCamera::Update() {
    m_camera.Update(m_device, 0);
}

}
