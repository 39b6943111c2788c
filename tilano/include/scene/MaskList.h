#pragma once

#include "core/containers/ScratchList.h"
#include "core/diagnostics/MemoryTracer.h"
#include "graphics/DeviceModes.h"
#include "scene/DrawParams.h"

#include <span>

namespace morvik::tilano {

class GraphicsDevice;
class Mask;

// Remembers which masks were in force when each draw was queued, and puts them in force again when it is played.
// The masks around one draw, from the outermost in, are a hierarchy, which has an index.
// Render thread. The masks are borrowed until the scene has been played.
class MaskList : public ITraceable {
public:
    static constexpr uint32_t kNoMasks = UINT32_MAX;

    struct MaskEntry {
        Mask* mask = nullptr;
        DrawParams params;   // only the model-view-projection matrix and the viewport are set
        uint32_t depth = 0;  // 0 for the outermost
    };

    // Keeps the memory.
    void Clear();

    // While draws are queued. PushMask returns the mask's depth; PopMask pops the innermost, whichever it is given.
    int PushMask(Mask* mask, const Matrix4& modelViewProjection, const RectangleI& viewport);
    void PopMask(Mask* mask);
    uint32_t GetCurrentMaskIndex();

    // While draws are played: pops and pushes, on the device, the masks in which this hierarchy differs from the last.
    void PushMaskIndex(GraphicsDevice& device, uint32_t index);

    void Emit(MemoryTracer* tracer) override;

private:
    using Hierarchy = std::span<const MaskEntry>;

    Hierarchy GetHierarchy(uint32_t index) const;
    static void PushMaskHeirarchy(GraphicsDevice& device, Hierarchy masks);
    static void PopMaskHeirarchy(GraphicsDevice& device, Hierarchy masks);

    ScratchList<MaskEntry> m_stack;
    ScratchList<MaskEntry> m_committed;  // copies of the stack, one after the other; an index is that of a last entry
    bool m_stackIsCommitted = false;     // the last copy begins with the stack
    uint32_t m_appliedIndex = kNoMasks;
};

}
