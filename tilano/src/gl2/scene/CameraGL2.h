#pragma once

#include "scene/Camera.h"

namespace morvik::tilano {

// A camera with matrices in GL's conventions. It makes no GL call.
class CameraGL2 : public Camera {
    MORVIK_NODE_VARIANT(CameraGL2, Camera)

public:
    CameraGL2();

    const Matrix4& GetViewMatrix() const override { return m_view; }
    const Matrix4& GetProjectionMatrix() const override { return m_projection; }

    // Does nothing unless a property has changed. Every update calls it.
    virtual void CalculateProjection();

protected:
    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;

private:
    void OnProjectionChange() { m_projectionDirty = true; }
    RectangleF GetOrthographicArea() const;

    Matrix4 m_view;
    Matrix4 m_projection;
    bool m_projectionDirty = true;
};

}
