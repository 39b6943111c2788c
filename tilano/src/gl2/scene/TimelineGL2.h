#pragma once

#include "graphics/RenderObject.h"
#include "graphics/ShaderPolicy.h"
#include "material/MaterialProperty.h"
#include "scene/timeline/Timeline.h"

namespace morvik::tilano {

class FramebufferGL2;
class GraphicsDeviceGL2;

// The timeline that can take pictures of its children: snapshots, and the freeze frame, which it then draws in their
// place as one quad. A picture shows the timeline's actual size, seen from the front. Render thread.
class TimelineGL2 : public Timeline {
    MORVIK_NODE_VARIANT(TimelineGL2, Timeline)

public:
    // The level of the framebuffer that suits a quad from (-1, -1) to (1, 1) under these matrices. While that level
    // is being made, the nearest sharper one.
    static unsigned DetermineMipLevel(const Matrix4& modelViewProjection, const Matrix4& viewport,
                                      FramebufferGL2& framebuffer);

    void RenderToFreezeFrame(GraphicsDevice& device) override;
    void RenderToSnapshot(GraphicsDevice& device, Framebuffer& target, Ref<Texture>& picture,
                          const SnapshotRequestInfo& request) override;
    void ReleaseFreezeResources() override;

    void DrawSetup(GraphicsDevice& device) override;
    void Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) override;
    Vector3 GetMaskScale() const override { return CalculateLayoutScale(); }

    void Emit(MemoryTracer* tracer) override;

private:
    // What taking a picture changes, and puts back.
    struct NodeVisibilityData {
        RealFloat opacity;
        bool visible;
        bool renderFlagsForced;
    };

    void RenderPicture(GraphicsDeviceGL2& device, RealFloat opacity);
    NodeVisibilityData PreRenderToFBO(const GraphicsDevice& device, RealFloat opacity);
    void PostRenderToFBO(const GraphicsDevice& device, const NodeVisibilityData& saved);
    void RenderToFBOCompCamera(GraphicsDeviceGL2& device);
    void RenderToFBO(GraphicsDeviceGL2& device);

    void SetUpFrozenFrame(GraphicsDevice& device);
    void SetUpFrozenMaterial(const GraphicsDevice& device);
    void RenderFrozenFrame(GraphicsDeviceGL2& device, const DrawParams& params);

    Matrix4 m_frozenPlace;  // from the quad to the area that the freeze frame shows, in the timeline's own units
    MaterialProperty m_frozenMaterial;
    // These draw it when the material system is off.
    Ref<SpriteRenderObject> m_frozenObject;
    Ref<ShaderPolicy> m_shaderPolicy;
};

}
