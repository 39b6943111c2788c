#pragma once

#include "core/threads/Future.h"
#include "highlight/api/IPlayer.h"
#include "highlight/controls/ZarvoContent.h"
#include "highlight/player/ThemeStage.h"
#include "highlight/player/ZarvoPlayManager.h"
#include "highlight/player/ZarvoView.h"
#include "highlight/session/CallOut.h"

#include <atomic>

namespace morvik::zarvo {

// Plays one script at a time in a view of its own. In each frame it acts on the script's events that have come due;
// its clock is the timeline of the theme's root scene.
//
// Any thread may call it, except for the last group, but only the render thread may hold the host lock meanwhile.
// Transport, new surfaces and snapshots return at once and happen in order; the rest waits for the render thread.
// A listener may call the player, and release it, from any of its callbacks.
class ZarvoPlayer final : public zarvoapi::IPlayer, public std::enable_shared_from_this<ZarvoPlayer> {
    struct MakeSharedEnabler {};

public:
    // A player for export runs only while those on screen are delayed, and reports what the film would lack to its
    // listener's onError. The context loads the media.
    static std::shared_ptr<ZarvoPlayer> New(bool forExport = false,
                                            std::shared_ptr<ZarvoContext> context = ZarvoContext::New());

    ZarvoPlayer(MakeSharedEnabler, bool forExport, std::shared_ptr<ZarvoContext> context);
    ~ZarvoPlayer() override;

    // ---- Set-up (ZarvoPlayer.cpp)

    // Stops playback.
    void setPlayerListener(const std::shared_ptr<zarvoapi::IPlayerListener>& listener) override;
    // A script's scenes can be in one view only: another player that has this script loses it.
    void setScript(const std::shared_ptr<zarvoapi::IScript>& script) override;
    // That of the script's theme; 0 while the player has nothing that it can play.
    RealFloat FramesPerSecond() const;

    // The player takes the window over, and releases it.
    void setSurface(ANativeWindow* window, zarvoapi::WindowFormat::Enum format, unsigned width,
                    unsigned height) override;
    void setOffscreenSurface(zarvoapi::WindowFormat::Enum format, unsigned width, unsigned height) override;
    // Unlike those two, it waits.
    void SetWindow(const Ref<tilano::WindowHandle>& window, tilano::DeviceFormat format, int width, int height);
    void waitRendering() override;
    void clearSurface() override;

    void setJavaContext(jobject context);
    void setDeviceCachePath(const std::string& path);
    // Gets the sound of the media that are loaded from now on.
    void BindToEncoder(const Ref<tilano::IMediaEncoder>& encoder);

    // ---- Transport (ZarvoPlayerTransport.cpp)

    void startPlayback() override;
    void pausePlayback() override;
    void seekToTimeMs(unsigned timeMs) override;
    void stopPlayback() override;
    void mutePlayback() override;
    void unmutePlayback() override;

    // Neither waits.
    long getCurrentPlaybackPositionMs() override { return static_cast<int32_t>(m_positionMs); }
    long getPlaybackTimeMs() override { return static_cast<int32_t>(m_lengthMs); }

    // ---- Snapshots and delays (ZarvoPlayerSnapshots.cpp, ZarvoPlayerDelays.cpp)

    void getSnapshotAsync(const SnapshotCallback& callback) override;

    // With true the players on screen pause and leave the host to an export, with false the players for export do.
    // One that comes back stays paused until it is started.
    static void DelayRendering(bool delay);

    // ---- On the render thread

    // Before and after each frame of the view (ZarvoPlayerEvents.cpp). True when an event was due.
    bool PreRender();
    void Process();
    void OnPlaybackDelayed(bool delay);

private:
    enum class State { Playing, Stopped, Paused };

    // Tells the listener of the first of overlapping delays, and of the end of the last.
    class PlaybackDelayHandler final : public ZarvoContent::LoadingDelayHandler {
    public:
        explicit PlaybackDelayHandler(ZarvoPlayer& player) : m_player(player) {}

        void onPlaybackDelay();
        void onPlaybackDelayResolved();

        void onAssetLoadingDelay() override;
        void onAssetLoadingDelayResolved() override;
        void onAssetLoadingFailed(const String& path) override;

    private:
        ZarvoPlayer& m_player;
        int32_t m_delayCount = 0;
    };

    // Runs `work` under the host lock, unless the player is gone by then. Does not wait.
    template <class Work>
    void Request(Work work);
    // Calls the listener, if there is one. Anything about the player may have changed afterwards.
    template <class Callback, class... Args>
    void Tell(Callback callback, const Args&... arguments);

    void SetScript_HostLocked(std::shared_ptr<Script> script);
    void InitializeFromScript();
    void DestroyPlayer();
    void RequestWindow(const Ref<tilano::WindowHandle>& window, zarvoapi::WindowFormat::Enum format, unsigned width,
                       unsigned height, const char* caller);
    void HostView();

    void Start_HostLocked();
    // Unless the listener knows.
    void TellStart();
    void Pause_HostLocked();
    void Seek_HostLocked(uint32_t timeMs);
    // For a request that counts on the position of the newest seek, which no later one may overtake from now on.
    void KeepNewestSeek() { m_newestSeek.store(nullptr); }
    void Stop_HostLocked();
    void Rewind();
    // Stops, but leaves what the end plate shows last on screen.
    void Complete(uint32_t positionMs);
    void SetMuted(bool muted);
    // The videos'; 0 without a script.
    RealFloat GetVolume() const;
    void SetVolume();

    bool ProcessDueEvents();
    void ProcessEvents(const Script::ScriptEvent& events, bool seeking);
    void PlayEvents(const Script::ScriptEvent& events, bool seeking);
    void ProcessContentEvent(const ContentEvent& event);
    // During the event, the sound's share of the volume goes from one to the other.
    void PopulateSegmentMedia(const Ref<ZarvoSegment>& control, const ContentEvent& event, const ScriptSegment& segment,
                              RealFloat firstShare = 1, RealFloat lastShare = 1);
    void GiveUpFailedMedia();
    void ReportLoss(const String& what);
    void LogOutPlayerState(const char* label) const;

    void RequestSnapshot(const SnapshotCallback& callback);
    Ref<Future<Ref<tilano::Texture>>> getSnapshotAsyncInner() const;
    void ProcessSnapshots();
    void AnswerSnapshot(const Ref<tilano::Texture>& texture);

    const std::shared_ptr<ZarvoSession> m_session = ZarvoSession::GetSession();
    const bool m_forExport;
    const Ref<ZarvoView> m_view = ZarvoView::CreateInstance();
    ZarvoPlayManager m_playManager;

    // For the threads that ask without waiting.
    std::atomic<uint32_t> m_positionMs = 0;
    std::atomic<uint32_t> m_lengthMs = 0;

    // Whether the newest seek has been overtaken; null after KeepNewestSeek.
    std::atomic<std::shared_ptr<std::atomic<bool>>> m_newestSeek;

    // All below is guarded by the host lock.
    std::shared_ptr<zarvoapi::IPlayerListener> m_listener;
    std::shared_ptr<Script> m_script;
    std::unique_ptr<ThemeStage> m_stage;  // null unless the script can be played
    Script::ScriptEvent m_handledEvents;
    State m_state = State::Stopped;
    bool m_isStarting = false;  // until the listener is told
    bool m_muted = false;
    bool m_reportedLoss = false;

    PlaybackDelayHandler m_delayHandler{*this};
    bool m_delayed = false;  // it has stepped aside: paused, and off the host

    Ref<Future<Ref<tilano::Texture>>> m_snapshotRequest;
    SnapshotCallback m_snapshotCallback;
};

template <class Work>
void ZarvoPlayer::Request(Work work) {
    Post(fx::Rule::HostLock, [player = weak_from_this(), work = std::move(work)] {
        if (const std::shared_ptr<ZarvoPlayer> held = player.lock()) {
            work();
        }
    });
}

template <class Callback, class... Args>
void ZarvoPlayer::Tell(Callback callback, const Args&... arguments) {
    if (const std::shared_ptr<zarvoapi::IPlayerListener> listener = m_listener) {
        CallOut([&] { std::invoke(callback, *listener, arguments...); });
    }
}

}
