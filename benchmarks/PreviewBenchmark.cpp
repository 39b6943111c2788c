// A player in every theme on a 720p screen, at the host's own pace: it is to show 30 frames a second. Then how long
// somebody waits who pauses a 4K video and plays it on.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "highlight/api/IPlayer.h"
#include "highlight/theme/BuiltInThemes.h"
#include "highlight/theme/ThemeManager.h"
#include "host/FxHost.h"
#include "testing/BuildPaths.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"
#include "testing/TestWindow.h"
#include "testing/engine/Clips.h"
#include "testing/highlight/Generators.h"
#include "testing/highlight/HighlightItems.h"
#include "testing/highlight/RunningSession.h"
#include "testing/java/Jvm.h"

#include <chrono>
#include <cstring>
#include <thread>

using namespace morvik;
using namespace std::chrono_literals;

namespace {

using bench::kFilmHeight;
using bench::kFilmWidth;
constexpr std::chrono::seconds kPatience(10);

std::shared_ptr<zarvoapi::IScript> MakeScript(const std::shared_ptr<zarvoapi::IThemeManager>& themes,
                                              const std::string& theme) {
    zarvoapi::MediaList media;
    for (const auto& photo : bench::NaturePhotos(8)) {
        media.push_back(test::Photo(photo));
    }
    return test::MakeGenerator(themes, theme, media)->renderToScript();
}

// Returns when the film shows.
std::shared_ptr<zarvoapi::IPlayer> Play(const std::shared_ptr<zarvoapi::IScript>& script,
                                        const test::TestWindow& window) {
    auto player = zarvoapi::IPlayer::New();
    ANativeWindow_acquire(window.Window());
    player->setSurface(window.Window(), zarvoapi::WindowFormat::RGB888, kFilmWidth, kFilmHeight);
    player->setScript(script);
    player->startPlayback();
    window.Screen().WaitForFrames(1, kPatience);
    return player;
}

// Over the first few photos and the transitions between them. A mean would hide a stall.
int64_t CountFramesOfWorstSecond(const std::shared_ptr<zarvoapi::IScript>& script) {
    constexpr std::chrono::seconds kWatched(10);
    const test::TestWindow window(kFilmWidth, kFilmHeight);
    const auto player = Play(script, window);

    const auto start = std::chrono::steady_clock::now();
    int64_t fewest = bench::kFilmFps;
    for (std::chrono::seconds watched(1); watched <= kWatched; ++watched) {
        const int64_t before = window.Screen().FrameCount();
        std::this_thread::sleep_until(start + watched);
        fewest = std::min(fewest, window.Screen().FrameCount() - before);
    }
    return fewest;
}

// A second with a camera's grain, again and again: coding 4K takes long.
std::string MakeVideo(const test::TemporaryFolder& folder, int seconds) {
    const std::string second = folder / "second.mp4";
    test::RunFfmpeg({"-f", "lavfi", "-i", "testsrc2=rate=30:size=3840x2160"},
                    "-frames 30 -vf noise=alls=12:allf=t -g 30 -preset veryfast -b:v 45M -maxrate 45M -bufsize 45M",
                    second);
    const std::string video = folder / "4k.mp4";
    test::RunFfmpeg({"-stream_loop", std::to_string(seconds - 1), "-i", second}, "-c copy", video);
    return video;
}

// For how long the film shows the same picture at most, in the second after it is played on.
double SecondsOfStandstill(zarvoapi::IPlayer& player, const platform::Screen& screen, std::chrono::milliseconds pause) {
    using Clock = std::chrono::steady_clock;
    player.pausePlayback();
    std::this_thread::sleep_for(pause);
    int64_t frame = screen.FrameCount();
    auto shown = screen.Newest().pixels;

    const auto start = Clock::now();
    player.startPlayback();
    Clock::duration longest{};
    for (auto changed = start; changed < start + 1s;) {
        bench::Require(screen.WaitForFrames(++frame, kPatience), "a film that goes on");
        const auto pixels = screen.Newest().pixels;
        if (std::memcmp(pixels->Data(), shown->Data(), pixels->ByteCount()) != 0) {
            const auto now = Clock::now();
            longest = std::max(longest, now - changed);
            changed = now;
            shown = pixels;
        }
    }
    return std::chrono::duration<double>(longest).count();
}

void ComparePauses(const std::shared_ptr<zarvoapi::IThemeManager>& themes) {
    constexpr int kVideoSeconds = 60;
    constexpr double kGoal = 1.5;
    const test::TemporaryFolder folder;
    const auto generator =
        test::MakeGenerator(themes, "zero", {test::Video(kVideoSeconds * 1000, MakeVideo(folder, kVideoSeconds))});
    generator->setUseFullVideo(true);
    const test::TestWindow window(kFilmWidth, kFilmHeight);
    const auto player = Play(generator->renderToScript(), window);
    const auto standstillAfter = [&](std::chrono::milliseconds pause) {
        return SecondsOfStandstill(*player, window.Screen(), pause);
    };
    bench::Report("4K: how long the picture stands after a pause of 3 s / of 0.5 s",
                  bench::MedianOf([&] { return standstillAfter(3s) / standstillAfter(500ms); }), kGoal);
}

}

int main() {
    constexpr double kGoal = 1;  // a frame at the edge of a second may be counted in the next
    const test::CapturedTraces traces;
    jni::VM::Set(test::StartUncheckedJvm());
    const test::RunningSession session(test::RunningHost::Graphics::Real);
    session->ResumeRendering();
    const auto themes = std::make_shared<zarvo::ThemeManager>(test::BuiltInContent().string());
    for (const std::string theme : zarvo::kBuiltInThemeFolders) {
        const int64_t missing = bench::kFilmFps - CountFramesOfWorstSecond(MakeScript(themes, theme));
        bench::Report("of 30 frames, those missing in the worst second of \"" + theme + "\"", missing, kGoal);
    }
    ComparePauses(themes);
}
