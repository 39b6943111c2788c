// A player in every theme on a 720p screen, at the host's own pace: it is to show 30 frames a second.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "highlight/api/IGenerator.h"
#include "highlight/api/IPlayer.h"
#include "highlight/theme/BuiltInThemes.h"
#include "highlight/theme/ThemeManager.h"
#include "host/FxHost.h"
#include "testing/BuildPaths.h"
#include "testing/CapturedTraces.h"
#include "testing/TestWindow.h"
#include "testing/highlight/HighlightItems.h"
#include "testing/highlight/RunningSession.h"
#include "testing/java/Jvm.h"

#include <thread>

using namespace morvik;

namespace {

constexpr int kWidth = 1280;
constexpr int kHeight = 720;

std::shared_ptr<zarvoapi::IScript> MakeScript(const std::shared_ptr<zarvoapi::IThemeManager>& themes,
                                              const std::string& theme) {
    zarvoapi::MediaList media;
    for (const auto& photo : bench::NaturePhotos(8)) {
        media.push_back(test::Photo(photo));
    }
    const auto generator = zarvoapi::IGenerator::New(themes);
    generator->useTheme(themes->findTheme("brevan:theme:" + theme));
    generator->setMediaList(media);
    return generator->renderToScript();
}

// Over the first few photos and the transitions between them.
double MeasureFramesPerSecond(const std::shared_ptr<zarvoapi::IScript>& script) {
    constexpr std::chrono::seconds kWatched(5);
    const test::TestWindow window(kWidth, kHeight);
    const auto player = zarvoapi::IPlayer::New();
    ANativeWindow_acquire(window.Window());
    player->setSurface(window.Window(), zarvoapi::WindowFormat::RGB888, kWidth, kHeight);
    player->setScript(script);
    player->startPlayback();
    window.Screen().WaitForFrames(1, kWatched);

    const int64_t before = window.Screen().FrameCount();
    std::this_thread::sleep_for(kWatched);
    return static_cast<double>(window.Screen().FrameCount() - before) / kWatched.count();
}

}

int main() {
    constexpr double kGoal = 1;  // a frame at the edge of the watched time may go uncounted
    const test::CapturedTraces traces;
    jni::VM::Set(test::StartUncheckedJvm());
    const test::RunningSession session(test::RunningHost::Graphics::Real);
    session->ResumeRendering();
    const auto themes = std::make_shared<zarvo::ThemeManager>(test::BuiltInContent().string());
    for (const std::string theme : zarvo::kBuiltInThemeFolders) {
        const double framesPerSecond = MeasureFramesPerSecond(MakeScript(themes, theme));
        const double droppedPercent = std::max(100 * (1 - framesPerSecond / bench::kFilmFps), 0.0);
        bench::Report("of 30 frames a second in \"" + theme + "\", % not shown", droppedPercent, kGoal);
    }
}
