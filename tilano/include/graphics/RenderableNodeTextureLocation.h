#pragma once

#include "graphics/TextureLocation.h"

#include <cstdint>

namespace morvik::tilano {

class RenderableNode;

// One texture slot of a node's material.
class RenderableNodeTextureLocation : public TextureLocation {
public:
    // `slotId` is the hash of the slot's name. Without `holdNode` the node must outlive the location.
    RenderableNodeTextureLocation(RenderableNode* node, uint32_t slotId, bool holdNode);

    Ref<Texture> GetCurrentTexture() override;
    bool SetTexture(const Ref<Texture>& texture) override;

private:
    RenderableNode* const m_node;
    const uint32_t m_slotId;
    const Ref<const Referenced> m_hold;
};

}
