#pragma once

#include <atomic>
#include <chrono>

namespace morvik::fx {

// Tells whether frames take too long. Only a run of frames changes its mind, so that it does not flutter.
// One thread adds frames; any may ask.
class FrameRateWatch {
public:
    void AddFrame(std::chrono::nanoseconds duration);
    bool IsLow() const { return m_lowFps; }

private:
    std::atomic<bool> m_lowFps = false;
    int m_contraryRun = 0;  // how many frames in a row have spoken against m_lowFps
};

}
