/*
 * Puts a silent audio device and a settable clock under the engine, so that tests can tell what is
 * heard and when. Media nodes created under the name "Media" get a player whose Speaker measures
 * time by s_nowMs. The static methods move that clock, wait for the render thread, and look at the
 * playing clips through VisitHeard. The state lies in the atomics below and in the players, not in
 * the Speakers object.
 */
#include "testing/fx/Speakers.h"

#include "core/registry/ClassFactory.h"
#include "core/threads/Event.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "media/Media.h"
#include "media/MediaPlayer.h"

#include <gtest/gtest.h>

namespace morvik::test {

using namespace tilano;
using fx::FxHost;

namespace {

constexpr uint32_t kPatienceMs = 30'000;

std::atomic<int64_t> s_nowMs = 0;
std::atomic<int> s_openingMs = 0;
std::atomic<int> s_openings = 0;
std::atomic<int> s_skips = 0;
std::atomic<int> s_lines = 0;

int64_t Now() {
    return s_nowMs;
}

// Plays at the pace of the test's clock, and never runs dry.
class Speaker final : public IAudioDevice {
public:
    explicit Speaker(int breaks) : IAudioDevice(kUnbounded, 0, 0), m_breaks(breaks) { ++s_lines; }
    ~Speaker() override { Clear(); }

    bool Open(const Ref<IMediaReaderTrack>&) override { return true; }
    bool Push(const Ref<IMediaFrame>& frame) override {
        const AutoLock lock(m_mutex);
        // Only the first frame sets the clip time from which this device counts, and wakes whoever
        // waits in GetHeardTime.
        if (!m_firstTime) {
            m_firstTime = frame->GetPresentationTime();
            m_hasSound.Signal();
        }
        m_pushed += frame->GetDuration();
        return true;
    }
    // The exchange yields true just once, so a line is given back once even when Clear is called
    // again or the destructor follows.
    void Clear() override { s_lines -= m_hasLine.exchange(false); }
    bool IsFull() const override {
        const AutoLock lock(m_mutex);
        // Takes nothing until it plays, then up to about a second ahead: with 3.2 s pushed it is
        // full at position 2.0, and takes more at 2.3.
        return !m_playingSinceMs || m_pushed > GetCurrentPosition() + 1;
    }

    bool Play() override {
        const AutoLock lock(m_mutex);
        // A second Play keeps the earlier start, so the time already played in this run is not
        // lost.
        m_playingSinceMs = m_playingSinceMs.value_or(Now());
        return true;
    }
    bool Pause() override {
        const AutoLock lock(m_mutex);
        m_breaks += m_playingSinceMs ? 1 : 0;
        // Must come before the reset, as the position includes the current run: 1.5 s played
        // before, plus a run from 4000 to 4500 ms, makes 2.0.
        m_played = GetCurrentPosition();
        m_playingSinceMs.reset();
        return true;
    }
    void SetVolume(RealFloat) override {}
    RealFloat GetCurrentPosition() const override {
        // IsFull, Pause and GetHeardTime call this with the lock held, so the mutex must allow its
        // owner to lock it again.
        const AutoLock lock(m_mutex);
        return m_played + (m_playingSinceMs ? static_cast<RealFloat>(Now() - *m_playingSinceMs) / 1000 : 0);
    }
    MediaStatus GetStatus() const override { return MediaStatus::Active; }
    void Skip(RealFloat seconds) override {
        ++s_skips;
        // Falling behind by a negative amount moves the position ahead.
        FallBehind(-seconds);
    }
    void FallBehind(RealFloat seconds) {
        const AutoLock lock(m_mutex);
        m_played -= seconds;
    }

    // In seconds of the clip, while it is heard. Waits for the decoder, for which no time has passed.
    std::optional<RealFloat> GetHeardTime() const {
        AutoLock lock(m_mutex);
        if (!m_playingSinceMs) {
            return std::nullopt;
        }
        // Push needs the mutex to signal the first frame, so waiting with it held would block the
        // decoder until the patience runs out.
        lock.Unlock();
        EXPECT_TRUE(m_hasSound.Wait(kPatienceMs));
        lock.Lock();
        return m_firstTime.value_or(0) + GetCurrentPosition();
    }
    int CountBreaks() const {
        const AutoLock lock(m_mutex);
        return m_breaks;
    }

private:
    mutable Mutex m_mutex;
    ManualResetEvent m_hasSound;
    std::optional<RealFloat> m_firstTime;
    RealFloat m_pushed = 0;
    RealFloat m_played = 0;  // before it last began to play
    std::optional<int64_t> m_playingSinceMs;
    int m_breaks;
    std::atomic<bool> m_hasLine = true;
};

class PlayerOnSpeaker final : public MediaPlayer {
public:
    bool Load(const Clip& clip) override {
        if (FxHost::Instance().IsRunningOnRenderThread()) {
            ++s_openings;
            // Opening seems to take as long as SlowDown has set, because the clock jumps in the
            // middle of the frame. Loads on other threads neither count nor cost time.
            s_nowMs += s_openingMs;
        }
        return MediaPlayer::Load(clip);
    }
    void Update(RealFloat time) override {
        shownAt = time;
        MediaPlayer::Update(time);
    }

    RealFloat shownAt = 0;
    mutable Ref<Speaker> speaker;  // the newest; null before the first

protected:
    Ref<IAudioDevice> CreateAudioDevice() const override {
        // A new device takes over the count of breaks, so the number runs on when a player changes
        // its device.
        return speaker = MakeRef<Speaker>(speaker ? speaker->CountBreaks() : 0);
    }
};

class MediaOnSpeaker final : public Media {
public:
    Ref<PlayerOnSpeaker> player;

protected:
    Ref<IMediaPlayer> CreatePlayer() const override {
        // Keeps the concrete player, through which VisitHeard gets at the speaker.
        return const_cast<MediaOnSpeaker*>(this)->player = MakeRef<PlayerOnSpeaker>();
    }
};

// Returns how many there are.
template <class Visitor>
size_t VisitHeard(Visitor visit) {
    return fx::CallAndWait(fx::Rule::HostLock, [visit] {
        size_t count = 0;
        for (const Ref<Media>& media : Media::GetPlaying()) {
            const auto* node = dynamic_cast<const MediaOnSpeaker*>(media.get());
            // Passes over clips that have no device yet or whose device is paused. The host lock
            // is held throughout, also while GetHeardTime waits for a first frame.
            if (node && node->player->speaker && node->player->speaker->GetHeardTime()) {
                visit(*node);
                ++count;
            }
        }
        return count;
    });
}

}

// The clock and the line count are not reset: time does not jump back, and speakers that still
// hold a line will each take one off later.
Speakers::Speakers() {
    s_openingMs = 0;
    s_openings = 0;
    s_skips = 0;
    ClassFactory::Instance().AddType<MediaOnSpeaker>(u"Media");
    FxHost::SetClock(&Now);
}

Speakers::~Speakers() {
    ClassFactory::Instance().AddType<Media>(u"Media");
    FxHost::SetClock(&Platform::GetMonotonicMilliseconds);
}

void Speakers::DrawFrame() {
    Pass(33);
    fx::CallAndWait(fx::Rule::RenderDispatcher, [] {});  // after a frame that may have begun before
    fx::CallAndWait(fx::Rule::RenderDispatcher, [] {});
}

size_t Speakers::PlayFrames(int frames) {
    size_t heard = 0;
    for (int frame = 0; frame < frames; ++frame) {
        DrawFrame();
        // Every frame is checked for being in step, but only the count of the last is returned;
        // with no frames it is 0.
        heard = ListenInStep();
    }
    return heard;
}

void Speakers::PlayFramesLate(int frames, int milliseconds) {
    for (int frame = 0; frame < frames; ++frame) {
        VisitHeard([milliseconds](const MediaOnSpeaker& media) {
            // The delays add up: five frames at 100 ms leave the sound half a second behind, less
            // whatever Skip has made up.
            media.player->speaker->FallBehind(static_cast<RealFloat>(milliseconds) / 1000);
        });
        DrawFrame();
    }
}

// Never in the middle of a frame, however busy the machine.
void Speakers::Pass(int milliseconds) {
    const fx::AutoHostLock lock;
    s_nowMs += milliseconds;
}

void Speakers::SlowDown(int milliseconds) {
    s_openingMs = milliseconds;
}

int Speakers::CountOpenings() {
    return s_openings;
}

int Speakers::CountSkips() {
    return s_skips;
}

int Speakers::CountLines() {
    return s_lines;
}

bool Speakers::LinesComeDownTo(int count) {
    // Patience is measured in real time, since the test's clock moves 33 ms with each frame
    // however long that takes.
    const auto start = Platform::GetMonotonicMilliseconds();
    while (s_lines > count && Platform::GetMonotonicMilliseconds() - start < kPatienceMs) {
        DrawFrame();
    }
    return s_lines <= count;
}

std::map<const Media*, Speakers::Heard> Speakers::ListenToEach() {
    std::map<const Media*, Heard> heard;
    VisitHeard([&heard](const MediaOnSpeaker& media) {
        const Speaker& speaker = *media.player->speaker;
        // The key is a bare pointer that does not keep the clip alive; it serves to tell clips
        // apart between calls.
        heard[&media] = {speaker.GetHeardTime().value_or(0), speaker.CountBreaks()};
    });
    return heard;
}

size_t Speakers::Listen() {
    return VisitHeard([](const MediaOnSpeaker&) {});
}

size_t Speakers::ListenInStep() {
    return VisitHeard([](const MediaOnSpeaker& media) {
        constexpr float kInStep = 0.05f;
        const RealFloat heardAt = media.player->speaker->GetHeardTime().value_or(0);
        // Compares with the time last given to the player's Update: sound at 1.04 s for pictures
        // at 1.00 passes, 1.06 fails. The other clips are still checked after a failure.
        EXPECT_NEAR(heardAt, media.player->shownAt, kInStep) << media.GetPath().ToStdString();
    });
}

}
