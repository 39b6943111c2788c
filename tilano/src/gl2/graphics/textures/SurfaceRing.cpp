/*
 * Rotates the surfaces and moves each fence along with them. The draws of the shown surface set
 * one, and Advance hands it to the surface that becomes current, which counts as free once GL has
 * passed it.
 */
#include "gl2/graphics/textures/SurfaceRing.h"

#include "gl2/graphics/FenceSyncGL2.h"

namespace morvik::tilano {

SurfaceRing::SurfaceRing(List<Ref<TilanoGLImageHelper>> surfaces) : m_surfaces(std::move(surfaces)) {}

SurfaceRing::~SurfaceRing() = default;

void SurfaceRing::Advance() {
    m_swapped = true;
    m_current = (m_current + 1) % Count();
    m_currentFence = std::exchange(m_shownFence, nullptr);
}

bool SurfaceRing::IsCurrentFree() {
    if (m_currentFence && m_currentFence->Test()) {
        m_currentFence.reset();
    }
    return !m_currentFence;
}

void* SurfaceRing::LockCurrent() {
    // Drops the fence without waiting for it; whoever must not disturb GL asks IsCurrentFree
    // first.
    m_currentFence.reset();
    return Current().Lock();
}

void SurfaceRing::BeginDraw() {
    if (m_shownFence) {
        m_shownFence->Reset();
    } else {
        m_shownFence = FenceSyncGL2::Create();
    }
}

void SurfaceRing::EndDraw() {
    if (m_shownFence) {
        m_shownFence->Set();
    }
}

}
