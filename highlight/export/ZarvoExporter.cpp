/*
 * Turns a script into a film file by playing a copy of it into an encoder, one host step per
 * frame. Preparing builds the player and the encoder and only stores what goes wrong; starting
 * then runs the loop, finalizes the file, cleans up and tells the listener the outcome. Pausing
 * and cancelling from other threads merely set events, which the loop looks at between two frames.
 * The player's own listener passes its time on as progress and keeps its end or error for the loop
 * to read.
 */
#include "highlight/export/ZarvoExporter.h"

#include "highlight/player/ZarvoPlayer.h"
#include "highlight/session/CallOut.h"
#include "highlight/session/TraceVerbose.h"
#include "host/FxHost.h"

#include "core/diagnostics/Trace.h"
#include "core/io/SystemPath.h"
#include "core/math/SaturatingCast.h"
#include "core/statistics/TimeLog.h"
#include "core/threads/EventGroup.h"
#include "core/threads/Timer.h"

#include <algorithm>
#include <filesystem>
#include <mutex>

std::shared_ptr<zarvoapi::IExporter> zarvoapi::IExporter::New() {
    return morvik::zarvo::ZarvoExporter::New();
}

namespace morvik::zarvo {

using fx::CallAndWait;
using fx::Rule;
using tilano::IMediaEncoder;
using zarvoapi::IExporterListener;
using Clock = Timer::HighPerformanceClock;

namespace stats {
PerformanceTimeLog& ZarvoExporter_Frame = PerformanceTimeLog::NewPerFrame(u"Zarvo Export Per Frame");
}

namespace {

constexpr int32_t kWidth = 1280;
constexpr int32_t kHeight = 720;
constexpr int32_t kAudioBitrate = 256'000;

int32_t VideoBitrateOf(zarvoapi::ExportQuality quality) {
    if (quality != zarvoapi::DEFAULT && quality != zarvoapi::HIGH) {
        Debug::Trace(TraceLevel::Warning, "Unknown IExporter::ExportQuality (%d)! Using default.\n", quality);
    }
    return quality == zarvoapi::HIGH ? 10'000'000 : 3'000'000;
}

// Whether the film would take the place of a file that it is made of, by whatever name.
bool IsSourceOf(const Script& script, const std::string& outputPath) {
    std::vector<std::string> sources;
    for (const auto& item : script.getMediaItems()) {
        sources.push_back(item->getFilename());
    }
    if (const auto music = script.getMusicItem()) {
        sources.push_back(music->getFilename());
    }
    return std::ranges::any_of(sources, [output = ToSystemPath(outputPath)](const std::string& source) {
        std::error_code missing;
        // Compares the files themselves, so links and other spellings of a path count as the same.
        // With an error code the call returns false for a missing file, and an output that does
        // not exist yet is no source.
        return std::filesystem::equivalent(ToSystemPath(source), output, missing);
    });
}

// The arguments are kept out of deduction, so their types come from the callback alone. Passing
// the atomic member as the listener makes a temporary copy, which keeps the listener alive during
// the call even if the member is replaced.
template <class... Args>
void Notify(const std::shared_ptr<IExporterListener>& listener, const char* name,
            void (IExporterListener::*callback)(Args...), std::type_identity_t<Args>... arguments) {
    if (listener) {
        TraceVerbose("ZarvoExporter notifying listener: %s()\n", name);
        CallOut([&] { std::invoke(callback, *listener, arguments...); });
    }
}

}

// Turns the player's time into progress, and keeps how the playback ended for the exporting thread.
class ZarvoExporter::PlayerListener final : public zarvoapi::IPlayerListener {
public:
    PlayerListener(uint32_t durationMs, std::shared_ptr<IExporterListener> progressListener)
        : m_progressListener(std::move(progressListener)), m_durationMs(durationMs) {}

    bool IsComplete() const { return m_complete; }

    std::optional<std::string> GetError() const {
        const std::lock_guard lock(m_mutex);
        // Returns a copy made under the lock, because the exporting thread asks while the player
        // may be reporting an error on another.
        return m_error;
    }

    void onTimeUpdate(long timeMs) override {
        // Drops a time that is not later than the last, so progress never falls back. Of 4000 ms,
        // 1000 give 25 percent, and 4010 would give 100.25 and are held at 100.
        if (timeMs <= m_lastTimeMs) {
            return;
        }
        m_lastTimeMs = timeMs;
        if (m_progressListener) {
            const float percentage = static_cast<float>(timeMs) * 100 / static_cast<float>(m_durationMs);
            m_progressListener->onProgressUpdate(std::min(percentage, 100.0f));
        }
    }

    void onComplete() override {
        Debug::Trace(TraceLevel::Debug, "Playback complete\n");
        m_complete = true;
    }

    void onError(const std::string& message) override {
        const std::lock_guard lock(m_mutex);
        m_error = m_error.value_or(message);
    }

    void onPlaybackStarted() override {}
    void onPlaybackDelay() override {
        Debug::Trace(TraceLevel::Debug, "ZarvoExporter::PlayerListener::onPlaybackDelay\n");
    }
    void onPlaybackDelayResolved() override {
        Debug::Trace(TraceLevel::Debug, "ZarvoExporter::PlayerListener::onPlaybackDelayResolved\n");
    }

private:
    const std::shared_ptr<IExporterListener> m_progressListener;
    const uint32_t m_durationMs;
    long m_lastTimeMs = 0;
    std::atomic<bool> m_complete = false;
    mutable std::mutex m_mutex;
    std::optional<std::string> m_error;  // the first; guarded by the mutex
};

std::shared_ptr<ZarvoExporter> ZarvoExporter::New() {
    return std::make_shared<ZarvoExporter>(MakeSharedEnabler());
}

ZarvoExporter::~ZarvoExporter() {
    Cleanup();
}

void ZarvoExporter::setExporterListener(const std::shared_ptr<IExporterListener>& listener) {
    m_listener = listener;
}

// ---- Preparing

void ZarvoExporter::initialize(const std::shared_ptr<zarvoapi::IScript>& script, const std::string& outputPath,
                               zarvoapi::ExportQuality quality) {
    TraceVerbose("ZarvoExporter::initialize(..., %s, %d) called.\n", outputPath, quality);
    Cleanup();
    m_outputPath = outputPath;
    // Items of the script may throw while they are read. That becomes a failure like the others
    // and waits for startExport.
    if (const auto thrown = CatchFrom([&] { PreparePlayer(script); })) {
        Fail({.message = *thrown});
    }
    if (!m_failure) {
        PrepareEncoder(quality);
    }
}

// The script's own scenes stay with whoever previews it.
void ZarvoExporter::PreparePlayer(const std::shared_ptr<zarvoapi::IScript>& script) {
    const auto original = std::dynamic_pointer_cast<Script>(script);
    if (!original) {
        Fail({.message = "No script to export"});
        return;
    }
    if (IsSourceOf(*original, m_outputPath)) {
        Fail({.message = "Cannot write " + m_outputPath + ": the film is made of it"});
        return;
    }
    const std::shared_ptr<Script> copy = original->CopyWithOwnScenes();
    m_player = ZarvoPlayer::New(/*forExport=*/true);
    // The listener for progress is copied here, so one that is set after this would hear of
    // everything but progress.
    m_playerListener = std::make_shared<PlayerListener>(original->getPlaybackTimeMs(), m_listener);
    m_player->setPlayerListener(m_playerListener);
    m_encoder = IMediaEncoder::New();
    m_player->BindToEncoder(m_encoder);
    m_player->setScript(copy);
    // This also keeps PrepareEncoder, which divides by the rate, from running with a rate of zero.
    if (m_player->FramesPerSecond() < 1) {
        Fail({.message = "Cannot load the script's theme"});
    }
}

void ZarvoExporter::PrepareEncoder(zarvoapi::ExportQuality quality) {
    const RealFloat framesPerSecond = m_player->FramesPerSecond();
    m_frameStep = 1 / framesPerSecond;
    const IMediaEncoder::EncoderSettings settings{.width = kWidth,
                                                  .height = kHeight,
                                                  .videoBitrate = VideoBitrateOf(quality),
                                                  .audioBitrate = kAudioBitrate,
                                                  .fps = SaturatingCast<int32_t>(framesPerSecond)};
    if (!m_encoder->Create(m_outputPath, settings)) {
        Fail({.message = "Cannot write " + m_outputPath});
        return;
    }
    m_player->SetWindow(m_encoder->GetWindow(kWidth, kHeight), tilano::DeviceFormat::RGB888, kWidth, kHeight);
}

// ---- Running

// The listener hears of the end last of all, so that it may play or export again at once.
void ZarvoExporter::startExport() {
    TraceVerbose("ZarvoExporter::startExport() called.\n");
    // The run event is signalled while the export may go on and reset while it is paused.
    m_runEvent.Signal();
    m_cancelEvent.Reset();
    if (!m_player) {
        // After a failed preparation Fail keeps the earlier message, so this one is told only when
        // nothing was prepared.
        Fail({.message = "No export is prepared"});
    } else if (fx::HoldingHostLock() || ExportTurn::IsHeldByCurrentThread()) {
        Fail({.message = "Cannot export from inside a player's or a running export's callback"});
    }
    if (!m_failure) {
        Run();
    }
    if (!m_failure) {
        Finalize();
    }

    // Failure and listener are taken out before Cleanup clears the one and a new export may set
    // the other. The claim ends before the notification too, so that the listener can claim again
    // from inside it.
    const std::optional<Failure> failure = m_failure;
    const std::shared_ptr<IExporterListener> listener = m_listener.exchange(nullptr);
    Cleanup();
    m_claimed = false;
    if (failure) {
        Debug::Trace(TraceLevel::Debug, "Encode error:  %s\n", failure->message);
        Notify(listener, "onError", &IExporterListener::onError, failure->error, failure->message);
    } else {
        Notify(listener, "onExportComplete", &IExporterListener::onExportComplete);
    }
}

// Until the script has been played, or something has failed.
void ZarvoExporter::Run() {
    if (TakeHost()) {
        Notify(m_listener, "onExportStarted", &IExporterListener::onExportStarted, m_outputPath);
    }
    // Errors are looked at before completion, so a film whose last step failed is not taken for
    // complete. Leaving the loop by its condition means that the export was cancelled, either here
    // or while it waited for its turn.
    while (m_turn && SitOutPause()) {
        if (const std::optional<std::string> error = m_playerListener->GetError()) {
            Fail({.message = *error});
        } else if (m_encoder->HasFailed()) {
            Fail({.message = "Cannot write " + m_outputPath});
        }
        if (m_failure || m_playerListener->IsComplete()) {
            return;
        }
        exportFrame();
    }
    TraceVerbose("ZarvoExporter cancelling export...\n");
    Fail({zarvoapi::CANCELLED, "Cancelled!"});
}

// False when the export is cancelled first. The start is waited for, or the first step might find no view.
bool ZarvoExporter::TakeHost() {
    m_turn = ExportTurn::Take(m_cancelEvent);
    // A pause may fall on the last frame. The player is then not started again, and Run finds it
    // complete.
    if (m_turn && !m_playerListener->IsComplete()) {
        CallAndWait(Rule::HostLock, [this] { m_player->startPlayback(); });
    }
    return m_turn != nullptr;
}

// Returns at once unless the export is paused. False when it is cancelled.
bool ZarvoExporter::SitOutPause() {
    if (m_cancelEvent.Wait(0)) {
        return false;
    }
    if (m_runEvent.Wait(0)) {
        return true;
    }
    TraceVerbose("ZarvoExporter pausing export...\n");
    // Given back before the listener hears of the pause, so that players and other exports can use
    // the host meanwhile, even from within that callback.
    m_turn.reset();
    Notify(m_listener, "onExportPaused", &IExporterListener::onExportPaused);

    const EventGroup resumedOrCancelled{&m_runEvent, &m_cancelEvent};
    // The listener may have resumed or cancelled already, and then there is nothing left to wait
    // for.
    if (!m_runEvent.Wait(0) && !m_cancelEvent.Wait(0)) {
        resumedOrCancelled.Wait();
    }
    // Another export may have the host by now, so resuming can wait as well, and a cancel ends
    // that wait.
    if (!TakeHost()) {
        return false;
    }
    TraceVerbose("ZarvoExporter resuming export...\n");
    Notify(m_listener, "onExportResumed", &IExporterListener::onExportResumed);
    return true;
}

// No time passes before the first frame. Without a graphics device steps succeed, but the film stands still.
void ZarvoExporter::exportFrame() {
    constexpr int kMaxIdleSteps = 10;

    const bool isFirst = m_startTime == 0;
    if (isFirst) {
        m_startTime = Clock::GetTime();
    }
    const long positionMs = m_player->getCurrentPlaybackPositionMs();
    const TimeLog::Scope timed(stats::ZarvoExporter_Frame);
    const bool stepped = fx::FxHost::Instance().StepRendering(isFirst ? 0 : m_frameStep);
    // Counts steps in a row that leave the position where it was. The first step takes no time and
    // may count as one; any movement sets the count back to 0, and the eleventh idle step in a row
    // fails the export.
    m_idleSteps = m_player->getCurrentPlaybackPositionMs() == positionMs ? m_idleSteps + 1 : 0;
    if (!stepped || m_idleSteps > kMaxIdleSteps) {
        Fail({.message = "Cannot draw the film"});
    }
}

void ZarvoExporter::Finalize() {
    Debug::Trace(TraceLevel::Debug, "Finalizing export\n");
    if (!CallAndWait(Rule::HostLock, [this] { return m_encoder->Finalize(); })) {
        Fail({.message = "Cannot write " + m_outputPath});
        return;
    }
    Debug::Trace(TraceLevel::Debug, "Export completed in %f seconds\n",
                 Clock::ToSeconds(Clock::GetTime() - m_startTime));
}

// Later failures are often consequences of the first, so only the first is kept and told.
void ZarvoExporter::Fail(Failure failure) {
    if (!m_failure) {
        m_failure = std::move(failure);
    }
}

// Cancelling does nothing to a film that is complete.
void ZarvoExporter::Cleanup() {
    m_player.reset();
    m_playerListener.reset();
    if (const Ref<IMediaEncoder> encoder = std::exchange(m_encoder, nullptr)) {
        CallAndWait(Rule::HostLock, [&] { encoder->Cancel(); });
    }
    // The turn goes after the player and the encoder, so the next export does not begin while this
    // one is still being taken down.
    m_turn.reset();
    m_startTime = 0;
    m_idleSteps = 0;
    m_failure.reset();
}

// ---- From other threads

void ZarvoExporter::pauseExport() {
    TraceVerbose("ZarvoExporter::pauseExport() called.\n");
    m_runEvent.Reset();
    CancelIfStranded();
}

void ZarvoExporter::resumeExport() {
    TraceVerbose("ZarvoExporter::resumeExport() called.\n");
    m_runEvent.Signal();
}

void ZarvoExporter::cancelExport() {
    TraceVerbose("ZarvoExporter::cancelExport() called.\n");
    m_cancelEvent.Signal();
}

void ZarvoExporter::Abandon() {
    m_abandoned = true;
    CancelIfStranded();
}

// Pausing and abandoning each set their own mark first and then look at both. Whichever comes
// second sees the other's mark, so a paused export that nobody will resume is cancelled in either
// order.
void ZarvoExporter::CancelIfStranded() {
    if (m_abandoned && !m_runEvent.Wait(0)) {
        m_cancelEvent.Signal();
    }
}

}
