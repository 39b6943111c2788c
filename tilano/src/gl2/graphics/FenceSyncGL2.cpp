/*
 * Tells whether the GPU has finished the commands that came before a point. Set puts a fence
 * there, Wait and Test ask about it, and Reset drops it; with no fence held, both answers are yes.
 * Create picks the kind by the extensions of the current device: EGL sync first, then NV fences,
 * then a kind that does nothing.
 */
#include "gl2/graphics/FenceSyncGL2.h"

#include "core/threads/Timeout.h"
#include "gl2/graphics/GLName.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/egl/EGLGraphicsContext.h"

namespace morvik::tilano {
namespace {

// There is a device for as long as a fence holds an object of its context.
const EGLExtensions& Extensions() {
    return GraphicsDeviceGL2::GetGraphicsDevice()->GetGraphicsContext()->GetExtensions();
}

bool DeviceSupports(const char* extension) {
    const GraphicsDeviceGL2* device = GraphicsDeviceGL2::GetGraphicsDevice();
    // Without a device nothing is supported, so Create then gives the kind that does nothing.
    return device && device->IsExtensionSupported(extension);
}

class KhrFenceSync final : public FenceSyncGL2 {
public:
    static bool IsSupported() { return DeviceSupports("GL_OES_EGL_sync"); }

    void Reset() override { m_sync.Reset(); }

    void Set() override {
        // Set must run on a thread where the display is current. It is kept here for waits from
        // other threads.
        m_display = eglGetCurrentDisplay();
        m_sync = {Extensions().eglCreateSyncKHR(m_display, EGL_SYNC_FENCE_KHR, nullptr), Destroy};
    }

    bool Wait(uint32_t milliseconds) const override {
        constexpr EGLTimeKHR kNanosecondsPerMillisecond = 1'000'000;
        // The product is 64 bits wide: 5000 milliseconds are 5,000,000,000 nanoseconds, too many
        // for 32 bits.
        const EGLTimeKHR limit =
            milliseconds == kWaitForever ? EGL_FOREVER_KHR : milliseconds * kNanosecondsPerMillisecond;
        // The flag flushes the commands of the calling thread first, as a fence still in its queue
        // might never be reached. A timeout and an error both return false.
        return !m_sync || Extensions().eglClientWaitSyncKHR(m_display, m_sync.Get(), EGL_SYNC_FLUSH_COMMANDS_BIT_KHR,
                                                            limit) == EGL_CONDITION_SATISFIED_KHR;
    }

    bool Test() const override {
        // Stands as the answer when there is no fence to ask.
        EGLint status = EGL_SIGNALED_KHR;
        if (m_sync) {
            Extensions().eglGetSyncAttribKHR(m_display, m_sync.Get(), EGL_SYNC_STATUS_KHR, &status);
        }
        return status == EGL_SIGNALED_KHR;
    }

private:
    static void Destroy(EGLSyncKHR sync) { Extensions().eglDestroySyncKHR(eglGetCurrentDisplay(), sync); }

    GLHandle<EGLSyncKHR> m_sync;
    EGLDisplay m_display = EGL_NO_DISPLAY;  // a thread that only waits has no current one
};

class NvFenceSync final : public FenceSyncGL2 {
public:
    static bool IsSupported() { return DeviceSupports("GL_NV_fence"); }

    void Reset() override { m_fence.Reset(); }

    void Set() override {
        GLuint name = 0;
        Extensions().GenFences(1, &name);
        m_fence = {name, Delete};
        // If no name was handed out, nothing is set and the fence counts as passed.
        if (m_fence) {
            Extensions().SetFence(name, GL_ALL_COMPLETED_NV);
        }
    }

    // This kind knows no time limit.
    bool Wait(uint32_t milliseconds) const override {
        // A limit of 0 only asks. Any other, even 1 millisecond, waits until the fence has passed.
        if (milliseconds == 0 || !m_fence) {
            return Test();
        }
        Extensions().FinishFence(m_fence.Get());
        return true;
    }

    bool Test() const override { return !m_fence || Extensions().TestFence(m_fence.Get()) == GL_TRUE; }

private:
    static void Delete(GLuint name) { Extensions().DeleteFences(1, &name); }

    GLName m_fence;
};

// Answers yes at once, whatever the GPU is still doing.
class NullFenceSync final : public FenceSyncGL2 {
public:
    void Reset() override {}
    void Set() override {}
    bool Wait(uint32_t) const override { return true; }
    bool Test() const override { return true; }
};

}

Ref<FenceSyncGL2> FenceSyncGL2::Create() {
    if (KhrFenceSync::IsSupported()) {
        return MakeRef<KhrFenceSync>();
    }
    if (NvFenceSync::IsSupported()) {
        return MakeRef<NvFenceSync>();
    }
    return MakeRef<NullFenceSync>();
}

}
