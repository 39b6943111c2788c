// What an authoring tool asks of the host.

#include "graphics/GraphicsDevice.h"
#include "host/FxHost.h"
#include "scene/Camera.h"
#include "testing/TestWindow.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;

// Draws white squares into one window and reads the highlight from their pixels. A square counts
// as highlighted when it is no longer white, so the tests do not depend on the colour of the tint.
class ToolCalls : public ::testing::Test {
protected:
    // A scene of one white square of 8 pixels, at the top of the window.
    Ref<FxScene> ShowSquareAt(int left) {
        const Ref<Timeline> root = MakeScene(320, 240);
        AddSprite(*root, {left, 0, left + 8, 8}, colors::kWhite);
        const Ref<FxScene> scene = files.Load(*root);
        view->AddChild(scene);
        // Draws the square without letting time pass, so that its pixels can be read as soon as
        // this returns.
        host.Step(0);
        return scene;
    }

    static const Node* SquareOf(const FxScene& scene) { return scene.GetNode()->GetChildren()[0]; }
    bool IsTintedAt(int left) const { return window.PixelAt(left + 4, 4) != colors::kWhite; }

    // On a busy machine the frame that it waits for may come too late.
    void Highlight(const Node* node) {
        host->SetHighlightedNode(node);
        host.Step(0);
    }

    // Declared first and so destroyed last, after the view and the window that it draws into.
    RunningHost host{RunningHost::Graphics::Real};
    TestWindow window{320, 240};
    SceneFolder files;
    Ref<FxView> view = host.AddView(window);
};

TEST_F(ToolCalls, aPointOfTheWindowIsFoundAgainAtAnyDepth) {
    constexpr Vector2 kPoint{40, 30};
    AutoHostLock lock;
    const Camera* camera = host->GetGraphicsDevice()->GetActiveCamera();

    for (const RealFloat depth : {-150.0f, -2000.0f}) {
        const Vector3 inScene = host->ProjectToZDepth(kPoint, camera, depth, {1, 1, 1});
        const Vector2 inWindow = host->ProjectCoordinate(Matrix4::Identity, {inScene.x, inScene.y, inScene.z, 1});

        // The depth counts from the camera and not from the origin of the scene: for -150 the
        // point must lie at the camera's z less 150.
        EXPECT_NEAR(inScene.z, camera->Position.Value().z + depth, 0.1);
        EXPECT_NEAR(inWindow.x, kPoint.x, 0.1);
        EXPECT_NEAR(inWindow.y, kPoint.y, 0.1);
    }
}

TEST_F(ToolCalls, theHighlightMovesFromNodeToNodeAndOutlivesOne) {
    Ref<FxScene> first = ShowSquareAt(0);
    const Ref<FxScene> second = ShowSquareAt(20);

    Highlight(SquareOf(*second));
    EXPECT_TRUE(!IsTintedAt(0) && IsTintedAt(20));
    Highlight(SquareOf(*first));
    EXPECT_TRUE(IsTintedAt(0) && !IsTintedAt(20));

    // The test's last reference goes at the end of this statement, while the square in it is still
    // highlighted. A frame is drawn in that state before the highlight moves on to the other
    // scene.
    std::exchange(first, nullptr)->DestroyScene();
    host.Step(0);
    Highlight(SquareOf(*second));
    EXPECT_TRUE(IsTintedAt(20));
    Highlight(nullptr);
    EXPECT_FALSE(IsTintedAt(20));
}

}
}
