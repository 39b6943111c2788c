/*
 * Gives the playback tests a player on a test window, together with media, scripts and short ways
 * to start and seek. SetUp has to run first, because MakeGenerator needs the themes it loads and
 * the player gets its listener, encoder and surface there. A test then calls Load, and after it
 * Start or Seek, which step the host by no frames to have the picture drawn.
 */
#include "highlight/player/tests/PlayerTest.h"

#include "testing/BuildPaths.h"
#include "testing/highlight/Generators.h"
#include "testing/java/Bitmaps.h"

namespace morvik::zarvo {

std::vector<RealFloat> ListeningEncoder::Volumes() const {
    const fx::AutoHostLock lock;
    std::vector<RealFloat> volumes;
    for (const Ref<Source>& source : m_sources) {
        volumes.push_back(source->volume);
    }
    return volumes;
}

Ref<tilano::IMediaEncoderSource> ListeningEncoder::AttachAudioSource(const Ref<tilano::IMediaReaderTrack>&) {
    // The list keeps its own reference, so Volumes can read what the player later sets on the
    // source it was given.
    return m_sources.emplace_back(MakeRef<Source>());
}

void ListeningEncoder::DetachAudioSource(const Ref<tilano::IMediaEncoderSource>& source) {
    std::erase(m_sources, source);
}

void PlayerTest::SetUp() {
    themes = zarvoapi::IThemeManager::New(test::BuiltInContent().string());
    player->setPlayerListener(listener);
    player->BindToEncoder(encoder);
    Show(*player, window);
}

std::shared_ptr<test::MediaItem> PlayerTest::Photo(const std::string& name, int width, int height) {
    test::WritePhoto(folder / name, width, height, /*orientation=*/1);
    const auto photo = test::Photo(folder / name);
    // A square picture counts as landscape, since only a width below the height makes a portrait.
    photo->format = width < height ? zarvoapi::MediaItemFormat::PORTRAIT : zarvoapi::MediaItemFormat::LANDSCAPE;
    return photo;
}

std::shared_ptr<test::MediaItem> PlayerTest::Video(const std::string& name, int frames) {
    // Dividing by 30.0 keeps the fraction: 45 frames get 1.5 seconds of sound.
    const test::ClipRecipe clip{.frames = frames, .width = 64, .height = 36, .sound = test::Tone(440, frames / 30.0)};
    return test::Video(frames * 1000 / clip.fps, clip.Make(folder / name));
}

std::shared_ptr<zarvoapi::IGenerator> PlayerTest::MakeGenerator(const std::string& theme,
                                                                const zarvoapi::MediaList& media) {
    return test::MakeGenerator(themes, theme, media);
}

void PlayerTest::Load(const std::string& theme, const zarvoapi::MediaList& media) {
    Load(MakeGenerator(theme, media)->renderToScript());
}

void PlayerTest::Load(const std::shared_ptr<zarvoapi::IScript>& rendered) {
    script = std::static_pointer_cast<Script>(rendered);
    player->setScript(script);
    // Drops what was traced while the script was made and set, so a test sees only what follows.
    traces.Clear();
}

void PlayerTest::Show(ZarvoPlayer& shown, const test::TestWindow& on) const {
    ANativeWindow_acquire(on.Window());
    shown.setSurface(on.Window(), zarvoapi::WindowFormat::RGB888, ANativeWindow_getWidth(on.Window()),
                     ANativeWindow_getHeight(on.Window()));
}

void PlayerTest::Start() {
    player->startPlayback();
    host.Step(0);
}

void PlayerTest::Seek(uint32_t timeMs) {
    player->seekToTimeMs(timeMs);
    host.Step(0);
}

}
