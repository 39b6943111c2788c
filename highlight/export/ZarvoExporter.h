#pragma once

#include "highlight/api/IExporter.h"
#include "highlight/export/ExportTurn.h"
#include "highlight/session/ZarvoSession.h"
#include "media/IMediaEncoder.h"

#include <atomic>
#include <optional>

namespace morvik::zarvo {

class ZarvoPlayer;

// Plays a copy of a script into an encoder, stepping the host one frame at a time, as fast as frames are drawn and
// encoded. Every export ends in exactly one of onExportComplete and onError, and only the first leaves a file.
//
// One thread prepares and runs the export, without the host lock; any thread may pause, resume and cancel it.
// The listener hears of progress on the render thread, and of all else on the exporting thread.
class ZarvoExporter final : public zarvoapi::IExporter {
    struct MakeSharedEnabler {};

public:
    static std::shared_ptr<ZarvoExporter> New();

    explicit ZarvoExporter(MakeSharedEnabler) {}
    ~ZarvoExporter() override;

    // What goes wrong here is reported by startExport.
    void initialize(const std::shared_ptr<zarvoapi::IScript>& script, const std::string& outputPath,
                    zarvoapi::ExportQuality quality) override;
    // Forgets a pause or a cancel that came before it.
    void startExport() override;
    void cancelExport() override;
    void pauseExport() override;
    void resumeExport() override;
    // For one export, and before its `initialize`.
    void setExporterListener(const std::shared_ptr<zarvoapi::IExporterListener>& listener) override;

    // For callers that may be several: false until the export of an earlier claim has ended. Its listener may claim the
    // next one as it hears of that.
    bool Claim() { return !m_claimed.exchange(true); }

    // Says that nobody will resume it any more: a running export goes on to its end, and a paused one is cancelled.
    void Abandon();

private:
    class PlayerListener;

    struct Failure {
        zarvoapi::ExportError error = zarvoapi::PLAYBACK_ERROR;
        std::string message;
    };

    void PreparePlayer(const std::shared_ptr<zarvoapi::IScript>& script);
    void PrepareEncoder(zarvoapi::ExportQuality quality);

    void Run();
    bool TakeHost();
    bool SitOutPause();
    void exportFrame();
    void Finalize();
    void Fail(Failure failure);
    void Cleanup();
    void CancelIfStranded();

    const std::shared_ptr<ZarvoSession> m_session = ZarvoSession::GetSession();
    std::atomic<std::shared_ptr<zarvoapi::IExporterListener>> m_listener;
    ManualResetEvent m_runEvent;
    ManualResetEvent m_cancelEvent;
    std::atomic<bool> m_claimed = false;
    std::atomic<bool> m_abandoned = false;

    // Of the export that is prepared or running.
    std::string m_outputPath;
    Ref<tilano::IMediaEncoder> m_encoder;
    std::shared_ptr<ZarvoPlayer> m_player;
    std::shared_ptr<PlayerListener> m_playerListener;
    std::unique_ptr<ExportTurn> m_turn;  // null unless it runs
    RealFloat m_frameStep = 0;           // seconds
    int64_t m_startTime = 0;             // of the first frame, on the high-performance clock; 0 before it
    int m_idleSteps = 0;                 // in a row, that did not move the film on
    std::optional<Failure> m_failure;    // the first
};

}
