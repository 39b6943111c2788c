// A player in every theme on a 720p screen, at the host's own pace: it is to show 30 frames a second.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "highlight/api/IPlayer.h"
#include "highlight/theme/BuiltInThemes.h"
#include "highlight/theme/ThemeManager.h"
#include "host/FxHost.h"
#include "testing/BuildPaths.h"
#include "testing/CapturedTraces.h"
#include "testing/TestWindow.h"
#include "testing/highlight/Generators.h"
#include "testing/highlight/HighlightItems.h"
#include "testing/highlight/RunningSession.h"
#include "testing/java/Jvm.h"

#include <thread>

using namespace morvik;

namespace {

using bench::kFilmHeight;
using bench::kFilmWidth;

std::shared_ptr<zarvoapi::IScript> MakeScript(const std::shared_ptr<zarvoapi::IThemeManager>& themes,
                                              const std::string& theme) {
    zarvoapi::MediaList media;
    for (const auto& photo : bench::NaturePhotos(8)) {
        media.push_back(test::Photo(photo));
    }
    return test::MakeGenerator(themes, theme, media)->renderToScript();
}

// Over the first few photos and the transitions between them. A mean would hide a stall.
int64_t CountFramesOfWorstSecond(const std::shared_ptr<zarvoapi::IScript>& script) {
    constexpr std::chrono::seconds kWatched(10);
    const test::TestWindow window(kFilmWidth, kFilmHeight);
    const auto player = zarvoapi::IPlayer::New();
    ANativeWindow_acquire(window.Window());
    player->setSurface(window.Window(), zarvoapi::WindowFormat::RGB888, kFilmWidth, kFilmHeight);
    player->setScript(script);
    player->startPlayback();
    window.Screen().WaitForFrames(1, kWatched);

    const auto start = std::chrono::steady_clock::now();
    int64_t fewest = bench::kFilmFps;
    for (std::chrono::seconds watched(1); watched <= kWatched; ++watched) {
        const int64_t before = window.Screen().FrameCount();
        std::this_thread::sleep_until(start + watched);
        fewest = std::min(fewest, window.Screen().FrameCount() - before);
    }
    return fewest;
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
}
