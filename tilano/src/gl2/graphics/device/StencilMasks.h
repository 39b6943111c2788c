#pragma once

#include "gl2/graphics/policies/RenderObjectsGL2.h"
#include "material/MaterialProperty.h"
#include "scene/DrawParams.h"
#include "scene/Mask.h"

#include <vector>

namespace morvik::tilano {

class GraphicsDeviceGL2;

// The masks that clip the device's draws. They are drawn into the stencil buffer one over the other, and later draws
// show where it holds the reference value. Render thread.
class StencilMasks final : public ITraceable {
public:
    explicit StencilMasks(GraphicsDeviceGL2& device) : m_device(device) {}

    // Once the device's materials exist.
    bool Initialize();

    void Push(Mask& mask, const DrawParams& params);
    // A mask cannot be taken out of the stencil buffer, so those that remain are drawn again.
    void Pop();
    // For a device that has switched the stencil test off.
    void Forget();
    // Whether a mask has been drawn since then.
    bool HasStamped() const { return m_hasStamped; }

    void Emit(MemoryTracer* tracer) override;

private:
    struct AppliedMask {
        Ref<Mask> mask;
        Matrix4 matrix;  // to clip space
        RectangleI viewport;
    };

    // From the mask of that index on; those before it are in the stencil buffer.
    void Stamp(size_t first);
    void SetStencilRule(MaskMode::Enum mode);
    void DrawShape(const Mask& mask, const Matrix4& matrix);
    void DrawWithMaterial(const List<Vector3>& vertices, bool isFan, const Matrix4& matrix);
    void DrawWithPolicy(const List<Vector3>& vertices, bool isFan, const Matrix4& matrix);

    GraphicsDeviceGL2& m_device;
    std::vector<AppliedMask> m_applied;
    int m_reference = 1;
    bool m_hasStamped = false;
    MaterialProperty m_material;
    Ref<MaskRenderObjectGL2> m_renderObject;  // null until a mask is drawn without the material system
};

}
