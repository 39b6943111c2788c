/*
 * Shows frame rate and frame times as text in a small scene of its own. The end of each rendered
 * frame adds its times to a window of recent frames, and RefreshPerfText now and then formats that
 * window, together with the latest single values, into the label. The object listens for frame
 * ends from its construction to its destruction.
 */
#include "view/perf/PerfOverlay.h"

#include "controls/FxTextLabel.h"
#include "core/diagnostics/Trace.h"
#include "core/io/Path.h"
#include "core/statistics/Statistics.h"
#include "graphics/GraphicsStatistics.h"
#include "host/HostStatistics.h"
#include "settings/PropertyManager.h"
#include "view/FxScene.h"

namespace morvik::fx {

using controls::FxTextLabel;
using tilano::PropertyManager;
using Clock = Timer::HighPerformanceClock;

bool PerfOverlay::IsPerfTextEnabled() {
    return PropertyManager::GetPropertyManager()->GetProperty(PropertyManager::ENABLE_PERF_DASHBOARD, false);
}

std::unique_ptr<PerfOverlay> PerfOverlay::Load() {
    const String path = u"/data/PerfText.tln";

    const Ref<FxScene> scene = FxScene::Create(SceneLoader::CreateInstance(path), /*visible=*/true);
    if (!scene) {
        Debug::Trace(TraceLevel::Error, "Failed to load perf text scene %s\n", RelativeToAbsolute(path));
        return nullptr;
    }
    // Null if there is no such control or it is of another class, so the one check below covers
    // both.
    const Ref<FxTextLabel> label = fx_cast<FxTextLabel>(scene->FindControl(u"PerfText"));
    if (!label) {
        Debug::Trace(TraceLevel::Error, "Failed to find label in perf text scene %s\n", RelativeToAbsolute(path));
        return nullptr;
    }
    if (Debug::GetDebugFlag()) {
        Debug::Trace(TraceLevel::Verbose, "Loaded perf text scene %s\n", RelativeToAbsolute(path));
    }
    return std::make_unique<PerfOverlay>(scene, label);
}

PerfOverlay::PerfOverlay(const Ref<FxScene>& scene, const Ref<FxTextLabel>& label)
    : m_scene(scene), m_label(label), m_lastRefreshTime(Clock::GetTime()) {
    SetPerfText(u"Perf text enabled");
    // Comes last, when the members are ready, because frames may end on the render thread from
    // here on.
    Statistics::Instance().FrameEnded.connect(this, &PerfOverlay::OnFrameEnd);
}

PerfOverlay::~PerfOverlay() {
    // The signal holds a pointer to this object, so it is cut off before the scene and the members
    // go.
    Statistics::Instance().FrameEnded.disconnect(this, &PerfOverlay::OnFrameEnd);
    m_scene->Unload();
}

// On the render thread, without the host lock. The passes that only run queued work are no frames to count.
void PerfOverlay::OnFrameEnd(int /*frame*/) {
    const Statistics& statistics = Statistics::Instance();
    if (statistics.IsCurrentFrameRendered()) {
        // The units differ: begin and end are in microseconds and place the frame in the window,
        // while the third value holds durations in clock ticks.
        m_windowStats.AddFrame({statistics.GetFrameBeginTime(), statistics.GetFrameEndTime(),
                                stats::FxHost_FrameToFrameRendered.GetReportAggregate()});
    }
}

void PerfOverlay::UpdatePerfText(tilano::GraphicsDevice& device, RealFloat frameTime) {
    if (!std::exchange(m_updated, true)) {
        m_scene->Update(device, frameTime);
    }
}

void PerfOverlay::RenderPerfText(tilano::GraphicsDevice& device) {
    m_scene->Render(device);
}

void PerfOverlay::RefreshPerfText() {
    constexpr int kRefreshesPerSecond = 4;

    const int64_t now = Clock::GetTime();
    // More than a quarter of a second must have passed. If the clock had 1,000 ticks a second, 250
    // would not be enough and 251 would. The constructor sets the first time, so the opening text
    // stays at least that long.
    if (now - m_lastRefreshTime > Clock::GetTicksPerSecond() / kRefreshesPerSecond) {
        // Counts on from now, not from when the refresh was due, so a long gap brings one refresh
        // and no catching up.
        m_lastRefreshTime = now;
        SetPerfText(FormatPerfText());
    }
}

void PerfOverlay::SetPerfText(const String& text) {
    m_label->SetString(text);
}

String PerfOverlay::FormatPerfText() const {
    const auto lastFrameOf = [](const TimeLog& log) { return TimeLog::FormatTime(log.GetReportSeconds()); };
    Statistics& statistics = Statistics::Instance();
    const auto window = m_windowStats.GetWindowStatistics();
    // The arguments must keep the order and types of the placeholders. Only the first two lines
    // come from the window, with the deviation in brackets; the others show the latest report or
    // the current frame.
    return Format(u"%.2lf fps (%.2lf)\n%s swap (%s)\n%s frame\n%s render\n%s present\n%d draw calls\n%d frame number\n",
                  window.meanFps, window.fpsDeviation, TimeLog::FormatTime(window.meanFrameToFrame),
                  TimeLog::FormatTime(window.frameToFrameDeviation), lastFrameOf(stats::FxHost_FrameRendered),
                  lastFrameOf(stats::FxHost_Render), lastFrameOf(tilano::stats::Device_Present),
                  tilano::stats::Graphics_DrawCalls.GetFrameValue(), statistics.GetCurrentFrame());
}

}
