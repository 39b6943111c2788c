#pragma once

#include "core/diagnostics/MemoryTracer.h"
#include "core/memory/Referenced.h"
#include "core/text/NameHash.h"

#include <cstddef>
#include <vector>

namespace morvik::tilano {

class MaterialBlock;

// One shader variant of a material. The material makes it, and destroys the blocks' records in it when it ends.
class MaterialConfig : public Referenced, public ITraceable {
public:
    static constexpr uint32_t s_ClassNameHash = NameHash("MaterialConfig");

    std::byte* GetBytes() { return m_bytes.data(); }
    const std::byte* GetBytes() const { return m_bytes.data(); }

    // Whether the colour that the variant draws is multiplied by its alpha, as that of its texture then is.
    bool IsPremultiplied() const { return m_premultiplied; }
    // Whether it must not be: see MaterialBlock::NeedsStraightColor.
    bool NeedsStraightColor() const { return m_needsStraightColor; }

    // Of the blocks that the variant uses, those with values for each node and those that are called around a draw.
    const std::vector<MaterialBlock*>& GetInstanceBlocks() const { return m_instanceBlocks; }
    const std::vector<MaterialBlock*>& GetRenderBlocks() const { return m_renderBlocks; }

    void Emit(MemoryTracer* tracer) override;

private:
    friend class Material;

    std::vector<std::byte> m_bytes;
    bool m_premultiplied = false;
    bool m_needsStraightColor = false;
    std::vector<MaterialBlock*> m_instanceBlocks;
    std::vector<MaterialBlock*> m_renderBlocks;
};

}
