/*
 * Reads and sets the texture in one material slot of a node.
 */
#include "graphics/RenderableNodeTextureLocation.h"

#include "graphics/Texture.h"
#include "scene/RenderableNode.h"

namespace morvik::tilano {

// Only holdNode makes this object keep the node alive; otherwise the node must outlive it, since
// both accessors follow m_node unchecked.
RenderableNodeTextureLocation::RenderableNodeTextureLocation(RenderableNode* node, uint32_t slotId, bool holdNode)
    : m_node(node), m_slotId(slotId), m_hold(holdNode ? node : nullptr) {}

Ref<Texture> RenderableNodeTextureLocation::GetCurrentTexture() {
    return m_node->MaterialInstance.GetTexture(m_slotId);
}

bool RenderableNodeTextureLocation::SetTexture(const Ref<Texture>& texture) {
    return m_node->MaterialInstance.SetTexture(m_slotId, texture);
}

}
