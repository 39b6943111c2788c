/*
 * Keeps returned framebuffers for reuse. Obtain takes a fitting one out of the pool or creates
 * one, and Recyle puts it back in front, so the latest is tried first.
 */
#include "graphics/FramebufferManager.h"

#include "core/registry/ClassFactory.h"

#include <cmath>

namespace morvik::tilano {

FramebufferManager& FramebufferManager::Instance() {
    // Allocated and not deleted, so no destructor runs at exit.
    static FramebufferManager& manager = *new FramebufferManager;
    return manager;
}

bool FramebufferManager::MatchFrameForTargetSize(const Ref<Framebuffer>& framebuffer, const Vector3& target,
                                                 RealFloat ratio) {
    constexpr RealFloat shapeTolerance = 0.01f;
    constexpr RealFloat widthTolerance = 0.15f;
    if (!framebuffer) {
        return false;
    }
    const auto width = static_cast<RealFloat>(framebuffer->GetWidth());
    const auto height = static_cast<RealFloat>(framebuffer->GetHeight());
    // The shape must agree closely, the width within 15 percent. For a target of 200 by 100 at
    // ratio 0.5, a framebuffer of 110 by 55 fits: 100 is 9 percent off 110.
    return std::abs(width / target.x - height / target.y) <= shapeTolerance &&
           std::abs((target.x * ratio - width) / width) <= widthTolerance;
}

Ref<Framebuffer> FramebufferManager::Obtain(const Vector3& target, RealFloat ratio,
                                            const Framebuffer::InitParams& params) {
    for (Ref<Framebuffer> pooled : m_pool) {
        // Only size decides here; params matter just for a new framebuffer.
        if (MatchFrameForTargetSize(pooled, target, ratio)) {
            m_pool.Remove(pooled);
            return pooled;
        }
    }
    Ref<Framebuffer> framebuffer = ClassFactory::Instance().Create<Framebuffer>(NameHash("Framebuffer"));
    return framebuffer && framebuffer->Create(params) ? framebuffer : nullptr;
}

// Takes the reference from the caller, who is left with null. A full pool drops its oldest entry.
void FramebufferManager::Recyle(Ref<Framebuffer>& framebuffer) {
    constexpr size_t capacity = 9;
    if (!framebuffer) {
        return;
    }
    if (m_pool.size() == capacity) {
        m_pool.pop_back();
    }
    m_pool.insert(0, std::exchange(framebuffer, nullptr));
}

void FramebufferManager::TrimMemory() {
    m_pool.clear();
}

}
