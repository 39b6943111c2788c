// The player's life, its script and its surface.

#include "highlight/player/ZarvoPlayer.h"

#include "graphics/MediaCodecWindow.h"
#include "graphics/OffScreenWindow.h"
#include "highlight/player/Trampoline.h"
#include "highlight/player/ZarvoPlayerList.h"
#include "host/FxHost.h"

#include "core/diagnostics/Trace.h"

std::shared_ptr<zarvoapi::IPlayer> zarvoapi::IPlayer::New() {
    return morvik::zarvo::ZarvoPlayer::New();
}

namespace morvik::zarvo {

using namespace tilano;
using fx::CallAndWait;
using fx::Rule;
using zarvoapi::WindowFormat;

namespace {

// What themes are made for.
constexpr SizeI kSceneSize{1920, 1080};

// A value that is neither of the two formats is traced under the caller's name, and Invalid is
// handed on to the view.
DeviceFormat DeviceFormatOf(WindowFormat::Enum format, const char* caller) {
    switch (format) {
        case WindowFormat::RGB565:
            return DeviceFormat::RGB565;
        case WindowFormat::RGB888:
            return DeviceFormat::RGB888;
    }
    Debug::Trace(TraceLevel::Error, "%s - unsupported window format\n", caller);
    return DeviceFormat::Invalid;
}

}

// ---- Life

std::shared_ptr<ZarvoPlayer> ZarvoPlayer::New(bool forExport, std::shared_ptr<ZarvoContext> context) {
    const auto player = std::make_shared<ZarvoPlayer>(MakeSharedEnabler(), forExport, std::move(context));
    CallAndWait(Rule::HostLock, [&] {
        player->m_view->SetFollowsStepsOnly(forExport);
        // The trampoline needs a weak pointer to the player, which exists only once make_shared
        // has returned. That is why the callbacks are set here and not in the constructor.
        const auto trampoline = MakeRef<Trampoline>(player);
        player->m_view->SetOnPreRender({trampoline, &Trampoline::PreRender});
        player->m_view->SetOnProcess({trampoline, &Trampoline::Process});
        ZarvoPlayerList& players = ZarvoPlayerList::Instance();
        players.Add(player.get());
        if (players.IsRenderingDelayed()) {  // an export is running
            // A player made during an export was not in the list when the delay began, so it has
            // to be told here.
            player->OnPlaybackDelayed(true);
        }
    });
    return player;
}

ZarvoPlayer::ZarvoPlayer(MakeSharedEnabler, bool forExport, std::shared_ptr<ZarvoContext> context)
    : m_forExport(forExport), m_playManager(std::move(context)) {}

ZarvoPlayer::~ZarvoPlayer() {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::~ZarvoPlayer()\n");
    // The trampoline's weak pointer can no longer be locked by now, so a frame call from the view
    // does not reach a player that is being taken apart.
    CallAndWait(Rule::HostLock, [this] { DestroyPlayer(); });
}

// It all happens between two frames, so the host goes on as it was: paced, or stepped by an export.
void ZarvoPlayer::DestroyPlayer() {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::DestroyPlayer() line=%d\n", __LINE__);
    // Leaves the list first, so that other players no longer come upon this one. The listener goes
    // before the script, so nothing that the stop sets off can reach it through m_listener. The
    // encoder is unbound by hand, as clearing the play manager leaves it in place.
    ZarvoPlayerList::Instance().Remove(this);
    m_listener.reset();
    SetScript_HostLocked(nullptr);
    m_playManager.BindToEncoder(nullptr);
    m_view->ReleaseSurface();
    m_view->Dispose();
}

void ZarvoPlayer::setPlayerListener(const std::shared_ptr<zarvoapi::IPlayerListener>& listener) {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::setPlayerListener()\n");
    const bool delayed = CallAndWait(Rule::HostLock, [&] {
        // The player stops while the old listener is still set; the new one takes over a player at
        // rest.
        if (m_state != State::Stopped) {
            Stop_HostLocked();
        }
        m_listener = listener;
        return m_delayed;
    });
    // Called after the host lock is released, so that the listener's own code does not hold up the
    // frames.
    if (delayed && listener) {
        listener->onPlaybackDelay();
    }
}

// ---- The script

void ZarvoPlayer::setScript(const std::shared_ptr<zarvoapi::IScript>& script) {
    CallAndWait(Rule::HostLock, [&] {
        Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::setScript()\n");
        // Null, or a script of another class, gives null here, which leaves the player without a
        // script.
        SetScript_HostLocked(std::dynamic_pointer_cast<Script>(script));
    });
}

void ZarvoPlayer::SetScript_HostLocked(std::shared_ptr<Script> script) {
    if (m_state != State::Stopped) {
        Stop_HostLocked();
    }
    // A script plays in one player at a time, since two would draw on the same theme root. If
    // player A holds the script that B is given, A is emptied first. The nested call goes no
    // deeper, because with a null script the condition never holds.
    for (const std::shared_ptr<ZarvoPlayer>& other : ZarvoPlayerList::Instance().GetPlayers()) {
        if (script && other.get() != this && other->m_script == script) {
            other->SetScript_HostLocked(nullptr);
        }
    }

    m_state = State::Stopped;
    // Undone in the reverse order of InitializeFromScript: rendering pauses, the play manager lets
    // go of the stage's root container, and only then does the stage itself go.
    m_view->PauseRendering();
    m_playManager.Clear();
    m_stage.reset();
    m_handledEvents = {};
    m_reportedLoss = false;
    m_positionMs = 0;

    m_script = std::move(script);
    m_lengthMs = m_script ? m_script->getPlaybackTimeMs() : 0;
    if (m_script) {
        InitializeFromScript();
    }
    AnswerSnapshot(nullptr);
}

void ZarvoPlayer::InitializeFromScript() {
    m_stage = ThemeStage::Create(*m_script, *m_view);
    // When the theme cannot be played, the script and its length stay set but the play manager
    // gets neither. Other methods must therefore test m_stage and not m_script, as FramesPerSecond
    // does when it answers 0.
    if (m_stage) {
        m_playManager.SetScript(m_script, m_stage->GetRootContainer(), m_view);
        // Taken from the stage, so that the play manager counts in the same frames as the film's
        // clock.
        m_playManager.setFrameToMsConverter(m_stage->GetConverter());
    }
}

RealFloat ZarvoPlayer::FramesPerSecond() const {
    return CallAndWait(Rule::HostLock, [this] { return m_stage ? m_stage->FramesPerSecond() : 0; });
}

void ZarvoPlayer::BindToEncoder(const Ref<IMediaEncoder>& encoder) {
    CallAndWait(Rule::HostLock, [&] { m_playManager.BindToEncoder(encoder); });
}

// ---- The surface

void ZarvoPlayer::setSurface(ANativeWindow* window, WindowFormat::Enum format, unsigned width, unsigned height) {
    RequestWindow(MakeRef<MediaCodecWindow>(window), format, width, height, "ZarvoPlayer::setSurface()");
}

void ZarvoPlayer::setOffscreenSurface(WindowFormat::Enum format, unsigned width, unsigned height) {
    RequestWindow(MakeRef<OffScreenWindow>(width, height), format, width, height, "ZarvoPlayer::setOffscreenSurface()");
}

void ZarvoPlayer::RequestWindow(const Ref<WindowHandle>& window, WindowFormat::Enum format, unsigned width,
                                unsigned height, const char* caller) {
    Debug::Trace(TraceLevel::Debug, "%s\n", caller);
    const DeviceFormat deviceFormat = DeviceFormatOf(format, caller);
    // Captures by value, so the window reference and the sizes stay valid even if the request runs
    // after this call has returned.
    Request([=, this] { SetWindow(window, deviceFormat, static_cast<int>(width), static_cast<int>(height)); });
}

void ZarvoPlayer::SetWindow(const Ref<WindowHandle>& window, DeviceFormat format, int width, int height) {
    CallAndWait(Rule::HostLock, [&] {
        // The viewport follows the window, while the view keeps the size that themes are made for:
        // a window of 1280 by 720 still gets a scene of 1920 by 1080.
        m_view->SetSurface(
            {.window = window, .format = format, .viewportSize = {width, height}, .viewSize = kSceneSize});
        // Must follow SetSurface, since the view tells how large the photos need be and has to
        // know its new size first.
        m_playManager.SharpenPhotos();
    });
}

void ZarvoPlayer::clearSurface() {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::clearSurface()\n");
    m_view->ReleaseSurface();
}

void ZarvoPlayer::waitRendering() {
    m_view->WaitRendering();
}

void ZarvoPlayer::HostView() {
    // The test makes repeated calls harmless: a view that is hosted already is not added again.
    if (fx::FxHost& host = fx::FxHost::Instance(); !host.IsHosted(m_view)) {
        host.AddView(m_view);
    }
}

void ZarvoPlayer::setJavaContext(jobject context) {
    m_view->SetJavaContext(ContextObject(context));
}

void ZarvoPlayer::setDeviceCachePath(const std::string& path) {
    CallAndWait(Rule::HostLock, [&] { m_view->SetDeviceCachePath(path); });
}

}
