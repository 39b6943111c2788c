#pragma once

#include "core/callables/function.h"
#include "graphics/SurfaceWindow.h"

namespace morvik::tilano {

// A window whose frames carry a presentation time, as a video encoder's input surface needs.
// The hooks are set before the window is drawn to; the rest belongs to the render thread.
class MediaCodecWindow : public SurfaceWindow {
public:
    explicit MediaCodecWindow(ANativeWindow* window, bool ownsWindow = true)
        : SurfaceWindow(Kind::MediaCodec, window, ownsWindow) {}

    void SetPreSwapHook(function<void()> hook) { m_preSwapHook = std::move(hook); }
    void SetPostSwapHook(function<bool()> hook) { m_postSwapHook = std::move(hook); }

    // In seconds; negative before the first frame.
    double GetPresentationTime() const { return m_presentationTime; }

    // Runs the pre-swap hook and returns the time of the frame about to be swapped: 0 for the first,
    // `frameTime` seconds later than the last for every other.
    double BeforeSwap(double frameTime);

    // The post-swap hook's result; false without a hook.
    bool AfterSwap();

private:
    double m_presentationTime = -1;  // a float would drift by milliseconds within minutes
    function<void()> m_preSwapHook;
    function<bool()> m_postSwapHook;
};

}
