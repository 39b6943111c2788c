#pragma once

#include "core/callables/function.h"
#include "core/containers/List.h"
#include "core/memory/Referenced.h"
#include "core/threads/Mutex.h"

namespace morvik::tilano {

// Tells those who changed a scene when the change has reached the screen. Any thread.
// Every callback is called exactly once, outside the counter's lock: with true when its frame has been shown, and
// with false when rendering stopped or the counter was destroyed before that.
class FrameCounter : public Referenced {
public:
    using CallbackHolder = function<void(bool shown)>;

    ~FrameCounter() override;

    void AddFrameCompleteSignal(const CallbackHolder& callback);

    // The host calls it after every rendered frame. A callback is due at the third call after it was added.
    void CheckFrames();
    void SignalAllFrames(bool shown);

private:
    struct Signal {
        uint32_t frame;
        CallbackHolder callback;
    };

    bool IsNeedSignal(const Signal& signal) const;
    static void SignalFrames(const List<Signal>& signals, bool shown);

    Mutex m_mutex;
    uint32_t m_frame = 0;    // counts only while signals are pending, and may wrap
    List<Signal> m_pending;  // oldest first
};

}
