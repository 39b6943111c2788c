#pragma once

#include "core/math/AABB.h"
#include "scene/lights/ParallelLight.h"

namespace morvik::tilano {

class BorrowedCamera;
class GraphicsDeviceGL2;

// The parallel light that casts shadows. Every frame it draws the casters of its timeline as it sees them, into a map
// of their depths that just covers them and the nodes that accept shadows. The map fits what is seen through the 2D
// camera. Render thread.
class ParallelLightGL2 : public ParallelLight {
    MORVIK_NODE_VARIANT(ParallelLightGL2, ParallelLight)

public:
    // The box around the box's corners as the matrix moves them.
    static AABB CalculateAABB(const AABB& box, const Matrix4& matrix);

    // When those nodes lie in one plane across an axis, the last map stays.
    void PrepareShadowMap(GraphicsDevice& device, Timeline* timeline) override;
    Ref<Texture> GetShadowMap(GraphicsDevice& device) override;

private:
    void AimCamera(BorrowedCamera& camera, const AABB& bounds) const;
    void DrawCasters(GraphicsDeviceGL2& device, Timeline& timeline) const;
};

}
