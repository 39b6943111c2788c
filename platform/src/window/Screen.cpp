/*
 * Keeps the newest frame and a running count, and wakes waiters and a listener whenever a frame
 * comes.
 */
#include "platform/Screen.h"

namespace morvik::platform {

bool Screen::Consume(Frame frame) {
    std::unique_lock lock(m_mutex);
    m_newest = std::move(frame);
    ++m_frameCount;
    // Copied under the lock but called after it, so the listener may use this screen.
    const auto listener = m_listener;
    m_frameCame.notify_all();
    lock.unlock();

    if (listener) {
        listener();
    }
    return true;
}

Frame Screen::Newest() const {
    std::lock_guard lock(m_mutex);
    return m_newest;
}

int64_t Screen::FrameCount() const {
    std::lock_guard lock(m_mutex);
    return m_frameCount;
}

bool Screen::WaitForFrames(int64_t count, std::chrono::milliseconds limit) const {
    std::unique_lock lock(m_mutex);
    // The count is the total so far: after 5 frames, waiting for 5 returns at once.
    return m_frameCame.wait_for(lock, limit, [&] { return m_frameCount >= count; });
}

void Screen::SetListener(std::function<void()> listener) {
    std::lock_guard lock(m_mutex);
    // The old listener leaves with the parameter, after the lock is released.
    m_listener.swap(listener);
}

}
