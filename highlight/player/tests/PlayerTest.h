#pragma once

#include "highlight/api/IGenerator.h"
#include "highlight/player/ZarvoPlayer.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"
#include "testing/TestWindow.h"
#include "testing/engine/Clips.h"
#include "testing/highlight/HighlightItems.h"
#include "testing/highlight/RunningSession.h"

namespace morvik::zarvo {

// Writes down what it hears, times aside. Read it when the host has settled.
struct RecordingListener final : zarvoapi::IPlayerListener {
    void onComplete() override { Hear("complete"); }
    void onTimeUpdate(long timeMs) override { times.push_back(timeMs); }
    void onError(const std::string& message) override { Hear("error(" + message + ")"); }
    void onPlaybackStarted() override { Hear("started"); }
    void onPlaybackDelay() override { Hear("delay"); }
    void onPlaybackDelayResolved() override { Hear("resolved"); }

    void Hear(const std::string& what) {
        heard += (heard.empty() ? "" : " ") + what;
        react(what);
    }

    std::string heard;
    std::vector<long> times;
    function<void(const std::string&)> react;
};

// Takes the speaker's place. With it, videos also wait for each of their pictures.
class ListeningEncoder final : public tilano::IMediaEncoder {
public:
    // Of the tracks that are playing, in the order in which they started.
    std::vector<RealFloat> Volumes() const;

    Ref<tilano::IMediaEncoderSource> AttachAudioSource(const Ref<tilano::IMediaReaderTrack>& track) override;
    void DetachAudioSource(const Ref<tilano::IMediaEncoderSource>& source) override;

    bool Create(const String&, const EncoderSettings&) override { return false; }
    Ref<tilano::WindowHandle> GetWindow(int, int) override { return nullptr; }
    bool Finalize() override { return false; }

private:
    struct Source final : tilano::IMediaEncoderSource {
        void SetVolume(RealFloat value) override { volume = value; }
        RealFloat volume = 0;
    };

    std::vector<Ref<Source>> m_sources;
};

// A player on a small window of a stepped host, with the built-in themes.
class PlayerTest : public test::BridgeTest {
protected:
    static constexpr int kWidth = 192;
    static constexpr int kHeight = 108;

    // Red and green above, blue and white below.
    std::shared_ptr<test::MediaItem> Photo(const std::string& name, int width = 320, int height = 180);
    // Each frame's colour tells its number. It has a sound.
    std::shared_ptr<test::MediaItem> Video(const std::string& name, int frames);

    std::shared_ptr<zarvoapi::IGenerator> MakeGenerator(const std::string& theme, const zarvoapi::MediaList& media);
    // Gives the player a script of these.
    void Load(const std::string& theme, const zarvoapi::MediaList& media);
    void Load(const std::shared_ptr<zarvoapi::IScript>& rendered);
    void Show(ZarvoPlayer& shown, const test::TestWindow& on) const;

    // Both have the frame drawn at which the player then stands.
    void Start();
    void Seek(uint32_t timeMs);
    // Of a thirtieth of a second.
    static void StepFrames(int frames) { test::RunningHost::Step(1.0f / 30, frames); }

    int FrameOfVideo() const { return test::FrameNumberOf(window.PixelAt(kWidth / 2, kHeight / 2)); }
    bool IsBlank() const { return window.PixelAt(kWidth / 4, kHeight / 4) >> 8 == 0; }

    void SetUp() override;

    test::CapturedTraces traces;
    test::RunningSession host{test::RunningHost::Graphics::Real};
    test::TemporaryFolder folder;
    test::TestWindow window{kWidth, kHeight};
    const Ref<ListeningEncoder> encoder = MakeRef<ListeningEncoder>();
    const std::shared_ptr<RecordingListener> listener = std::make_shared<RecordingListener>();
    std::shared_ptr<zarvoapi::IThemeManager> themes;
    std::shared_ptr<Script> script;
    const std::shared_ptr<ZarvoContext> context = ZarvoContext::New();
    std::shared_ptr<ZarvoPlayer> player = ZarvoPlayer::New(/*forExport=*/false, context);
};

}
