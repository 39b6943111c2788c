// A script of 100 items, with the theme's scenes loaded already, against one frame that shows a photo.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "highlight/generator/GeneratorCore.h"
#include "highlight/theme/ThemeManager.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"
#include "testing/highlight/HighlightItems.h"
#include "testing/highlight/RunningSession.h"
#include "testing/highlight/SmallContentRoot.h"

#include <GLES2/gl2.h>

namespace {

using namespace morvik;
using namespace morvik::zarvo;

using bench::kFilmHeight;
using bench::kFilmWidth;

Ref<fx::FxScene> LoadPhotoScene(test::SceneFolder& files) {
    const fx::AutoHostLock lock;
    // Seeded by default, so the photo has the same pixels in every run.
    std::mt19937 noise;
    const auto scene = test::MakeScene(kFilmWidth, kFilmHeight);
    const auto photo =
        test::MakeTexture(kFilmWidth, kFilmHeight, [&](int, int) { return noise() | test::colors::kBlack; });
    test::AddSprite(*scene, {0, 0, kFilmWidth, kFilmHeight}, photo);
    return files.Load(*scene);
}

// Waits for glFinish on the render thread, so that the time covers the work of GL and not just the
// queuing of its commands.
void DrawFrame() {
    fx::FxHost::Instance().StepRendering(1 / BrevanRules::BrevanFramesPerSecond);
    fx::CallAndWait(fx::Rule::RenderThread, [] { glFinish(); });
}

}

int main() {
    constexpr double kGoal = 1;
    constexpr size_t kPiecesOfEachKind = 8;

    test::CapturedTraces traces;
    const test::RunningSession session(test::RunningHost::Graphics::Real);
    const test::TemporaryFolder root;
    test::WriteSmallContentRoot(root);
    const auto themes = std::make_shared<ThemeManager>(root.Path().string());
    const HighlightInfo info{.musicItem = themes->getMusic(0), .theme = themes->getThemes().back()};

    test::Segment segment("Segment");
    test::Transition transition("Transition", 6, 6);
    // Each list holds the same pointer eight times. The lists do not own the pieces, so segment
    // and transition have to outlive every call of generate.
    const GeneratorCore::ThemeElements elements{std::vector<ISegment*>(kPiecesOfEachKind, &segment),
                                                std::vector<ITransition*>(kPiecesOfEachKind, &transition)};
    std::mt19937 random;
    const zarvoapi::MediaList media = test::RandomMedia(100, random);
    const auto generate = [&] {
        // A new RandomGenerator from the same number in each call keeps the calls comparable: none
        // goes on from where the last one left the generator.
        GeneratorCore(media, RandomGenerator(1), info, themes, {.randomizeVideoStart = true}).composeScript(elements);
        // The traces would otherwise pile up over the many calls of a measurement.
        traces.Clear();
    };

    test::SceneFolder files;
    const Ref<fx::FxView> view = session.AddView(kFilmWidth, kFilmHeight);
    // The view has to hold the photo before the comparison starts, because DrawFrame only steps
    // the host and names no view itself.
    view->AddChild(LoadPhotoScene(files));
    // A script that takes 12 ms against a frame of 16 ms gives 0.75 and meets the goal of 1.
    bench::CompareWithYardstick("a script of 100 items / a 720p frame of one photo", kGoal, generate, DrawFrame);
}
