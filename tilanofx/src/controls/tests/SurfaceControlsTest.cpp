// What streaming and video textures do without Java. Their pictures are tested in ControlNativesTest.cpp.

#include "controls/FxStreamingTexture.h"
#include "controls/FxVideoTexture.h"

#include "scene/properties/Keyframes.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx::controls {
namespace {

using namespace test;
using namespace tilano;

// The sprite covers 20 by 10 while its picture has only 2 by 2 pixels, so a size that a control
// reports shows which of the two it came from.
class SurfaceControls : public SceneTest {
protected:
    template <class Control>
    Ref<Control> ShowOn(Node& node) {
        ControlInformation::AddTo(node, Control::GetTypeIdStatic(), u"Surface");
        return Show(*root)->GetDescendant<Control>(u"Surface");
    }

    const Ref<Sprite> sprite = AddSprite(*root, {0, 0, 20, 10}, MakeQuadrants(2, 2));
};

TEST_F(SurfaceControls, placingAStreamingTextureEndsItsAnimation) {
    // The keys keep y at 0 for the whole animation. A y of 2 at frame 5 can therefore only be what
    // SetPosition left, and shows that the keys no longer act.
    Animate(sprite->Position, {{0, Vector3{0, 0, 0}}, {10, Vector3{10, 0, 0}}});
    const auto streaming = ShowOn<FxStreamingTexture>(*sprite);
    streaming->SetPosition({1, 2, 0});
    streaming->SetSize({30, 40});
    streaming->GetScene()->SetFrame(5);
    StepFrames(2);

    EXPECT_EQ(streaming->GetPosition(), (Vector3{1, 2, 0}));
    EXPECT_EQ(streaming->GetSize(), (SizeF{30, 40}));
}

TEST_F(SurfaceControls, aVideoTextureStartsEmptyAndAgainAfterAReset) {
    const auto video = ShowOn<FxVideoTexture>(*sprite);
    const Ref<Texture> first = video->GetTexture();
    EXPECT_EQ(first->GetDimensions(), (SizeI{20, 10}));
    EXPECT_EQ(video->GetTexture(), first);
    EXPECT_FALSE(video->ReleaseSurfaceTexture());

    // While `first` holds the old texture, a new one cannot be placed at the same address and pass
    // for it in the comparison.
    CallAndWait(Rule::HostLock, [&] { video->Reset(); });
    EXPECT_NE(video->GetTexture(), first);
}

TEST_F(SurfaceControls, askingForAVideoSurfaceEndsEvenWhenNoFrameComes) {
    const auto video = ShowOn<FxVideoTexture>(*sprite);
    // The request is made without a StepFrames beside it, so the call has to give up by itself and
    // answer with nothing.
    EXPECT_FALSE(video->GetSurfaceTexture().IsSet());

    // A request that was still pending could be served by this frame and would then leave a
    // texture on the sprite.
    StepFrames(1);
    EXPECT_FALSE(tilano_cast<Sprite>(video->GetNode())->GetTexture()) << "the request was withdrawn";
}

TEST_F(SurfaceControls, onANodeThatIsNoSpriteTheyAnswerNull) {
    AddControl<FxStreamingTexture>(root, u"Streaming");
    AddControl<FxVideoTexture>(root, u"Video");
    const Ref<FxScene> scene = Show(*root);
    const auto streaming = scene->GetDescendant<FxStreamingTexture>(u"Streaming");
    const auto video = scene->GetDescendant<FxVideoTexture>(u"Video");

    // Neither call gives a result to check: on the root, which is no sprite, they only have to
    // return.
    streaming->SetSize({1, 1});
    streaming->ReleaseSurfaceTexture();
    EXPECT_FALSE(streaming->GetSurfaceTexture().IsSet());
    EXPECT_FALSE(streaming->GetBackbuffer().IsSet());
    EXPECT_FALSE(video->GetTexture());
    EXPECT_FALSE(video->ReleaseSurfaceTexture());
}

}
}
