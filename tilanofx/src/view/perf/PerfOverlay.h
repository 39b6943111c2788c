#pragma once

#include "core/math/RealFloat.h"
#include "core/memory/Ref.h"
#include "view/perf/WindowStatsCalculator.h"

#include <memory>

namespace morvik::tilano {
class GraphicsDevice;
}

namespace morvik::fx {

class FxScene;

namespace controls {
class FxTextLabel;
}

// A small scene over those of a view, whose label shows how fast frames come. It is no part of the object tree.
// Under the host lock.
class PerfOverlay {
public:
    // The setting "PerfDashboard". Any thread.
    static bool IsPerfTextEnabled();
    // Null, with a trace, when the device has no overlay scene, or that has no label.
    static std::unique_ptr<PerfOverlay> Load();

    PerfOverlay(const Ref<FxScene>& scene, const Ref<controls::FxTextLabel>& label);
    ~PerfOverlay();

    // The scene does not move: only the first call updates it.
    void UpdatePerfText(tilano::GraphicsDevice& device, RealFloat frameTime);
    void RenderPerfText(tilano::GraphicsDevice& device);

    // After a frame, on the render thread. The text changes at most four times a second.
    void RefreshPerfText();

private:
    void OnFrameEnd(int frame);
    String FormatPerfText() const;
    void SetPerfText(const String& text);

    const Ref<FxScene> m_scene;
    const Ref<controls::FxTextLabel> m_label;
    bool m_updated = false;
    int64_t m_lastRefreshTime;  // by the high-performance clock
    WindowStatsCalculator m_windowStats;
};

}
