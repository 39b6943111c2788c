#pragma once

#include "core/math/RealFloat.h"
#include "core/memory/Ref.h"
#include "view/perf/WindowStatsCalculator.h"

#include <memory>

namespace morvik::tilano {
class GraphicsDevice;
}

namespace morvik::fx {

class FxControl;
class FxScene;

// A small scene over those of a view, whose label shows how fast frames come. It is no part of the object tree.
// Under the host lock.
class PerfOverlay {
public:
    // The setting "PerfDashboard". Any thread.
    static bool IsPerfTextEnabled();
    // Null, with a trace, when the device has no overlay scene, or that has no label.
    static std::unique_ptr<PerfOverlay> Load();

    PerfOverlay(const Ref<FxScene>& scene, const Ref<FxControl>& label);
    ~PerfOverlay();

    // The scene does not move: only the first call updates it.
    void UpdatePerfText(tilano::GraphicsDevice& device, RealFloat frameTime);
    void RenderPerfText(tilano::GraphicsDevice& device);

    // What the label is to show now. On the render thread.
    String FormatPerfText() const;

private:
    void OnFrameEnd(int frame);

    const Ref<FxScene> m_scene;
    const Ref<FxControl> m_label;
    bool m_updated = false;
    WindowStatsCalculator m_windowStats;
};

}
