#pragma once

#include "scene/Camera.h"

namespace morvik::tilano {

class GraphicsDeviceGL2;

// Lends the device's 2D camera to work off the screen, and gives it back as it was. Render thread.
class BorrowedCamera {
public:
    explicit BorrowedCamera(GraphicsDeviceGL2& device);
    BorrowedCamera(const BorrowedCamera&) = delete;
    BorrowedCamera& operator=(const BorrowedCamera&) = delete;
    ~BorrowedCamera();

    Camera* operator->() const { return &m_camera; }
    // Makes the camera's matrices follow what was changed.
    void Update();

private:
    GraphicsDeviceGL2& m_device;
    Camera& m_camera;
    const Ref<Camera> m_saved;
};

}
