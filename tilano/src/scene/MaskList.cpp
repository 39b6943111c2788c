/*
 * Records nested masks while drawing is collected and replays them on the device later. Pushes and
 * pops change a working stack; asking for the current index copies that stack into a committed
 * list, where each entry's depth tells how many parents lie directly before it. PushMaskIndex then
 * moves the device from one recorded stack to another, popping and pushing only where they differ.
 */
#include "scene/MaskList.h"

#include "graphics/GraphicsDevice.h"

#include <algorithm>
#include <ranges>

namespace morvik::tilano {

namespace {

// Clones share their masks, so the mask alone does not tell where it clips.
bool ClipsAlike(const MaskList::MaskEntry& a, const MaskList::MaskEntry& b) {
    return a.mask == b.mask && a.params.modelViewProjection == b.params.modelViewProjection &&
           a.params.viewport == b.params.viewport;
}

}

// Indices handed out earlier become invalid, and the applied masks are forgotten without being
// popped from the device. The committed flag can stay, as the next push resets it.
void MaskList::Clear() {
    m_stack.clear();
    m_committed.clear();
    m_appliedIndex = kNoMasks;
}

int MaskList::PushMask(Mask* mask, const Matrix4& modelViewProjection, const RectangleI& viewport) {
    const auto depth = static_cast<uint32_t>(m_stack.size());
    *m_stack.push() = {mask, {.modelViewProjection = modelViewProjection, .viewport = viewport}, depth};
    m_stackIsCommitted = false;
    return static_cast<int>(depth);
}

void MaskList::PopMask(Mask* /*mask*/) {
    // The argument is ignored: the top entry goes, so pops must mirror the pushes.
    m_stack.pop_back();
}

uint32_t MaskList::GetCurrentMaskIndex() {
    if (m_stack.empty()) {
        return kNoMasks;
    }
    if (!m_stackIsCommitted) {
        for (const MaskEntry& entry : m_stack) {
            *m_committed.push() = entry;
        }
        m_stackIsCommitted = true;
    }
    // Pops need no new commit, since the remaining stack is still a prefix of the last one copied.
    // With A, B and C committed at 0 to 2, popping C gives 2 - 1 = 1 popped and so index 1, which
    // is B.
    const size_t poppedSince = m_committed.back().depth - m_stack.back().depth;
    return static_cast<uint32_t>(m_committed.size() - 1 - poppedSince);
}

void MaskList::PushMaskIndex(GraphicsDevice& device, uint32_t index) {
    if (index == m_appliedIndex) {
        return;
    }
    device.FlushBatchedDraws();  // they were made under the old masks
    const Hierarchy applied = GetHierarchy(m_appliedIndex);
    const Hierarchy wanted = GetHierarchy(index);
    // Masks common to both stacks from the bottom up stay applied; everything above the first
    // difference is replaced.
    const size_t shared = std::ranges::mismatch(applied, wanted, ClipsAlike).in1 - applied.begin();
    PopMaskHeirarchy(device, applied.subspan(shared));
    PushMaskHeirarchy(device, wanted.subspan(shared));
    m_appliedIndex = index;
}

MaskList::Hierarchy MaskList::GetHierarchy(uint32_t index) const {
    if (index == kNoMasks) {
        return {};
    }
    const uint32_t depth = m_committed[index].depth;
    // Parents sit directly before their entry: index 3 at depth 1 spans entries 2 and 3.
    return {&m_committed[index - depth], depth + 1};
}

void MaskList::PushMaskHeirarchy(GraphicsDevice& device, Hierarchy masks) {
    for (const MaskEntry& entry : masks) {
        device.DrawMask(entry.mask, entry.params, MaskDrawType::Push);
    }
}

void MaskList::PopMaskHeirarchy(GraphicsDevice& device, Hierarchy masks) {
    // Unwinds in the reverse order of pushing, innermost mask first.
    for (const MaskEntry& entry : std::views::reverse(masks)) {
        device.DrawMask(entry.mask, entry.params, MaskDrawType::Pop);
    }
}

void MaskList::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"MaskList");
    tracer->EmitAllocation(sizeof(MaskList) + (m_stack.size() + m_committed.size()) * sizeof(MaskEntry));
}

}
