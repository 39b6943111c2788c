/*
 * Tracks the one batcher that may hold undrawn geometry, and flushes it when a batcher of another
 * type is about to open.
 */
#include "gl2/graphics/batching/BatchingManager.h"

#include <utility>

namespace morvik::tilano {

void BatchingManager::BeginBatch(GraphicsDeviceGL2& device, IBatcher& batcher) {
    FlushIfNot(device, batcher.GetType());
    m_open = &batcher;
}

void BatchingManager::FlushIfNot(GraphicsDeviceGL2& device, BatcherId id) {
    if (m_open && m_open->GetType() != id) {
        Flush(device);
    }
}

void BatchingManager::Flush(GraphicsDeviceGL2& device) {
    // Cleared before the call, so a flush that comes back here finds nothing open.
    if (IBatcher* open = std::exchange(m_open, nullptr)) {
        open->Flush(device);
    }
}

void BatchingManager::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"BatchingManager");
    tracer->EmitObject(&m_sprites);
    tracer->EmitObject(&m_text);
}

}
