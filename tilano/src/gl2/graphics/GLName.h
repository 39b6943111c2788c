#pragma once

#include "gl2/graphics/RenderThreadRule.h"

#include <GLES2/gl2.h>

#include <atomic>
#include <cstdint>
#include <utility>

namespace morvik::tilano {

// Counts the GL contexts of the process. Textures, framebuffers and programs may outlive the device, and the next
// context hands out the same names for other objects.
class GLContextGeneration {
public:
    static uint32_t Current() { return s_current.load(std::memory_order_relaxed); }
    // The context is being destroyed, and all its objects with it.
    static void Advance() { s_current.fetch_add(1, std::memory_order_relaxed); }

private:
    static inline std::atomic<uint32_t> s_current = 0;
};

// Owns one object of the GL context. Once that context is gone it holds none, and its user makes the object anew.
// It may be reset or destroyed on any thread: the object is deleted on the render thread, or not at all without one.
template <class Handle>
class GLHandle {
public:
    using Deleter = void (*)(Handle);

    GLHandle() = default;
    // Takes over an object of the current context.
    GLHandle(Handle handle, Deleter deleter)
        : m_handle(handle), m_generation(GLContextGeneration::Current()), m_deleter(deleter) {}
    GLHandle(GLHandle&& other) noexcept { swap(other); }
    GLHandle& operator=(GLHandle other) noexcept {
        swap(other);
        return *this;
    }
    ~GLHandle() { Reset(); }

    Handle Get() const { return m_generation == GLContextGeneration::Current() ? m_handle : Handle{}; }
    explicit operator bool() const { return Get() != Handle{}; }

    void Reset() {
        if (*this) {
            RenderThreadRule::RunOnRenderThread([handle = m_handle, generation = m_generation, deleter = m_deleter] {
                if (generation == GLContextGeneration::Current()) {  // the context may end while this waits
                    deleter(handle);
                }
            });
        }
        m_handle = Handle{};
    }

    void swap(GLHandle& other) noexcept {
        std::swap(m_handle, other.m_handle);
        std::swap(m_generation, other.m_generation);
        std::swap(m_deleter, other.m_deleter);
    }

private:
    Handle m_handle{};
    uint32_t m_generation = 0;
    Deleter m_deleter = nullptr;
};

using GLName = GLHandle<GLuint>;

// New objects of the current context. Render thread.
namespace gl {
GLName GenTexture();
GLName GenBuffer();
GLName GenRenderbuffer();
GLName CreateProgram();
GLName CreateShader(GLenum stage);
}

}
