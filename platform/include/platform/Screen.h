#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>

#include "platform/Window.h"

namespace morvik::platform {

// The consumer that stands for a display: it keeps the newest frame and tells a listener. Any thread may use it.
class MORVIK_PLATFORM_API Screen : public WindowConsumer {
public:
    bool Consume(Frame frame) override;

    // Without pixels until the first frame has come.
    Frame Newest() const;

    int64_t FrameCount() const;

    // Waits until `count` frames have come in all; false when they have not by the end of the limit.
    bool WaitForFrames(int64_t count, std::chrono::milliseconds limit) const;

    // The listener runs after each frame, on the thread that swapped it.
    void SetListener(std::function<void()> listener);

private:
    mutable std::mutex m_mutex;
    mutable std::condition_variable m_frameCame;
    Frame m_newest;
    int64_t m_frameCount = 0;
    std::function<void()> m_listener;
};

}
