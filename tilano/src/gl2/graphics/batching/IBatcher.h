#pragma once

#include "core/diagnostics/MemoryTracer.h"

#include <span>

namespace morvik::tilano {

class GraphicsDeviceGL2;
class MaterialProperty;

enum class BatcherId { Sprite, Text };

// Gathers the geometry of many nodes for few draw calls. It borrows the material property of its batch until the
// flush, which comes within the same pass. Render thread.
class IBatcher : public ITraceable {
public:
    // What 16-bit indices can reach.
    static constexpr size_t kMostVerticesPerDraw = 1 << 16;

    virtual BatcherId GetType() const = 0;
    // Draws what it has and forgets it, but keeps the memory.
    virtual void Flush(GraphicsDeviceGL2& device) = 0;
};

}
