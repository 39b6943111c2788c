#pragma once

#include "core/containers/ScratchList.h"
#include "core/diagnostics/MemoryTracer.h"
#include "scene/DrawParams.h"

namespace morvik::tilano {

class GraphicsDevice;
class MaskList;
class Node;

// The draws of one pass, queued during set-up and played when the scene ends. Its memory is kept between frames.
// Render thread. The nodes are borrowed until the scene has been played.
class DrawList : public ITraceable {
public:
    struct DrawEntry {
        Node* node = nullptr;
        DrawParams params;
        uint32_t maskIndex = 0;
        uint32_t drawIndex = 0;  // its turn among the draws of all lists
    };

    // Plays a list, forwards or backwards.
    class Iterator {
    public:
        enum class Direction { LastToFirst, FirstToLast };

        Iterator(DrawList& list, Direction direction) : m_list(list), m_direction(direction) {}

        bool AtEnd() const { return m_position >= m_list.GetDrawCount(); }
        void Next() { ++m_position; }

        uint32_t GetRealIndex() const;
        uint32_t GetDrawIndex() const { return m_list.m_entries[GetRealIndex()].drawIndex; }

        // Spreads the depths of `total` draws from 1 down to 0; with 0 the draw has no depth.
        void Draw(GraphicsDevice& device, DrawPass::Enum pass, uint32_t total);

    private:
        DrawList& m_list;
        Direction m_direction;
        uint32_t m_position = 0;
    };

    // Without a mask list no draw is masked.
    void Initialize(MaskList* masks) { m_masks = masks; }

    // The caller fills in the result, which is valid until the next push. Only its flags are reset.
    DrawParams* PushDraw(Node* node, uint32_t drawIndex);
    void PopDraw() { m_entries.pop_back(); }
    void Clear() { m_entries.clear(); }

    uint32_t GetDrawCount() const { return static_cast<uint32_t>(m_entries.size()); }
    const DrawEntry* begin() const { return m_entries.begin(); }
    const DrawEntry* end() const { return m_entries.end(); }

    // Lets the entry's node draw inside the entry's masks.
    void Draw(GraphicsDevice& device, const DrawEntry& entry, DrawPass::Enum pass);

    void Emit(MemoryTracer* tracer) override;

private:
    ScratchList<DrawEntry> m_entries;
    MaskList* m_masks = nullptr;
};

}
