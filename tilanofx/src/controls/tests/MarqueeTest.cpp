/*
 * Checks the marquee first as a controller alone, by the numbers it writes into a position, and
 * then as a label in a drawn scene, by the pixels lit in the window. In the drawn tests Pass moves
 * the clock, ShowLayouts brings changes into the picture and IsLit compares the lit stretch with a
 * computed one. Blocks are 15 wide, so ten of them (150) overflow the box of 100 and scroll, while
 * four (60) fit and stand centred from 60 to 120.
 */
#include "controls/marquee/MarqueeController.h"

#include "drawables/ninepatch/NinePatchSprite.h"
#include "host/FxHost.h"
#include "object/FxLayoutSession.h"
#include "scene/Camera.h"
#include "scene/Dirty.h"
#include "scene/properties/Keyframes.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/Labels.h"
#include "view/input/HitTest.h"

namespace morvik::fx::controls {
namespace {

using namespace test;
using namespace tilano;

// A text 500 wide stands 10 after its home in a box from 0 to 200. Each step takes it 350 further, or to the end of its
// pass.
TEST(MarqueeController, takesTheTextAlongItsPasses) {
    // places lists the x after each step. To the left, 10 - 350 = -340; the next step would reach
    // -690 but stops at -500, where the text has just left the box, and the following pass starts
    // at 200, the right edge. Back and forth, the text turns where its end meets the box, at 200 -
    // 500 = -300. A turning place appears twice, as the end of one pass and the start of the next.
    struct Case {
        const char* what;
        ControlAttributes attributes;
        std::string places;
        bool rightToLeft = false;
    };
    using Track = FxTextLabel::MarqueeController::Track;
    const CapturedTraces quiet;
    for (auto [what, attributes, places, rightToLeft] : std::initializer_list<Case>{
             {"to the left", {}, "10 -340 -500 200 -150 -500 200 -150"},
             {"to the left, from outside", {{u"StartPosition", u"2"}}, "200 -150 -500 200 -150 -500 200 -150"},
             {"to the right", {{u"Direction", u"2"}}, "10 200 -500 -150 200 -500 -150 200"},
             {"to the right, from outside",
              {{u"Direction", u"2"}, {u"StartPosition", u"2"}},
              "-500 -150 200 -500 -150 200 -500 -150"},
             {"back and forth", {{u"Direction", u"3"}}, "10 -300 -300 10 10 -300 -300 10"},
             {"back and forth, from outside",
              {{u"Direction", u"3"}, {u"StartPosition", u"2"}},
              "200 -150 -500 -500 -150 200 200 -150"},
             {"only the first pass waits", {{u"Delay", u"3"}}, "10 10 10 -340 -500 200 -150 -500"},
             {"one more pass brings it home", {{u"Repeat Limit", u"1"}}, "10 -340 -500 200 0"},
             {"no speed is the default speed", {{u"Speed", u"0"}}, "10 -20 -50 -80 -110 -140 -170 -200"},
             {"a text from right to left", {}, "-290 60 200 -500 -150 200 -500 -150", true},
             {"that is to move to the right", {{u"Direction", u"2"}}, "-290 60 200 -500 -150 200 -500 -150", true},
             {"from outside", {{u"StartPosition", u"2"}}, "-500 -150 200 -500 -150 200 -500 -150", true},
             {"and back", {{u"Direction", u"3"}}, "-290 0 0 -290 -290 0 0 -290", true},
             {"and home", {{u"Repeat Limit", u"1"}}, "-290 60 200 -500 -300", true}}) {
        SCOPED_TRACE(what);
        // A case that names its own speed keeps it: with Speed 0 the text moves by 30 a step, not
        // by 350.
        attributes.Add(u"Speed", u"350");
        // Home is where the beginning of the text can be read: the left edge of the box or, from
        // right to left, 200 - 500 = -300, which puts the text's right end on the box's right
        // edge.
        const Track track{.boxLeft = 0,
                          .boxRight = 200,
                          .textWidth = 500,
                          .homeX = rightToLeft ? -300.0f : 0,
                          .rightToLeft = rightToLeft};
        Vector3 position{track.homeX + 10, 5, 0};
        const auto controller = MakeRef<FxTextLabel::MarqueeController>(MarqueeSettings(attributes), track, position);

        std::string seen;
        // With a repeat limit the controller completes early, which is why those lists have five
        // places: the last pass stops at home instead of crossing the whole box.
        for (int step = 0; step < 8 && !controller->IsComplete(); ++step) {
            controller->GetValue(1, 0, position);
            seen += (step ? " " : "") + std::to_string(std::lround(position.x));
        }
        EXPECT_EQ(seen, places);
        EXPECT_EQ(position.y, 5);
    }
}

// The box reaches from 40 to 140.
class Marquee : public LabelTest {
protected:
    Ref<FxTextLabel> ShowMarquee(const String& text, ControlAttributes attributes = {}) {
        attributes.Add(u"Marquee", u"1");
        attributes.Add(u"Speed", u"20");
        return Show(text, attributes);
    }
    Ref<FxTextLabel> ShowMarquee(int blocks, const ControlAttributes& attributes = {}) {
        return ShowMarquee(Blocks(blocks), attributes);
    }

    // A controller shows the time that had passed before the frame.
    void Pass(float seconds) {
        host.Step(seconds);
        host.Step(0);
    }

    // Whether the line is lit from about `left` to about `right`, and nowhere else.
    ::testing::AssertionResult IsLit(int left, int right) const {
        constexpr int kSlack = 2;
        // Both stay -1 on a dark line, so IsLit(-1, -1) asks for no light at all. last is one past
        // the last lit pixel. Only the two ends are compared, so gaps between blocks do not
        // matter.
        int first = -1;
        int last = -1;
        for (int x = 0; x < 200; ++x) {
            if (BrightnessAt(x) > 128) {
                first = first < 0 ? x : first;
                last = x + 1;
            }
        }
        const bool matches = std::abs(first - left) <= kSlack && std::abs(last - right) <= kSlack;
        return ::testing::AssertionResult(matches) << "lit from " << first << " to " << last;
    }

    const CapturedTraces quiet;
};

TEST_F(Marquee, scrollsAWideTextThroughItsBox) {
    const auto label = ShowMarquee(10);
    EXPECT_TRUE(IsLit(40, 140));
    // Five seconds at 20 a second take the text 100 to the left, from 40..190 to -60..90, and the
    // box cuts off what lies before 40.
    Pass(5);
    EXPECT_TRUE(IsLit(40, 90));
    EXPECT_EQ(label->GetPosition(), (Vector3{40, 30, 0}));

    // A pass takes 150 / 20 = 7.5 seconds, and these are 8. The surplus is dropped: the next pass
    // starts at 140, so one second later the text begins at 120.
    Pass(3);  // to the end of the pass
    Pass(1);
    EXPECT_TRUE(IsLit(120, 140));

    label->SetEllipsize(TextEllipsis::Word);
    EXPECT_EQ(label->GetEllipsizeMode(), TextEllipsis::CutCharacter);
}

TEST_F(Marquee, scrollsATextFromRightToLeftSoThatOneReadsOn) {
    constexpr char16_t kRightToLeftMark[] = u"\u200f";
    const auto label = ShowMarquee(kRightToLeftMark + Blocks(10));
    EXPECT_NEAR(label->GetWorldPosition().x, 140 - 10 * kBlockWidth, 1) << "it shows its beginning";
    // The text moves right by 100, from -10..140 to 90..240. The next pass brings it in from the
    // left: it starts at 40 - 150 = -110, and a second later its end is at 60.
    Pass(5);
    EXPECT_TRUE(IsLit(90, 140));
    Pass(3);  // to the end of the pass
    Pass(1);
    EXPECT_TRUE(IsLit(40, 60));

    label->SetString(kRightToLeftMark + Blocks(4));
    ShowLayouts();
    EXPECT_TRUE(IsLit(60, 120));
}

TEST_F(Marquee, isTouchedInItsBox) {
    const auto label = ShowMarquee(10);
    const auto isHit = [&](RealFloat x) {
        return CallAndWait(Rule::RenderThread, [&] {
            return HitTest(*FxHost::Instance().GetGraphicsDevice(), *label->GetNode(), {x, 22});
        });
    };
    EXPECT_TRUE(isHit(60));
    // The text itself reaches to 190, so the miss at 160 shows that the box limits what can be
    // hit.
    EXPECT_FALSE(isHit(160));
}

TEST_F(Marquee, centresANarrowTextAndStartsAWideOneAtHome) {
    const auto label = ShowMarquee(2);
    Pass(1);
    EXPECT_TRUE(IsLit(75, 105));
    EXPECT_NEAR(label->GetWorldPosition().x, 75, 2) << "a tap on the text is told by its place and its size";
    CallAndWait(Rule::HostLock, [&] { scene->Reset(); });
    ShowLayouts();
    EXPECT_TRUE(IsLit(75, 105));

    label->SetString(Blocks(10));
    ShowLayouts();
    EXPECT_TRUE(IsLit(40, 140));
    Pass(5);
    // A new text starts at home again. From there two seconds move eight blocks from 40..160 to
    // 0..120; going on from the old place would have taken them out of the box.
    label->SetString(Blocks(8));
    ShowLayouts();
    Pass(2);
    EXPECT_TRUE(IsLit(40, 120));

    label->SetString(Blocks(4));
    ShowLayouts();
    Pass(1);
    EXPECT_TRUE(IsLit(60, 120));
}

TEST_F(Marquee, livesWhereAndWhenItsLabelDoes) {
    struct Case {
        const char* what;
        std::function<void(Text&)> change;
    };
    for (const auto& [what, change] :
         std::initializer_list<Case>{{"fades in", [](Text& text) { Animate(text.Opacity, {{0, 0}, {5, 1}}); }},
                                     {"comes later than its scene",
                                      [](Text& text) {
                                          text.InFrame = 5;
                                          text.Duration = 10;
                                      }},
                                     {"comes later with a background, and only that shows",
                                      [](Text& text) {
                                          text.InFrame = 5;
                                          text.Duration = 10;
                                          text.Color = Color::None;
                                          const auto background = AddNode<NinePatchSprite>(nullptr, u"Background");
                                          background->SetTexture(MakePlainTexture(8, 8, colors::kWhite));
                                          background->InFrame = 7;
                                          background->Duration = 8;
                                          text.SetBackground(background);
                                      }},
                                     {"lies deep in a flat scene, which its camera does not show",
                                      [this](Text& text) {
                                          AddNode<Camera>(root, u"Camera")->SetupDistance(100, 400, 120);
                                          text.TwoDimension = false;
                                      }},
                                     {"moves with a sibling", [this](Text& text) {
                                          AddTimeline(root, u"Sibling")->Layer = 3;
                                          text.LayerParent = 3;
                                      }}}) {
        SCOPED_TRACE(what);
        root->DetachAll();
        change(*AddLabel(*root, u"Label", Blocks(4), {{u"Marquee", u"1"}}));
        Show();
        // At frame 10 the late ones are alive, the label from 5 to 15 and its background from 7 to
        // 15, and the fade that ends at 5 is over.
        scene->SetFrame(10);
        ShowLayouts();
        EXPECT_TRUE(IsLit(60, 120));
    }
}

// The text is 150 wide.
TEST_F(Marquee, takesItsBoxAlong) {
    // The default ends are those of the box moved by 20, from 40..140 to 60..160. A text of 150
    // overflows it, so the lit stretch is the box itself.
    struct Case {
        const char* what;
        std::function<void(Text&)> change;
        std::function<void(FxTextLabel&)> move;
        int left = 60;
        int right = 160;
    };
    // At frame 5 of the animation x is halfway, at 60. A label that begins at frame 5 gets there
    // at frame 10, since its keyframes count from its own beginning.
    const auto glide = [](Text& text) { Animate(text.Position, {{0, {40, 30, 0}}, {10, {80, 30, 0}}}); };
    // The row grows by 20. A label at its end moves by 20; a stretched one gets a box of 120, and
    // seven blocks (105) stand centred in 40..160, from 47.5 to 152.5.
    const auto growRow = [this](FxTextLabel&) {
        CallAndWait(Rule::HostLock, [this] { scene->GetTimeline()->SetLayoutSizeOffset({20, 0, 0}); });
    };
    const auto place = [](FxTextLabel& label) { label.SetPosition({60, 30, 0}); };
    for (const auto& [what, change, move, left, right] : std::initializer_list<Case>{
             {"to another place", {}, place},
             {"by a layout session",
              {},
              [](FxTextLabel& label) { label.BeginLayoutSession()->SetDeltaPosition({20, 0, 0}); }},
             {"by an animation of its scene", glide, [this](FxTextLabel&) { scene->SetFrame(5); }},
             {"by one that begins with its life",
              [&](Text& text) {
                  glide(text);
                  text.InFrame = 5;
                  text.Duration = 50;
              },
              [this](FxTextLabel&) { scene->SetFrame(10); }},
             {"with the end of its row", [](Text& text) { text.LayoutAlignment = Alignment{Alignment::End}; }, growRow},
             {"as wide as its row, where this one fits",
              [](Text& text) {
                  text.String = Blocks(7);
                  text.LayoutAlignment = Alignment{Alignment::Stretch};
              },
              growRow, 47, 153},
             {"at half the size", [](Text& text) { text.Scale = Vector3{0.5f, 0.75f, 1}; }, place, 60, 110},
             {"upside down",
              [](Text& text) {
                  // A half turn about the z axis. With this pivot the box covers the same stretch
                  // as before, so the default ends hold.
                  text.Rotation = Quaternion{0, 0, 1, 0};
                  text.PivotPosition = Vector3{-100, 15, 0};
              },
              place},
             {"centred about its place", [](Text& text) { text.HorzAlignment = TextHorzAlignment::Center; }, place, 10,
              110},
             {"right-aligned", [](Text& text) { text.HorzAlignment = TextHorzAlignment::Right; },
              [](FxTextLabel& label) { label.SetPosition({160, 30, 0}); }},
         }) {
        SCOPED_TRACE(what);
        root->DetachAll();
        const Ref<Text> text = AddLabel(*root, u"Label", Blocks(10), {{u"Marquee", u"1"}, {u"Speed", u"20"}});
        if (change) {
            change(*text);
        }
        const auto label = Show();
        move(*label);
        ShowLayouts();
        EXPECT_TRUE(IsLit(left, right));
    }
}

TEST_F(Marquee, leavesItsSceneAndComesBackWithItsBox) {
    const auto label = ShowMarquee(10);
    scene->RemoveChildNode(label);
    ShowLayouts();
    EXPECT_TRUE(IsLit(-1, -1));
    scene->AddChildNode(label);
    ShowLayouts();
    EXPECT_TRUE(IsLit(40, 140));
}

TEST_F(Marquee, comesToTheFront) {
    AddSprite(*root, {0, 0, 200, 60}, colors::kBlack);
    AddLabel(*root, u"Label", Blocks(4), {{u"Marquee", u"1"}});
    const auto label = Show();
    EXPECT_TRUE(IsLit(-1, -1));
    label->SendToFront();
    ShowLayouts();
    EXPECT_TRUE(IsLit(60, 120));
}

TEST_F(Marquee, freezesAndThawsWithItsScene) {
    const Ref<Timeline> clip = AddControl<FxTimelineControl>(root, u"Clip");
    AddLabel(*clip, u"Label", Blocks(10), {{u"Marquee", u"1"}, {u"Speed", u"20"}});
    Show();
    const auto control = scene->GetDescendant<FxTimelineControl>(u"Clip");
    // Four seconds move the text by 80, so that it ends at 110. The two seconds spent frozen do
    // not count: one second after the thaw it ends at 90, not at 50.
    Pass(4);

    control->Freeze(1);
    Pass(1);
    control->PulseFreeze();  // updates the text, which must not have moved
    Pass(1);
    EXPECT_TRUE(IsLit(40, 110));

    control->Thaw(false);
    Pass(1);
    EXPECT_TRUE(IsLit(40, 90));
}

TEST_F(Marquee, keepsTheHostAwakeThroughItsDelayAndItsPasses) {
    ShowMarquee(10, {{u"Delay", u"1"}, {u"StartPosition", u"2"}});
    host->ResumeRendering();
    // From ResumeRendering on, the host draws by itself. Waiting for the next frame fails if the
    // host goes to sleep while the place at 47 is still lit, and the limit of 1000 frames ends a
    // marquee that does not move.
    for (int frames = 0; BrightnessAt(47) > 0; ++frames) {
        ASSERT_LT(frames, 1000);
        ASSERT_TRUE(window.Screen().WaitForFrames(window.Screen().FrameCount() + 1, std::chrono::seconds(30)));
    }
}

TEST_F(Marquee, letsTheHostRestAfterItsLastPass) {
    const auto label = ShowMarquee(10, {{u"Repeat Limit", u"1"}});
    // Clearing first means that a flag found afterwards was set by the frame just drawn, so the
    // result says whether that frame asked for another.
    const auto wantsTheNextFrame = [this] {
        Dirty::ClearDirty();
        host.Step(0);
        return Dirty::IsDirty();
    };
    // Ten seconds end the first pass (7.5), but the last one, from 140 home to 40, still needs 100
    // / 20 = 5. After ten more the text is at rest.
    Pass(10);
    EXPECT_TRUE(wantsTheNextFrame());
    Pass(10);
    EXPECT_FALSE(wantsTheNextFrame());
    EXPECT_EQ(label->GetPosition().x, 40);
}

}
}
