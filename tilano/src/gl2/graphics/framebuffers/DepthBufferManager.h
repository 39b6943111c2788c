#pragma once

#include "gl2/graphics/GLName.h"

#include "core/diagnostics/MemoryTracer.h"

#include <vector>

namespace morvik::tilano {

// The depth and stencil renderbuffers of a device's framebuffers: one for each size and format, shared by all
// that ask for it. Render thread.
class DepthBufferManager : public ITraceable {
public:
    struct BufferDescriptor {
        uint32_t width = 0;
        uint32_t height = 0;
        GLenum format = 0;

        bool operator==(const BufferDescriptor&) const = default;
    };

    ~DepthBufferManager() override;

    // Each call needs its ReleaseBuffer; the last of those deletes the renderbuffer.
    GLuint GetBuffer(uint32_t width, uint32_t height, GLenum format);
    void ReleaseBuffer(GLuint renderbuffer);

    // In bytes; 0 for a format whose size is not known.
    static size_t GuessRenderToTextureMem(const BufferDescriptor& descriptor);
    void Emit(MemoryTracer* tracer) override;

private:
    struct BufferHolder {
        BufferDescriptor descriptor;
        GLName renderbuffer;
        unsigned users = 0;
    };

    std::vector<BufferHolder> m_buffers;
};

}
