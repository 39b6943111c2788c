#pragma once

#include <EGL/egl.h>

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace morvik::platform {

// Stands for one EGL context until that is destroyed. EGL gives a dead context's handle to a new one, so whoever keeps
// GL objects keeps a weak pointer to this instead. Any thread may use it.
class GlContext {
public:
    // Null when the calling thread has no context.
    static std::shared_ptr<GlContext> Current();

    static void OnDestroyed(EGLContext context);
    static void OnDisplayTerminated();

    // Runs the calls now when the context is current on this thread; else leaves them for RunPending.
    void RunWhenCurrent(std::function<void()> glCalls);

    // The context must be current.
    void RunPending();

private:
    std::mutex m_mutex;
    std::vector<std::function<void()>> m_pending;
};

}
