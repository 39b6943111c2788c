/*
 * Puts a text label into a scene, draws it to a test window and reads single pixels to tell what
 * the label shows. A test gets its label from Show, changes it, and calls ShowLayouts before it
 * looks at the picture. The text starts at x = 40 and a block is 15 wide, so x = 47, 62 and 77 lie
 * in the first, second and third block. Fades are moved on with host.Step, so the brightness
 * halfway through one can be computed.
 */
#include "controls/FxTextLabel.h"

#include "graphics/GraphicsDevice.h"
#include "scene/properties/Keyframes.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/Labels.h"
#include "testing/java/JavaPackage.h"
#include "text/rich/RichTextImage.h"

namespace morvik::fx::controls {
namespace {

using namespace test;
using namespace test::colors;
using namespace tilano;

using TextLabel = LabelTest;

TEST_F(TextLabel, showsItsSceneFilesTextAndThenWhatItIsGiven) {
    const auto label = Show(Blocks(2));
    EXPECT_EQ(label->GetString(), Blocks(2));
    EXPECT_EQ(label->GetBaseFontSize(), 20);
    EXPECT_NEAR(label->GetSize().width, 2 * kBlockWidth, 1);
    EXPECT_EQ(BrightnessAt(62), 255);
    EXPECT_EQ(BrightnessAt(77), 0);

    label->SetContent(Sequence({Plain(Blocks(2)), Span(Colored({0, 0, 1, 1}), Plain(Blocks(1)))}));
    ShowLayouts();
    EXPECT_EQ(label->GetString(), Blocks(3));
    EXPECT_TRUE(window.Newest().Shows(62, 22, kWhite));
    EXPECT_TRUE(window.Newest().Shows(77, 22, kBlue));

    label->SetContent(nullptr);
    ShowLayouts();
    EXPECT_EQ(BrightnessAt(62), 0);
}

TEST_F(TextLabel, tellsOfEachLayoutAndEqualTextMakesNone) {
    const auto label = Show(Blocks(1));
    // Both listeners write into one string, so it records their order as well as their number:
    // first the size in blocks, then a mark for the right label.
    std::string heard;
    MessageCallbackListener<SizeF> onSize(
        [&](const auto& message) { heard += std::to_string(std::lround(message.payload.width / kBlockWidth)); });
    MessageCallbackListener<FxTextLabel::LayoutChangedParameters> onChange(
        [&](const auto& message) { heard += message.payload.label == label ? "! " : "? "; });
    label->GetLayoutChangedSource().Bind(&onChange);
    label->GetLayoutSizeSource().Bind(&onSize);

    // Only the first 2 and the 3 are new. A repeated string, and content that equals the string
    // just set, must add nothing, which leaves "2! 3! ".
    for (const int blocks : {2, 2, 3}) {
        label->SetString(Blocks(blocks));
        ShowLayouts();
        label->SetContent(Plain(Blocks(blocks)));
        ShowLayouts();
    }
    EXPECT_EQ(heard, "2! 3! ");
}

TEST_F(TextLabel, aListenerMayDestroyTheScene) {
    // A plain pointer, so that the test does not keep the label alive. It must not be used once
    // the listener has run.
    FxTextLabel* label = Show(Blocks(1), {{u"Marquee", u"1"}});
    // std::exchange takes away the fixture's own reference too, so that the scene can go while the
    // message is still being delivered.
    MessageCallbackListener<SizeF> listener([&](const auto&) { view->RemoveChild(std::exchange(scene, nullptr)); });
    label->GetLayoutSizeSource().Bind(&listener);

    label->SetString(Blocks(20));
    ShowLayouts();
    EXPECT_EQ(view->GetChildCount(), 0u);
}

// Six blocks fit the box.
TEST_F(TextLabel, aNewEllipsisOrFadingEdgeShowsAtOnceAndResetTakesItBack) {
    const auto label = Show(Blocks(10));
    const Picture cut = window.Newest();
    EXPECT_EQ(BrightnessAt(122), 255);

    // The ellipsis needs room: the sixth block, at 122, gives way to it, while the fifth, at 107,
    // stays.
    label->SetEllipsize(TextEllipsis::Character);
    ShowLayouts();
    EXPECT_EQ(BrightnessAt(122), 0);
    EXPECT_EQ(BrightnessAt(107), 255);

    label->SetEllipsize(TextEllipsis::CutCharacter);
    label->SetFadeout(TextFadingDirection::Right, 1);
    ShowLayouts();
    EXPECT_EQ(BrightnessAt(47), 255);
    EXPECT_LT(BrightnessAt(127), 200);
    EXPECT_GT(BrightnessAt(127), 0);

    // Text, ellipsis and fading edge all differ from the scene file by now, so the reset has to
    // take back each of them.
    label->SetEllipsize(TextEllipsis::Word);
    label->SetString(u"Other words");
    CallAndWait(Rule::HostLock, [&] { scene->Reset(); });
    ShowLayouts();
    EXPECT_TRUE(window.Newest().Matches(cut));
}

TEST_F(TextLabel, fadesInAfterTheChangesThatItsAttributesName) {
    // A fade needs Animate OnChange, and with Animate Async Only also a change that comes from
    // outside the render thread.
    struct Case {
        const char* what;
        String onChange, asyncOnly;
        bool fromRenderThread, fades;
    };
    for (const auto& [what, onChange, asyncOnly, fromRenderThread, fades] :
         std::initializer_list<Case>{{"from another thread", u"1", u"1", false, true},
                                     {"from the render thread", u"1", u"1", true, false},
                                     {"from the render thread, when those count", u"1", u"0", true, true},
                                     {"switched off", u"0", u"0", false, false}}) {
        SCOPED_TRACE(what);
        const auto label =
            Show(Blocks(1),
                 {{u"Animate OnChange", onChange}, {u"Animate Async Only", asyncOnly}, {u"Fade In (ms)", u"500"}});
        EXPECT_EQ(BrightnessAt(47), 255) << "its first text is no change";

        label->SetString(Blocks(2), fromRenderThread);
        ShowLayouts();
        EXPECT_EQ(BrightnessAt(62), fades ? 0 : 255);
        // A quarter second is half of the 500 ms, so 255 becomes about 128. The step of 0 draws
        // the frame that shows the time passed in the step before.
        host.Step(0.25f);
        host.Step(0);
        EXPECT_NEAR(BrightnessAt(62), fades ? 128 : 255, 2);
        host.Step(0.25f, 2);
        EXPECT_EQ(BrightnessAt(62), 255);

        label->SetEllipsize(TextEllipsis::Character);
        ShowLayouts();
        EXPECT_EQ(BrightnessAt(62), 255) << "a new layout of the same text";

        view->RemoveChild(scene);
        label->SetString(Blocks(3), fromRenderThread);
        view->AddChild(scene);
        ShowLayouts();
        EXPECT_EQ(BrightnessAt(77), 255) << "a change that nobody saw";
    }
}

TEST_F(TextLabel, fadesInToTheOpacityThatItsSceneGivesIt) {
    const ControlAttributes attributes{{u"Animate OnChange", u"1"}, {u"Fade In (ms)", u"500"}};
    struct Case {
        const char* what;
        std::function<void(RealAnimatedProperty&)> setOpacity;
        int brightness;
    };
    // The fade works on top of the scene's opacity: a scene at 0.5 ends at 128, and one whose
    // keyframes hold 0 until frame 8 stays dark throughout.
    for (const auto& [what, setOpacity, brightness] : std::initializer_list<Case>{
             {"a constant", [](auto& opacity) { opacity = 0.5f; }, 128},
             {"keyframes", [](auto& opacity) { Animate(opacity, {{0, 0.5f}, {9, 0.5f}}); }, 128},
             {"still hidden", [](auto& opacity) { Animate(opacity, {{0, 0}, {8, 0}, {9, 1}}); }, 0}}) {
        SCOPED_TRACE(what);
        CallAndWait(Rule::HostLock, [&] { root->DetachAll(); });
        setOpacity(AddLabel(*root, u"Label", Blocks(1), attributes)->Opacity);
        const auto label = Show();

        for (const int blocks : {2, 3}) {  // the second interrupts the first
            label->SetString(Blocks(blocks));
            ShowLayouts();
            // x = 62 lies in the second block of both texts, so the 0 comes from the fade starting
            // afresh and not from a missing block.
            EXPECT_EQ(BrightnessAt(62), 0);
            host.Step(0.25f);
            host.Step(0);
            EXPECT_NEAR(BrightnessAt(62), brightness / 2, 2);
        }
        for (const char* when : {"at the end", "afterwards"}) {
            host.Step(0.25f, 2);
            EXPECT_NEAR(BrightnessAt(62), brightness, 2) << when;
        }
    }
}

TEST_F(TextLabel, fadesInUnlessItIsAboutToBePictured) {
    const auto label = Show(Blocks(1), {{u"Animate OnChange", u"1"}, {u"Fade In (ms)", u"500"}});
    const Ref<FxScene> other = files.Load(*root);
    struct Case {
        const char* what;
        const Ref<FxScene>& pictured;
        int blocks, brightness;
    };
    for (const auto& [what, pictured, blocks, brightness] :
         {Case{"another scene", other, 2, 128}, Case{"its own", scene, 3, 255}}) {
        SCOPED_TRACE(what);
        label->SetString(Blocks(blocks));
        ShowLayouts();
        host.Step(0.25f);
        // A snapshot of the label's own scene ends the fade early, so that the picture has the
        // finished text: 255 instead of 128 at half time.
        pictured->GetSnapshot({}, 1);
        host.Step(0);
        EXPECT_NEAR(BrightnessAt(62), brightness, 2);
    }
}

TEST_F(TextLabel, softensTheNamedEdgesOfItsImagesUnlessTheDeviceDoes) {
    for (const unsigned samples : {0, 4}) {
        SCOPED_TRACE(samples);
        // Left and Top are 1, Right is -1 and Bottom is not named, so the left and top edges get
        // softened and the other two stay hard.
        const auto label = Show(
            u"", {{u"Enable Antialias", u"1"}, {u"Level", u"4"}, {u"Left", u"1"}, {u"Right", u"-1"}, {u"Top", u"1"}});
        GraphicsDevice::SetUseMSAA(samples);
        const Ref<Texture> square = MakePlainTexture(16, 16, kWhite);
        label->SetContent(MakeRef<RichTextImage>(square, RichTextImageVerticalAlignment::Bottom));
        ShowLayouts();
        // The setting belongs to the whole GraphicsDevice class, so it has to go back to 0 or
        // later tests would draw with it.
        GraphicsDevice::SetUseMSAA(0);

        // The square reaches from (40, 12) to (55, 27).
        EXPECT_EQ(BrightnessAt(40) < 200, samples == 0);
        EXPECT_EQ(window.PixelAt(48, 12) != kWhite, samples == 0);
        EXPECT_EQ(window.PixelAt(48, 27), kWhite);
        EXPECT_EQ(BrightnessAt(55), 255);
    }
}

TEST_F(TextLabel, takesItsTextFromTheResourcesWhenTheyHaveIt) {
    const JavaPackage package;
    package.Write("values/strings.xml", R"(<resources><string name="title">Été</string></resources>)");
    view->SetJavaContext(package.context);

    constexpr String kKey = u"Morvik Text Label ontrol resource name";
    EXPECT_EQ(Show(u"Summer", {{kKey, u"title"}})->GetString(), u"Été");
    EXPECT_EQ(Show(u"Summer", {{kKey, u"unknown"}})->GetString(), u"Summer");
    // The package goes at the end of the test, so the view gives up its context first.
    view->SetJavaContext({});
}

TEST_F(TextLabel, isInertOnANodeThatIsNoText) {
    const CapturedTraces traces;
    // This node is no text, so loading fails with a trace, yet the label object exists and has to
    // take the calls below.
    AddControl<FxTextLabel>(root, u"Label", {{u"Marquee", u"1"}});
    const auto label = Show();
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "TextLabel load failed"));

    label->SetString(u"Text");
    CallAndWait(Rule::HostLock, [&] { scene->Reset(); });
    scene->Freeze(1);
    scene->Thaw(false);
    ShowLayouts();
    EXPECT_TRUE(label->GetString().IsNull());
    EXPECT_EQ(label->GetSize(), SizeF());
    scene->Unload();
}

}
}
