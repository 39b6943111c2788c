#pragma once

#include "drawables/ninepatch/NinePatchSprite.h"

#include <span>

namespace morvik::tilano {

class GraphicsDeviceGL2;

// The nine-patch that draws with GLES2, each region in the pass that it needs: alone or in a batch with sprites, or
// through the built-in program when the material system is off. Render thread.
class NinePatchSpriteGL2 : public NinePatchSprite {
    MORVIK_NODE_VARIANT(NinePatchSpriteGL2, NinePatchSprite)

public:
    // Nine-patches share nothing on a device.
    static bool StaticInit(GraphicsDeviceGL2& /*device*/) { return true; }

    void DrawSetup(GraphicsDevice& device) override;
    void Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) override;

protected:
    void InternalDrawSetup(GraphicsDevice& device, DrawParams& params) override;

private:
    bool IsSplit() const { return GetDrawPasses() == (DrawPass::Transparent | DrawPass::Opaque); }
    std::span<const uint16_t> GetIndexRange(DrawPass::Enum pass) const;

    void DrawWithPolicy(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass);
    void InternalDrawBatched(GraphicsDeviceGL2& device, const DrawParams& params, DrawPass::Enum pass);
    void InternalDrawNonBatched(GraphicsDeviceGL2& device, DrawPass::Enum pass);
};

}
