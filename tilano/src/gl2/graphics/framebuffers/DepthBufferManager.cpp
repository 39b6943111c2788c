/*
 * Shares depth and stencil renderbuffers by counting their users. GetBuffer searches a list for
 * the same width, height and format, makes a renderbuffer only when none matches, and counts the
 * caller in; ReleaseBuffer finds the entry by its GL name and drops it with its last user. Emit
 * reports the entries to the memory tracer, with depth and stencil bytes apart.
 */
#include "gl2/graphics/framebuffers/DepthBufferManager.h"

#include "core/diagnostics/Trace.h"

#include <GLES2/gl2ext.h>

#include <algorithm>

namespace morvik::tilano {

DepthBufferManager::~DepthBufferManager() {
    if (m_buffers.empty()) {
        return;
    }
    Debug::Trace(TraceLevel::Warning,
                 "DepthBufferManager::~DepthBufferManager(): not all (size=%d) DepthBuffer are correctly released.\n",
                 static_cast<int>(m_buffers.size()));
    // Only reports. The renderbuffers that are left go with m_buffers after this body, whatever
    // their counts.
    for (const BufferHolder& holder : m_buffers) {
        Debug::Trace(TraceLevel::Warning,
                     "DepthBufferManager::BufferHolder::~BufferHolder(): buffer holder destroyed while reporting ref "
                     "count of %d\n",
                     holder.users);
    }
}

GLuint DepthBufferManager::GetBuffer(uint32_t width, uint32_t height, GLenum format) {
    const BufferDescriptor descriptor{width, height, format};
    auto holder = std::ranges::find(m_buffers, descriptor, &BufferHolder::descriptor);
    if (holder == m_buffers.end()) {
        // insert returns a fresh iterator, which is needed because growing the vector invalidates
        // the old one. The count starts at 0 and is raised below, as for a buffer that was found.
        holder = m_buffers.insert(holder, {descriptor, gl::GenRenderbuffer()});
        glBindRenderbuffer(GL_RENDERBUFFER, holder->renderbuffer.Get());
        glRenderbufferStorage(GL_RENDERBUFFER, format, static_cast<GLsizei>(width), static_cast<GLsizei>(height));
        // The renderbuffer binding ends at 0, not at what it was before the call.
        glBindRenderbuffer(GL_RENDERBUFFER, 0);
    }
    ++holder->users;
    return holder->renderbuffer.Get();
}

void DepthBufferManager::ReleaseBuffer(GLuint renderbuffer) {
    // A name that was already given back by its last user is no longer in the list, so releasing
    // it again ends in the warning and changes no count.
    const auto holder = std::ranges::find_if(
        m_buffers, [&](const BufferHolder& candidate) { return candidate.renderbuffer.Get() == renderbuffer; });
    if (holder == m_buffers.end()) {
        Debug::Trace(TraceLevel::Warning, "DepthBufferManager::ReleaseBuffer(): Try to release an non-exist buffer.\n");
    } else if (--holder->users == 0) {
        m_buffers.erase(holder);
    }
}

size_t DepthBufferManager::GuessRenderToTextureMem(const BufferDescriptor& descriptor) {
    // One side is widened first; multiplied as uint32_t, the product would wrap at 32 bits.
    const size_t pixels = size_t{descriptor.width} * descriptor.height;
    switch (descriptor.format) {
        case GL_DEPTH24_STENCIL8_OES:
            return pixels * 4;
        case GL_DEPTH_COMPONENT16:
        case GL_DEPTH_COMPONENT16_NONLINEAR_NV:
            return pixels * 2;
        case GL_STENCIL_INDEX8:
            return pixels;
        default:
            Debug::Trace(TraceLevel::Info,
                         "DepthBufferManager::GuessRenderToTextureMem(): unrecognized buffer format. This method may "
                         "need to be updated.\n");
            return 0;
    }
}

void DepthBufferManager::Emit(MemoryTracer* tracer) {
    enum ReportTag { kDepthBytes = 7, kStencilBytes };
    tracer->EmitTag(u"DepthBufferManager");
    tracer->EmitType(MemoryType::Graphics);

    size_t depthBytes = 0;
    size_t stencilBytes = 0;
    for (const BufferHolder& holder : m_buffers) {
        const size_t bytes = GuessRenderToTextureMem(holder.descriptor);
        tracer->EmitAllocation(bytes);
        if (holder.descriptor.format == GL_DEPTH24_STENCIL8_OES) {
            // Of the 32 bits of a packed pixel, 24 are depth and 8 stencil. For 1024 x 1024 the
            // 4194304 bytes split into 3145728 and 1048576. Dividing first keeps the intermediate
            // values small, and rounds down to whole groups of 32 bytes.
            depthBytes += bytes / 32 * 24;
            stencilBytes += bytes / 32 * 8;
        } else {
            (holder.descriptor.format == GL_STENCIL_INDEX8 ? stencilBytes : depthBytes) += bytes;
        }
    }
    if (depthBytes != 0) {
        tracer->EmitTag(static_cast<int>(depthBytes), kDepthBytes);
    }
    if (stencilBytes != 0) {
        tracer->EmitTag(static_cast<int>(stencilBytes), kStencilBytes);
    }
    // Capacity rather than size, since the vector also occupies the room it holds in reserve.
    tracer->EmitAllocation(sizeof(DepthBufferManager) + m_buffers.capacity() * sizeof(BufferHolder));
}

}
