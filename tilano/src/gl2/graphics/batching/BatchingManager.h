#pragma once

#include "gl2/graphics/batching/SpriteBatcher.h"
#include "gl2/graphics/batching/TextBatcher.h"

namespace morvik::tilano {

// The device's batchers. Only one is open at a time, so that draws keep their order. Render thread.
class BatchingManager final : public ITraceable {
public:
    SpriteBatcher& GetSpriteBatcher() { return m_sprites; }
    TextBatcher& GetTextBatcher() { return m_text; }

    // Opens the batcher; call it before the batcher's own BeginBatch.
    void BeginBatch(GraphicsDeviceGL2& device, IBatcher& batcher);
    void FlushIfNot(GraphicsDeviceGL2& device, BatcherId id);
    void Flush(GraphicsDeviceGL2& device);

    void Emit(MemoryTracer* tracer) override;

private:
    SpriteBatcher m_sprites;
    TextBatcher m_text;
    IBatcher* m_open = nullptr;
};

}
