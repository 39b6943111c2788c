/*
 * Reports the memory of a config: the object, its bytes and its block lists.
 */
#include "material/MaterialConfig.h"

namespace morvik::tilano {

void MaterialConfig::Emit(MemoryTracer* tracer) {
    const size_t lists = (m_instanceBlocks.size() + m_renderBlocks.size()) * sizeof(MaterialBlock*);
    tracer->EmitAllocation(sizeof *this + m_bytes.size() + lists, MemoryType::Material);
}

}
