/*
 * Prepares content, a texture library and a scene as files, and has Java checks use them in a host
 * of their own. The constructor passes the paths on as Java properties, so they are set before a
 * test calls RunJUnit. Each test runs one method of SceneLayerChecks.
 */
#include "content/LibraryManager.h"
#include "controls/FxDynamicImage.h"
#include "drawables/effects/GaussianBlurEffect.h"
#include "graphics/TextureLibrary.h"
#include "host/FxHost.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/Labels.h"
#include "testing/highlight/SmallContentRoot.h"

namespace morvik {
namespace {

using namespace test;
using namespace tilano;
using fx::controls::FxDynamicImage;

// 20 pixels wide and high, in a row below the label.
Ref<Sprite> AddSquare(Node& parent, int left, uint32_t color) {
    // With left at 0, 30, 60 and 90 the squares cover 0 to 20, 30 to 50, 60 to 80 and 90 to 110,
    // which leaves gaps of 10 pixels.
    return AddSprite(parent, {left, 50, left + 20, 70}, MakePlainTexture(20, 20, color));
}

// The files of SceneLayerChecks.java, which starts the host by what it does.
class SceneLayer : public BridgeTest {
protected:
    SceneLayer() {
        const RunningHost host;
        WriteSmallContentRoot(content);
        SetJavaProperty("content.folder", content.Path());

        const Ref<Timeline> root = AddTimeline(nullptr, u"Root");
        const Ref<Timeline> stage = AddControl<fx::FxTimelineControl>(root, u"Stage");
        AddSquare(*stage, 60, 0xffff00ff);
        SetJavaProperty("library.file", files.Save(*MakeScene(1, 1)).ToStdString());
        // Stands between the two saves: what the library held for library.file is gone from it
        // before scene.file is written.
        LibraryManager::Instance().GetCurrentTextureLibrary().Clear();

        AddLabel(*stage, u"Label", Blocks(2));
        AddEffect<GaussianBlurEffect>(*AddSquare(*stage, 0, colors::kGreen),
                                      [](GaussianBlurEffect& blur) { blur.BlurDiameter = 4; });
        AddSquare(*stage, 30, colors::kBlue)->AntiAliased = true;
        const Ref<Timeline> picture = AddControl<FxDynamicImage>(stage, u"Picture", {{u"Image Stub Name", u"Stub"}});
        picture->Markers.Set({{u"unloaded_intro", 0, 2}});
        // The name repeats the value of "Image Stub Name" above; change both together.
        AddSquare(*picture, 90, colors::kWhite)->Name = u"Stub";
        SetJavaProperty("scene.file", files.Save(*root).ToStdString());
    }
    // The body runs before the members are destroyed, so the host ends while its files still
    // exist.
    ~SceneLayer() override { fx::FxHost::Shutdown(); }

    const TemporaryFolder content;
    SceneFolder files;
};

TEST_F(SceneLayer, isThereForTheApplicationWhileTheLastHighlightObjectEnds) {
    EXPECT_TRUE(
        RunJUnit("com.korvi.brevan.engine.SceneLayerChecks", "whatIsMadeWhileTheLastHighlightObjectEndsIsWhole"));
}

TEST_F(SceneLayer, keepsWhatTheApplicationHasMade) {
    EXPECT_TRUE(RunJUnit("com.korvi.brevan.engine.SceneLayerChecks", "whatWasMadeBeforeShowsAfterwards"));
}

}
}
