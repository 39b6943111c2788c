/*
 * Draws small scenes with a graphics engine and checks the pixels of freeze frames, snapshots,
 * depth sorting and culling, and where touches hit. The fixture nests a clip in a parent in a
 * scene; tests change these nodes, draw, and compare the result with a picture drawn live or with
 * single expected pixels. Changes are judged by the next frame drawn, so the order of changes and
 * draws is part of what a test checks. Rebuild gives a case fresh nodes, while the engine, its
 * device and its settings last as long as the test.
 */
#include "gl2/scene/TimelineGL2.h"

#include "core/registry/ClassFactory.h"
#include "drawables/effects/ColorAdjustEffect.h"
#include "drawables/effects/GaussianBlurEffect.h"
#include "gl2/graphics/framebuffers/FramebufferGL2.h"
#include "graphics/GraphicsStatistics.h"
#include "scene/lights/AmbientLight.h"
#include "scene/timeline/AnimationNode.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"

namespace morvik::tilano {
namespace {

using namespace test;
using namespace test::colors;
using test::MakeMask;

// Adds a mode to the helper of the same name. The using-declaration above keeps the one-argument
// version visible: with the using-directive alone, this overload would hide it.
Ref<Mask> MakeMask(const RectangleF& area, MaskMode::Enum mode) {
    const Ref<Mask> mask = test::MakeMask(area);
    mask->Mode = mode;
    return mask;
}

// A timeline of 32 x 16, which shows the quadrants, on a grey screen.
class TimelineGL2Test : public ::testing::Test {
protected:
    explicit TimelineGL2Test(const std::string& elements = "") : settings(elements) { Rebuild(); }

    // Replaces the whole tree, so nodes changed by an earlier case are gone. The glide members and
    // anything set on the device, such as culling, are left as they were.
    void Rebuild() {
        scene = MakeScene(64, 48);
        parent = MakeScene(64, 48, scene);
        clip = MakeScene(32, 16, parent);
        // The clip covers 24 to 56 across and 8 to 24 down the screen, so screen pixel (26, 10),
        // which many tests read, is (2, 2) in the clip.
        clip->Position = {24, 8, 0};
        // Tests rely on red at the top left, blue at the bottom left and white at the bottom
        // right; each quadrant is 16 x 8.
        photo = AddSprite(*clip, {0, 0, 32, 16}, MakeQuadrants(32, 16));
        // Siblings added later are drawn behind earlier ones, so the background has to be added
        // last.
        AddSprite(*scene, {0, 0, 64, 48}, 0x404040ff);
    }

    Picture Draw() { return engine.DrawFrame(*scene); }

    // Half way from where the clip was last drawn.
    void Glide(const Vector3& to, RealFloat opacity = 1) {
        // The animation node goes between the clip and its children, and blends from the sampled
        // start to the clip's current values. From (24, 8) to (0, 24) with opacity 0, the children
        // appear at (12, 16) with opacity 0.5.
        glideState = MakeRef<AnimationPlayState>();
        glide = MakeRef<AnimationNode>(glideState);
        glide->AdoptParentsChildren(*clip);
        // Has to come before the clip's position and opacity are changed below, since it records
        // where the glide begins.
        glide->SampleStartPosition();
        glideState->SetPercentage(0.5f);
        clip->Position = to;
        clip->Opacity = opacity;
    }

    // The light can sit on the photo's own timeline or on one further up; the photo is made to
    // accept it either way.
    void LightPhoto(Timeline& timeline) const {
        AddNode<AmbientLight>(&timeline, u"Light")->Intensity = 0.5f;
        photo->AcceptsLights = true;
    }

    Ref<Texture> Snapshot(Timeline& timeline, const RectangleI& rectangle = {}, RealFloat scale = 1,
                          ReadPixelsMode mode = ReadPixelsMode::TopDown) {
        // Stays null if no picture is taken, which is how callers recognise a refused request. An
        // empty rectangle asks for the whole timeline.
        Ref<Texture> picture;
        Timeline::AddPendingSnapshotTimeline(
            &timeline, [&](Ref<Texture> taken) { picture = taken; }, rectangle, scale, mode);
        // The request is only queued until a frame is drawn. The callback writes to a local
        // variable, so that frame has to be drawn before this method returns.
        Draw();
        return picture;
    }

    // Declared before the engine, so that the settings are in place when the engine is constructed
    // and outlast it.
    SettingsFile settings;
    GraphicsEngine engine;
    Ref<Timeline> scene, parent, clip;
    Ref<Sprite> photo;
    Ref<AnimationPlayState> glideState;
    Ref<AnimationNode> glide;
};

// Takes a live picture of each case, then builds the same case again and freezes it. Both the
// frame in which the freeze frame is taken and the one after it have to match the live picture.
TEST_F(TimelineGL2Test, itLooksTheSameFrozenEvenInItsFirstFrame) {
    const auto shiftHue = [](auto& adjust) { adjust.Hue = 1.0f / 3; };
    const auto blurPhoto = [&] {
        AddEffect<GaussianBlurEffect>(*photo, [](auto& blur) { blur.BlurDiameter = 8; });
        photo->SetTexture(photo->GetTexture());
    };
    const auto addCamera = [&] {
        const auto camera = ClassFactory::Instance().Create<Camera>(NameHash("Camera"));
        camera->SetupDistance(200, 80, 48);
        clip->Attach(camera);
        // A two-dimensional timeline does not draw its children through its camera, so the camera
        // would have no effect without this.
        clip->TwoDimension = false;
    };
    // With a green sprite in front of the area, and a white one behind it that is set up first.
    const auto sortByDepth = [](Timeline& timeline, const RectangleI& area) {
        timeline.DepthSort = true;
        timeline.DepthSortLevel = 2;
        AddSprite(timeline, area, kGreen)->Position.SetZ(1);
        const auto behind = AddSprite(timeline, area, kWhite);
        behind->Position.SetZ(-1);
        // Makes the order of the siblings contradict their depth: the white sprite would cover the
        // photo if z did not decide.
        behind->SendToFront();
    };
    // The photo's rectangle lies within the clip's, so the mode of the inner mask alone decides
    // whether it narrows the visible part, cuts a hole in it or adds nothing new.
    const auto maskBoth = [&](MaskMode::Enum mode) {
        clip->AddMask(MakeMask({4, 4, 20, 12}));
        photo->AddMask(MakeMask({8, 6, 16, 10}, mode));
    };
    const auto mirror = [&] {
        // Mirrored, the clip's 32 units run to the left of its origin. Moving the origin to 24 +
        // 32 = 56 makes it cover 24 to 56 again.
        clip->Scale = {-1, 1, 1};
        clip->Position = {56, 8, 0};
    };
    const auto glideAway = [&](RealFloat opacity) {
        // Gives the glide a drawn position to start from: (24, 8), so that half way to (0, 28) is
        // (12, 18).
        Draw();
        Glide({0, 28, 0}, opacity);
    };
    struct Case {
        const char* what;
        std::function<void()> place;
    };
    for (const auto& [what, place] :
         std::initializer_list<Case>{{"moved", [] {}},
                                     {"turned", [&] { clip->Rotation = Turn(90); }},
                                     {"scaled", [&] { clip->Scale = {0.5f, 2, 1}; }},
                                     {"under a scaled parent", [&] { parent->Scale = {0.5f, 0.5f, 1}; }},
                                     {"faded", [&] { clip->Opacity = parent->Opacity = 0.7f; }},
                                     {"with a faded child", [&] { photo->Opacity = 0.5f; }},
                                     {"masked", [&] { clip->AddMask(MakeMask({4, 4, 20, 12})); }},
                                     {"with a masked child", [&] { photo->AddMask(MakeMask({4, 4, 20, 12})); }},
                                     {"masked, with an opening", [&] { maskBoth(MaskMode::Intersect); }},
                                     {"masked, with a hole", [&] { maskBoth(MaskMode::Subtract); }},
                                     {"masked, with more in it", [&] { maskBoth(MaskMode::Add); }},
                                     {"mirrored", mirror},
                                     {"gliding", [&] { glideAway(1); }},
                                     {"gliding and fading out", [&] { glideAway(0); }},
                                     {"gliding, through its own camera", [&] { addCamera(), glideAway(1); }},
                                     {"lit", [&] { LightPhoto(*clip); }},
                                     {"under a light", [&] { LightPhoto(*parent); }},
                                     {"with a blurred child", blurPhoto},
                                     {"highlighted", [&] { clip->Highlight = Color{1, 1, 0, 0.5f}; }},
                                     {"through its own camera", addCamera},
                                     {"sorted by depth", [&] { sortByDepth(*clip, {4, 4, 20, 12}); }},
                                     {"sorted among others", [&] { sortByDepth(*parent, {20, 4, 40, 20}); }},
                                     {"with an effect", [&] { AddEffect<ColorAdjustEffect>(*clip, shiftHue); }},
                                     {"under an effect", [&] { AddEffect<ColorAdjustEffect>(*parent, shiftHue); }}}) {
        SCOPED_TRACE(what);
        Rebuild();
        place();
        const Picture live = Draw();

        // Fresh nodes, because the clip drawn for the live picture already has a frame behind it.
        // Here the clip is frozen before it is first drawn, except in the gliding cases, which
        // draw once themselves.
        Rebuild();
        place();
        clip->Freeze(1);
        EXPECT_TRUE(Draw().Matches(live));
        // Proves that the picture comes from the freeze frame: a clip that still drew its children
        // would now lose the photo.
        photo->Visible = false;
        EXPECT_TRUE(Draw().Matches(live));
    }
}

// Plays the same two frames live and frozen in several ways. The change between the frames must
// affect a freeze frame just as it affects live children, even if the clip was tiny, flat or
// unseen when it was taken.
TEST_F(TimelineGL2Test, itLooksTheSameFrozenWhateverComesBeforeAndAfter) {
    struct Way {
        const char* what;
        std::function<void()> freeze;
    };
    struct Case {
        const char* what;
        std::function<void()> before, after;
    };
    const Way ways[] = {{"by a call", [&] { clip->Freeze(1); }},
                        {"by its property", [&] { clip->Frozen = true; }},
                        {"a second time", [&] {
                             // The draw in between makes a first freeze frame, so the second call
                             // has to work on a clip that has already been frozen and thawed.
                             clip->Freeze(1);
                             Draw();
                             clip->Thaw();
                             clip->Freeze(1);
                         }}};
    const auto set = [](const Ref<Timeline>& node, auto property, auto value) {
        // The node is captured by reference to the fixture's member, because Rebuild puts a new
        // node there before each run. A copy of the Ref would go on changing a node of the old
        // tree.
        return [&node, property, value] { (*node).*property = value; };
    };
    constexpr auto kScale = &Timeline::Scale;
    constexpr auto kOpacity = &Timeline::Opacity;
    constexpr auto kVisible = &Timeline::Visible;
    constexpr Vector3 kFull{1, 1, 1};
    // A picture sized only by what the screen shows at first would fail here. At a scale of 0.125
    // the clip covers 4 x 2 pixels, yet the same freeze frame has to fill 32 x 16 sharply in the
    // second frame.
    const Case cases[] = {
        {"under a parent that pops up", set(parent, kScale, Vector3{0, 0, 1}), set(parent, kScale, kFull)},
        {"under a parent that grows from next to nothing",
         [&] {
             parent->Position = {8, 0, 0};
             // Small enough to be far below one pixel, but not zero, so a check for a zero scale
             // alone does not catch it.
             parent->Scale = {1e-8f, 1e-8f, 1};
         },
         set(parent, kScale, kFull)},
        {"popping up", set(clip, kScale, Vector3{0.01f, 0.01f, 1}), set(clip, kScale, kFull)},
        {"growing from a few pixels", set(clip, kScale, Vector3{0.125f, 0.125f, 1}), set(clip, kScale, kFull)},
        {"unfolding", set(clip, kScale, Vector3{1, 0.125f, 1}), set(clip, kScale, kFull)},
        {"flat", set(clip, kScale, Vector3{1, 1, 0}), set(clip, kScale, kFull)},
        {"fading in", set(clip, kOpacity, 0.0f), set(clip, kOpacity, 1.0f)},
        {"under a parent that fades in", set(parent, kOpacity, 0.0f), set(parent, kOpacity, 1.0f)},
        {"appearing", set(clip, kVisible, false), set(clip, kVisible, true)},
        {"under a parent that appears", set(parent, kVisible, false), set(parent, kVisible, true)},
        {"stretched by layout", [&] { photo->LayoutAlignment = Alignment{.x = Alignment::Stretch}; },
         [&] { clip->SetLayoutSizeOffset({8, 0, 0}); }},
        {"setting off to glide", [] {}, [&] { Glide({}, 0.5f); }},
        {"gliding on", [&] { Glide({}, 0.5f); }, [&] { glideState->SetPercentage(0.75f); }},
        {"fading in as it sets off to glide",
         [&] {
             // The frame drawn at opacity 0 is where the glide starts. At percentage 0 the
             // children are still unseen when the freeze frame is taken, although the clip's own
             // opacity is 1 again.
             clip->Opacity = 0;
             Draw();
             Glide({});
             glideState->SetPercentage(0);
         },
         [&] { glideState->SetPercentage(0.75f); }},
        {"at the end of its glide", [&] { Glide({}, 0.5f); }, [&] { glide->UnAdoptParentsChildren(); }},
        {"gliding on from a glide",
         [&] {
             Glide({});
             // Lets the second glide start from half way along the first one instead of from rest.
             Draw();
             Glide({}, 0.5f);
         },
         [&] { glideState->SetPercentage(0.75f); }},
        {"on a new device", [&] { photo->SetTexture(nullptr); }, [&] { engine.RestartDevice(); }},
    };

    const auto play = [&](const Case& c, const std::function<void()>& freeze) {
        Rebuild();
        c.before();
        Draw();
        // Moves the clip in the very frame in which it is frozen, so a freeze frame placed by the
        // previous frame's transform would show up in the wrong spot.
        clip->Position = {16, 20, 0};
        freeze();
        const Picture first = Draw();
        c.after();
        return std::pair(first, Draw());
    };
    for (const Case& c : cases) {
        const auto live = play(c, [] {});
        for (const Way& way : ways) {
            SCOPED_TRACE(std::string(c.what) + ", " + way.what);
            const auto frozen = play(c, way.freeze);
            EXPECT_TRUE(frozen.first.Matches(live.first));
            EXPECT_TRUE(frozen.second.Matches(live.second));
            // Without this, the comparisons above would also pass for a clip that had simply been
            // drawn live.
            EXPECT_TRUE(clip->IsFreezeFrameTaken());
        }
    }
}

// Nothing here has a depth of its own, so sorting has nothing to reorder and each level must give
// the unsorted picture. Lights, effects, highlights and cameras must keep applying to the same
// nodes when their timeline is sorted.
TEST_F(TimelineGL2Test, whatLiesInOnePlaneLooksTheSameSortedByDepth) {
    const auto addCamera = [](Timeline& timeline) {
        const auto camera = ClassFactory::Instance().Create<Camera>(NameHash("Camera"));
        camera->SetupDistance(200, 128, 96);
        timeline.Attach(camera);
        timeline.TwoDimension = false;
    };
    const auto shiftHue = [](auto& adjust) { adjust.Hue = 1.0f / 3; };
    struct Case {
        const char* what;
        std::function<void(Timeline&)> change;
    };
    for (const auto& [what, change] : std::initializer_list<Case>{
             {"lit", [&](Timeline& timeline) { LightPhoto(timeline); }},
             {"with an effect", [&](Timeline& timeline) { AddEffect<ColorAdjustEffect>(timeline, shiftHue); }},
             {"highlighted", [](Timeline& timeline) { timeline.Highlight = Color{1, 1, 0, 0.5f}; }},
             {"through a camera", addCamera}}) {
        for (const bool nested : {false, true}) {
            SCOPED_TRACE(std::string(what) + (nested ? ", nested" : ""));
            Rebuild();
            // Overlaps the clip and comes after it, so it belongs behind. A sort that did not keep
            // the order of equal depths would bring it forward.
            AddSprite(*parent, {30, 4, 60, 12}, kWhite);
            change(nested ? *clip : *parent);
            const Picture live = Draw();
            parent->DepthSort = true;
            for (const int level : {0, 1, 2}) {
                parent->DepthSortLevel = level;
                EXPECT_TRUE(Draw().Matches(live)) << level;
            }
        }
    }
}

TEST_F(TimelineGL2Test, aFreezeFrameIsOneDrawUntilItIsTakenAgainOrThawed) {
    const auto dot = AddSprite(*clip, {0, 0, 8, 8}, kWhite);
    dot->SendToFront();
    clip->Freeze(1);
    Draw();
    // Changes a child after the picture was taken; the pixel below has to stay white until the
    // next pulse.
    dot->SetColor(Color::Black);
    // Read after the first frame, so that the draws that fill the freeze frame are not counted.
    // Live, the photo and the dot would each need a draw of their own.
    const int before = stats::Graphics_DrawCalls.GetCurrentValue();
    EXPECT_TRUE(Draw().Shows(26, 10, kWhite));
    EXPECT_EQ(stats::Graphics_DrawCalls.GetCurrentValue() - before, 2);  // with the background

    // Takes the picture again while the clip stays frozen, now with the black dot.
    clip->PulseFreeze();
    EXPECT_TRUE(Draw().Shows(26, 10, kBlack));
    dot->Visible = false;
    clip->Thaw();
    EXPECT_TRUE(Draw().Shows(26, 10, kRed));
}

TEST_F(TimelineGL2Test, fadingAsOneItsChildrenMoveOnAndHideEachOther) {
    AddSprite(*clip, {0, 0, 32, 16}, kBlack);
    clip->SetFadesAsOne(true);
    parent->Opacity = 0.5f;
    // Half of red over the grey 0x40: (255 + 64) / 2 gives 0xa0 and 64 / 2 gives 0x20. Faded one
    // by one, the black sprite would show through the photo and darken this to about 0x901010.
    EXPECT_TRUE(Draw().Shows(26, 10, 0xa02020ff));
    photo->Position = {8, 0, 0};
    const Picture moved = Draw();
    // The photo has moved 8 to the right and uncovered the black sprite, which at half opacity
    // turns 0x40 into 0x20. Pixel (34, 10) is now (2, 2) in the photo, hence red.
    EXPECT_TRUE(moved.Shows(26, 10, 0x202020ff));
    EXPECT_TRUE(moved.Shows(34, 10, 0xa02020ff));

    clip->Freeze(1);
    Draw();
    photo->Position = {0, 0, 0};
    // The photo is back over this pixel, but the freeze frame still shows the black it was taken
    // with.
    EXPECT_TRUE(Draw().Shows(26, 10, 0x202020ff)) << "frozen";

    clip->Thaw();
    parent->Opacity = 1;
    EXPECT_TRUE(Draw().Shows(34, 10, kRed));
    // At full opacity there is nothing to fade as one, so no framebuffer is kept for it.
    EXPECT_FALSE(clip->GetStaticFramebuffer());
}

// The freeze frame is taken at opacity 0 and half size, but must hold the whole clip at full
// strength, since both may change while it is frozen.
TEST_F(TimelineGL2Test, frozenWhileItIsUnseenItCanStillFadeInAndGrow) {
    const CapturedTraces traces;
    clip->Opacity = 0;
    clip->Scale = {0.5f, 0.5f, 1};
    clip->Freeze(2);
    EXPECT_TRUE(Draw().Shows(26, 10, 0x404040ff));
    ASSERT_TRUE(clip->IsFreezeFrameTaken());
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "might return an empty texture"));

    clip->Opacity = 1;
    clip->Scale = {1, 1, 1};
    const Picture picture = Draw();
    // The first and the last pixel of the clip at full size, then the first one beyond its corner,
    // which must be background.
    EXPECT_TRUE(picture.Shows(24, 8, kRed));
    EXPECT_TRUE(picture.Shows(55, 23, kWhite));
    EXPECT_TRUE(picture.Shows(56, 24, 0x404040ff));
}

TEST_F(TimelineGL2Test, aShrunkFreezeFrameGetsASmallerLevelAFrameLater) {
    // Stripes one pixel wide: halving the picture averages each white and black pair to 0x80,
    // whereas picking single texels gives white or black.
    photo->SetTexture(MakeTexture(32, 16, [](int x, int) { return x % 2 == 0 ? kWhite : kBlack; }));
    clip->Freeze(1);
    Draw();
    // The clip now covers 12 x 6 pixels, about 2.7 texels for each. The smaller level is requested
    // by the first such frame and is ready for the next, while a sharper one stands in.
    clip->Scale = {0.375f, 0.375f, 1};
    EXPECT_FALSE(Draw().Shows(24, 9, 0x808080ff));  // the stripes alias
    EXPECT_TRUE(Draw().Shows(24, 9, 0x808080ff));
}

TEST_F(TimelineGL2Test, withoutItsFramebufferItIsDrawnLive) {
    clip->Freeze(1);
    const Picture frozen = Draw();
    clip->ReleaseFreezeResources();
    // Goes through the device's scene calls directly instead of the usual Draw. The children must
    // appear in place of the missing picture, and the ordinary frame after it must look the same
    // too.
    EXPECT_TRUE(engine
                    .Draw([&] {
                        engine.Device().BeginScene();
                        engine.Device().DrawSetup(scene);
                        engine.Device().EndScene(true);
                    })
                    .Matches(frozen));
    EXPECT_TRUE(Draw().Matches(frozen));
}

TEST_F(TimelineGL2Test, aSnapshotEqualsTheScreenAndLeavesItAlone) {
    engine.Device().EnableViewportCulling(true);
    clip->Rotation = Turn(30);
    const Picture screen = Draw();
    const Ref<Texture> snapshot = Snapshot(*scene);
    // Snapshot draws a frame of its own, and this reads what it left on the screen: taking the
    // picture must not show there.
    EXPECT_TRUE(engine.Read().Matches(screen));
    ASSERT_TRUE(snapshot);
    EXPECT_TRUE(engine.DrawTexture(*snapshot).Matches(screen));
}

TEST_F(TimelineGL2Test, aSnapshotOfASceneIsAsTheSceneIs) {
    struct Case {
        const char* what;
        std::function<void()> change;
    };
    const auto mirror = [&] {
        // Mirrored, the scene runs from its origin at 64 back to 0 and still fills the screen.
        scene->Scale = {-1, 1, 1};
        scene->Position = {64, 0, 0};
    };
    for (const auto& [what, change] : std::initializer_list<Case>{
             {"lit", [&] { LightPhoto(*scene); }},
             {"masked", [&] { scene->AddMask(MakeMask({4, 4, 40, 12})); }},
             {"with a hole", [&] { photo->AddMask(MakeMask({4, 4, 20, 12}, MaskMode::Subtract)); }},
             {"mirrored", mirror}}) {
        SCOPED_TRACE(what);
        Rebuild();
        change();
        const Picture screen = Draw();
        const Ref<Texture> snapshot = Snapshot(*scene);
        ASSERT_TRUE(snapshot);
        // Shows the snapshot as an ordinary sprite in an unrelated scene, so light, masks and
        // mirroring must already be in the picture, and its transparency must blend like that of
        // any texture.
        const Ref<Timeline> album = MakeScene(64, 48);
        AddSprite(*album, {0, 0, 64, 48}, snapshot);
        EXPECT_TRUE(engine.DrawFrame(*album).Matches(screen));
    }
}

TEST_F(TimelineGL2Test, aSnapshotBelowAHiddenParentShowsWhereThingsAreNow) {
    Draw();
    parent->Visible = false;
    Draw();
    Draw();
    // Moved while the parent is hidden, so no frame has yet placed the photo here. Pixel 18 is 2
    // in the moved photo and red; at its old place it would be in the right-hand quadrant.
    photo->Position = {16, 0, 0};
    const Ref<Texture> snapshot = Snapshot(*clip);
    ASSERT_TRUE(snapshot);
    EXPECT_TRUE(engine.DrawTexture(*snapshot).Shows(18, 2, kRed));
    // Showing the branch for the picture must not leave the parent visible.
    EXPECT_FALSE(parent->Visible.Value());
}

TEST_F(TimelineGL2Test, aSnapshotShowsAFrozenTimelineWhereItHasMovedTo) {
    clip->Freeze(1);
    Draw();
    // The freeze frame was taken at the old position, so the snapshot has to place it by the
    // clip's current one.
    clip->Position = {4, 28, 0};
    const Picture screen = Draw();
    const Ref<Texture> snapshot = Snapshot(*scene);
    ASSERT_TRUE(snapshot);
    EXPECT_TRUE(engine.DrawTexture(*snapshot).Matches(screen));
}

TEST_F(TimelineGL2Test, aSnapshotShowsTheLiveChildrenOfAFrozenHiddenOrCulledTimeline) {
    engine.Device().EnableViewportCulling(true);
    // Far outside the 64 pixels of the screen, so that the clip is culled as well as frozen and,
    // below, hidden.
    clip->Position = {500, 0, 0};
    clip->Freeze(1);
    Draw();
    clip->Visible = false;
    // Without its texture the photo is plain white. The freeze frame still holds red at this
    // corner, so a white pixel proves that the live child was drawn.
    photo->SetTexture(nullptr);

    const Ref<Texture> snapshot = Snapshot(*clip);
    ASSERT_TRUE(snapshot);
    EXPECT_TRUE(engine.DrawTexture(*snapshot).Shows(1, 1, kWhite));
    EXPECT_FALSE(clip->Visible.Value());
}

// Compares a clip half way through a glide with one resting at that very place: (24, 8) to (0, 24)
// is at (12, 16) half way, and opacity 1 to 0 is at 0.5.
TEST_F(TimelineGL2Test, aGlidingTimelineIsMaskedAndPicturedWhereItIsSeen) {
    const auto picture = [&] {
        const Picture screen = Draw();
        const Ref<Texture> snapshot = Snapshot(*clip, {4, 2, 32, 16}, 2);
        EXPECT_TRUE(engine.Read().Matches(screen));
        return std::pair(screen, snapshot ? engine.DrawTexture(*snapshot) : screen);
    };
    clip->AddMask(MakeMask({4, 4, 20, 12}));
    Draw();
    Glide({0, 24, 0}, 0);
    const auto gliding = picture();

    glide->UnAdoptParentsChildren();
    clip->Position = {12, 16, 0};
    clip->Opacity = 0.5f;
    const auto resting = picture();
    EXPECT_TRUE(gliding.first.Matches(resting.first));
    EXPECT_TRUE(gliding.second.Matches(resting.second));
    // At scale 2 from (4, 2), pixel (2, 6) is (5, 5) in the clip, just inside the mask. Half of
    // red is stored with its colour already multiplied by alpha, hence 0x80 in both.
    EXPECT_TRUE(resting.second.Shows(2, 6, 0x80000080));
}

TEST_F(TimelineGL2Test, aSnapshotIsOfTheScaledPartThatLiesOnTheTimeline) {
    struct Case {
        const char* what;
        RectangleI rectangle;
        RealFloat scale;
        ReadPixelsMode mode;
        SizeI size;
        uint32_t firstPixel;
    };
    using enum ReadPixelsMode;
    // The rectangle holds left, top, right and bottom, and is cut to the timeline before scaling:
    // (20, 10) to (99, 99) leaves 12 x 6, which at scale 2 gives 24 x 12. Bottom up, or not read
    // back, the first row is the lowest one, which starts with blue.
    for (const Case& c :
         std::initializer_list<Case>{{"all, halved", {}, 0.5f, TopDown, {16, 8}, kRed},
                                     {"past the corner", {20, 10, 99, 99}, 2, TopDown, {24, 12}, kWhite},
                                     {"before the origin", {-5, -5, 4, 4}, 1, TopDown, {4, 4}, kRed},
                                     {"bottom up", {}, 1, BottomUp, {32, 16}, kBlue},
                                     {"not read back", {}, 1, None, {32, 16}, kBlue}}) {
        SCOPED_TRACE(c.what);
        const Ref<Texture> snapshot = Snapshot(*clip, c.rectangle, c.scale, c.mode);
        ASSERT_TRUE(snapshot);
        EXPECT_EQ(snapshot->GetDimensions(), c.size);
        EXPECT_TRUE(engine.DrawTexture(*snapshot).Shows(0, 0, c.firstPixel));
    }
    // Requests that must give no picture: one wholly to the right of the clip, one whose right and
    // bottom lie before its left and top, and one of 16000 x 8000 pixels.
    EXPECT_FALSE(Snapshot(*clip, {40, 0, 50, 8}));
    EXPECT_FALSE(Snapshot(*clip, {8, 8, 2, 2}));
    EXPECT_FALSE(Snapshot(*clip, {}, 500)) << "gigabytes";
}

TEST_F(TimelineGL2Test, onlyWhatItsOwnCameraDoesNotShowIsCulled) {
    engine.Device().EnableViewportCulling(true);
    parent->TwoDimension = false;
    // Beyond the screen's 64 units but within the 128 that the parent's camera shows. Point (92,
    // 10), which is (2, 2) in the clip, appears at (46, 5).
    clip->Position = {90, 8, 0};
    const auto camera = ClassFactory::Instance().Create<Camera>(NameHash("Camera"));
    camera->SetupDistance(200, 128, 96);  // at half the size
    parent->Attach(camera);
    EXPECT_TRUE(Draw().Shows(46, 5, kRed));
    // The camera now shows 136 to 264 across, while the clip ends at 90 + 32 = 122.
    camera->Position = {200, 48, 200};
    Draw();
    EXPECT_FALSE(photo->RenderEnabled());
}

TEST_F(TimelineGL2Test, aTouchHitsWhereItsCameraShowsTheNode) {
    const auto camera = ClassFactory::Instance().Create<Camera>(NameHash("Camera"));
    camera->SetupDistance(200, 128, 96);  // at half the size
    parent->Attach(camera);
    parent->TwoDimension = false;
    camera->OrthoViewport = RectangleF{0, 0, 128, -96};
    camera->UseOrthoViewport = true;
    for (const bool orthographic : {false, true}) {
        SCOPED_TRACE(orthographic);
        camera->Ortho = orthographic;
        // The orthographic viewport starts at the camera, so the camera sits at the origin; in
        // perspective it has to look at the middle of the 128 x 96 area.
        camera->Position = orthographic ? Vector3{0, 0, 200} : Vector3{64, 48, 200};
        EXPECT_TRUE(Draw().Shows(12, 4, kRed));
        const auto hits = Pick(engine.Device(), *photo, {20, 6});
        ASSERT_EQ(hits.size(), 1u);
        // Touch (20, 6) is (40, 12) in the parent and (16, 4) in the photo: 16 / 32 = 0.5 and 4 /
        // 16 = 0.25. Touch (40, 20) is (80, 40), well outside the clip.
        EXPECT_NEAR(hits[0].point.x, 0.5, 0.01);
        EXPECT_NEAR(hits[0].point.y, 0.25, 0.01);
        EXPECT_TRUE(Pick(engine.Device(), *photo, {40, 20}).empty());
    }

    parent->TwoDimension = true;  // its children are not drawn through the camera then, whatever they say
    photo->TwoDimension = false;
    EXPECT_TRUE(Draw().Shows(24, 8, kRed));
    EXPECT_EQ(Pick(engine.Device(), *photo, {40, 20}).size(), 1u);
}

TEST_F(TimelineGL2Test, aTouchHitsWhereTheMasksShowTheNode) {
    const auto addCamera = [&] {
        const auto camera = ClassFactory::Instance().Create<Camera>(NameHash("Camera"));
        camera->SetupDistance(200, 128, 96);  // at half the size
        clip->Attach(camera);
        clip->TwoDimension = false;
    };
    const auto mask = [](TransformNode& node, const RectangleF& area, MaskMode::Enum mode = MaskMode::Add) {
        node.AddMask(MakeMask(area, mode));
    };
    const auto addLayerParent = [&] {
        // White, so that the sprite itself is never mistaken for the red photo in the comparison
        // below.
        const auto layerParent = AddSprite(*clip, {0, 0, 4, 4}, kWhite);
        layerParent->Layer = 7;
        mask(*layerParent, {0, 0, 4, 4});
        photo->LayerParent = 7;
        clip->BuildUpdateTree();
    };
    const auto freezeAndMove = [&] {
        clip->Frozen = true;
        // Takes the freeze frame at the old place first, so that touches have to follow the
        // picture to where it is drawn after the move.
        Draw();
        clip->Position = {4, 20, 0};
    };
    struct Case {
        const char* what;
        std::function<void()> change;
    };
    const auto maskBoth = [&](MaskMode::Enum outer, MaskMode::Enum inner) {
        // The modes are copied because the returned function runs after this call has ended, when
        // its parameters are gone.
        return [&, outer, inner] {
            mask(*clip, {4, 4, 20, 12}, outer);
            mask(*photo, {12, 2, 28, 10}, inner);
        };
    };
    for (const auto& [what, change] :
         std::initializer_list<Case>{{"through a camera",
                                      [&] {
                                          addCamera();
                                          mask(*parent, {16, 6, 40, 12});
                                      }},
                                     {"added", maskBoth(MaskMode::Add, MaskMode::Add)},
                                     {"their difference", maskBoth(MaskMode::Add, MaskMode::Difference)},
                                     {"only a hole", maskBoth(MaskMode::Subtract, MaskMode::Intersect)},
                                     {"only an opening", maskBoth(MaskMode::Intersect, MaskMode::Subtract)},
                                     {"with a masked layer parent", addLayerParent},
                                     {"frozen and moved", freezeAndMove}}) {
        SCOPED_TRACE(what);
        Rebuild();
        // A single red all over makes a red pixel mean that the photo is visible there, so the
        // picture itself says where touches must hit.
        photo->SetTexture(MakePlainTexture(8, 8, kRed));
        change();
        const Picture picture = Draw();
        for (int y = 1; y < picture.Height(); y += 2) {
            for (int x = 1; x < picture.Width(); x += 2) {
                // Touches the middle of the pixel, which keeps the pick away from the edges
                // between pixels.
                const Vector2 touched{static_cast<RealFloat>(x) + 0.5f, static_cast<RealFloat>(y) + 0.5f};
                EXPECT_EQ(Pick(engine.Device(), *photo, touched).size(), picture.At(x, y) == kRed ? 1u : 0u)
                    << x << ", " << y;
            }
        }
    }
}

TEST_F(TimelineGL2Test, whatRestsIsSeenAndTouchedAgainWhenItComesBack) {
    const auto popUp = [&] {
        // Opacity and size come back in separate frames: the clip is drawn once at full opacity
        // while its scale is still zero, and must recover from that too.
        clip->Scale = {0, 0, 1};
        clip->Opacity = 0;
        Draw();
        clip->Opacity = 1;
        Draw();
        clip->Scale = {1, 1, 1};
    };
    const auto hideAndShow = [&] {
        clip->Visible = false;
        Draw();
        clip->Visible = true;
    };
    const auto fadeOutAndIn = [&] {
        parent->Opacity = 0;
        Draw();
        parent->Opacity = 1;
    };
    for (const bool frozen : {false, true}) {
        for (const std::function<void()>& leaveAndReturn :
             std::initializer_list<std::function<void()>>{hideAndShow, fadeOutAndIn, popUp}) {
            Rebuild();
            clip->Frozen = frozen;
            Draw();
            // Each round tests one kind of rest: a frozen clip, or a live one marked as still.
            clip->SetStill(!frozen);
            leaveAndReturn();
            EXPECT_TRUE(Draw().Shows(26, 10, kRed)) << "frozen: " << frozen;
            EXPECT_EQ(Pick(engine.Device(), *photo, {26, 10}).size(), 1u) << "frozen: " << frozen;
        }
    }
}

TEST_F(TimelineGL2Test, aTiltedNodeIsHitWithinTheMaskOfItsParent) {
    // The tilt takes the photo out of the plane of the clip's mask, so the point that is hit must
    // be tested where the mask is seen, not by its depth.
    photo->Rotation = Quaternion{0, 0.5f, 0, 1};
    clip->AddMask(MakeMask({0, 0, 32, 16}));
    EXPECT_TRUE(Draw().Shows(26, 10, kRed));
    EXPECT_EQ(Pick(engine.Device(), *photo, {26, 10}).size(), 1u);
}

class TimelineWithoutMaterialsTest : public TimelineGL2Test {
protected:
    TimelineWithoutMaterialsTest() : TimelineGL2Test("<EnableMaterialSystem>false</EnableMaterialSystem>") {}
};

// Half opacity checks that this way of drawing applies the clip's fade, and hiding the photo
// ensures that the last frame can come from nothing but the freeze frame.
TEST_F(TimelineWithoutMaterialsTest, theBuiltInProgramDrawsTheFreezeFrame) {
    clip->Opacity = 0.5f;
    const Picture live = Draw();
    clip->Freeze(1);
    Draw();
    photo->Visible = false;
    EXPECT_TRUE(Draw().Matches(live));
}

}
}
