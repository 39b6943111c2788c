/*
 * Collects draws with the mask current at the time, so that iterators can replay them in either
 * direction and still restore the right mask before each node draws.
 */
#include "scene/DrawList.h"

#include "scene/MaskList.h"
#include "scene/Node.h"

namespace morvik::tilano {

uint32_t DrawList::Iterator::GetRealIndex() const {
    return m_direction == Direction::FirstToLast ? m_position : m_list.GetDrawCount() - m_position - 1;
}

void DrawList::Iterator::Draw(GraphicsDevice& device, DrawPass::Enum pass, uint32_t total) {
    DrawEntry& entry = m_list.m_entries[GetRealIndex()];
    // Later draws lie nearer: of 4, index 0 gets depth 0.75 and index 3 gets 0. A total of 0 asks
    // for no depth, and the difference, which may wrap, goes unused.
    const auto drawsInFront = static_cast<RealFloat>(total - entry.drawIndex - 1);
    entry.params.depth = total == 0 ? DrawParams::kNoDepth : drawsInFront / static_cast<RealFloat>(total);
    m_list.Draw(device, entry, pass);
}

// The depth is not set here, because it needs the total, which is known only when drawing.
DrawParams* DrawList::PushDraw(Node* node, uint32_t drawIndex) {
    DrawEntry& entry = *m_entries.push();
    entry.node = node;
    entry.params.flags = 0;
    entry.maskIndex = m_masks ? m_masks->GetCurrentMaskIndex() : MaskList::kNoMasks;
    entry.drawIndex = drawIndex;
    return &entry.params;
}

void DrawList::Draw(GraphicsDevice& device, const DrawEntry& entry, DrawPass::Enum pass) {
    if (m_masks) {
        m_masks->PushMaskIndex(device, entry.maskIndex);
    }
    entry.node->Draw(device, entry.params, pass);
}

void DrawList::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"DrawList");
    tracer->EmitAllocation(sizeof(DrawList) + m_entries.size() * sizeof(DrawEntry));
    tracer->EmitObject(m_masks);
}

}
