/*
 * Gives each live EGL context one shared object, found by handle, and lets any thread leave GL
 * work for it. RunWhenCurrent runs or queues the work, and RunPending empties the queue on the
 * context's thread.
 */
#include "window/GlContext.h"

#include <map>
#include <utility>

namespace morvik::platform {
namespace {

struct LiveContexts {
    std::mutex mutex;
    std::map<EGLContext, std::shared_ptr<GlContext>> byHandle;
};

LiveContexts& Live() {
    // Never deleted, so destructors that run at process exit can still reach it.
    static LiveContexts& contexts = *new LiveContexts;
    return contexts;
}

}

std::shared_ptr<GlContext> GlContext::Current() {
    const EGLContext handle = eglGetCurrentContext();
    if (handle == EGL_NO_CONTEXT) {
        return nullptr;
    }
    std::lock_guard lock(Live().mutex);
    // The lookup inserts an empty pointer for an unknown handle, which is filled below.
    auto& context = Live().byHandle[handle];
    if (!context) {
        context = std::make_shared<GlContext>();
    }
    return context;
}

void GlContext::OnDestroyed(EGLContext context) {
    std::lock_guard lock(Live().mutex);
    Live().byHandle.erase(context);
}

void GlContext::OnDisplayTerminated() {
    std::lock_guard lock(Live().mutex);
    Live().byHandle.clear();
}

void GlContext::RunWhenCurrent(std::function<void()> glCalls) {
    if (Current().get() == this) {
        glCalls();
        return;
    }
    std::lock_guard lock(m_mutex);
    m_pending.push_back(std::move(glCalls));
}

void GlContext::RunPending() {
    std::unique_lock lock(m_mutex);
    const auto pending = std::exchange(m_pending, {});
    // The calls run without the lock, so they may queue more work here.
    lock.unlock();
    for (const auto& glCalls : pending) {
        glCalls();
    }
}

}
