/*
 * Plays glides that carry a scene from one container into another, or the controls of a scene to a
 * marker, and checks where a node is seen, who owns the scene and which messages come. Creating a
 * glide gives the scene to its new container at once, while the picture stays behind until the
 * glide plays. MoveTo creates one for the guest, and XAfter runs frames and reads the x of its
 * Dot. A glide has to be held while it matters: dropped unplayed, it leaves the scene at its new
 * place.
 */
#include "animation/FxControlsAnimation.h"

#include "controls/FxSceneContainer.h"
#include "host/FxHost.h"
#include "scene/properties/Keyframes.h"
#include "testing/CapturedTraces.h"
#include "testing/fx/AnimationLog.h"
#include "testing/fx/ControlScenes.h"

#include <thread>

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;
using controls::FxSceneContainer;

// The usual length: over the 400 between two neighbouring containers, a linear glide moves 100 a
// frame.
constexpr RealFloat kFourFrames = 4 / kFramesPerSecond;

// Containers at x = 0, 400 and 800, of which the first hosts a guest with the node Dot at its origin.
class ControlsAnimation : public SceneTest {
protected:
    // A glide into the container of this name gives each percentage that is set a frame of its own
    // while the host keeps up; the tests of waiting percentages depend on it.
    static constexpr String kMain = u"SceneContainer.Container_Main_1";

    // The last frame shows the guest in Left, so that a glide created afterwards has a place at x
    // = 0 to set off from.
    ControlsAnimation() {
        AddControl<FxSceneContainer>(root, u"Left");
        AddControl<FxSceneContainer>(root, u"Right")->Position = Vector3{400, 0, 0};
        AddControl<FxSceneContainer>(root, kMain)->Position = Vector3{800, 0, 0};
        scene = Show(*root);
        left = scene->GetDescendant<FxSceneContainer>(u"Left");
        right = scene->GetDescendant<FxSceneContainer>(u"Right");

        const Ref<Timeline> guestRoot = AddTimeline(nullptr, u"Guest");
        AddControl<FxNodeControl>(guestRoot, u"Dot");
        AddControl<FxSceneContainer>(guestRoot, u"Inner");
        guest = files.Load(*guestRoot);
        dot = guest->GetDescendant<FxNodeControl>(u"Dot");
        left->SetScene(guest);
        StepFrames(1);
    }

    Ref<FxControlsAnimation> MoveTo(const String& container, RealFloat duration = kFourFrames) {
        return scene->GetDescendant<FxSceneContainer>(container)->CreateControlAnimation(duration, guest);
    }

    // Runs the frames first and then reads, so calls in a row add up: 1 and then 2 look at the
    // third frame. With 0 it reads without running any.
    RealFloat XAfter(int frames) {
        StepFrames(frames);
        return dot->GetWorldPosition().x;
    }

    // Whether Dot hangs directly below the node of its scene again, and no glide has kept it.
    // Nodes are read under the host lock.
    bool GuestHasItsNodes() const {
        const AutoHostLock lock;
        return dot->GetNode()->GetParent() == guest->GetNode();
    }

    // Has frames take that long until the host thinks them slow, or no longer does.
    static void RunFramesUntil(bool lowFps, std::chrono::milliseconds frameTime) {
        // Each round posts a sleep to the render thread and runs a frame, until the host has
        // changed its mind. The loop has no other way out, so the time must be long enough for
        // slow frames, or short enough for fast ones.
        while (FxHost::Instance().IsLowFps() != lowFps) {
            PostLater(Rule::RenderDispatcher, [frameTime] { std::this_thread::sleep_for(frameTime); });
            StepFrames(1);
        }
    }

    Ref<FxScene> scene;
    Ref<FxSceneContainer> left;
    Ref<FxSceneContainer> right;
    Ref<FxScene> guest;
    Ref<FxNodeControl> dot;
};

TEST_F(ControlsAnimation, carriesASceneIntoAnotherContainer) {
    const auto move = MoveTo(u"Right");
    AnimationLog log(*move);
    // Right owns the guest and Left is empty as soon as the glide exists, yet Dot is still seen at
    // 0 until Play.
    EXPECT_EQ(right->GetScene(), guest);
    EXPECT_FALSE(left->GetScene());
    EXPECT_EQ(XAfter(2), 0);

    move->Play();
    EXPECT_EQ(XAfter(1), 100);
    EXPECT_EQ(XAfter(2), 300);
    EXPECT_EQ(XAfter(3), 400);
    EXPECT_EQ(log.Take(), "start stop:Stop");
    EXPECT_TRUE(GuestHasItsNodes());

    // Played to its end, a glide is over: it cannot be begun again, and later calls neither move
    // the scene nor send a message.
    EXPECT_FALSE(move->BeginAnimation({}));
    move->Play();
    move->SetPlaybackPercentage(0);
    move->Reset();
    EXPECT_EQ(XAfter(1), 400);
    EXPECT_EQ(log.Take(), "");
}

TEST_F(ControlsAnimation, carriesASceneThatWasNotShownYetFromItsPlaceToo) {
    struct Case {
        const char* what;
        bool inView, visible;
    };
    for (const auto& [what, inView, visible] : {
             Case{"the scene around it comes into the view later", false, true},
             Case{"that is hidden", true, false},
             Case{"that is shown", true, true},
         }) {
        SCOPED_TRACE(what);
        // A second copy of the scene from the same file, with containers of its own, so that
        // neither it nor its guest has been in a frame before.
        const Ref<FxScene> around = FxScene::Create(scene->GetLoadedFile(), visible);
        if (inView) {
            view->AddChild(around);
            StepFrames(1);
        }
        guest = FxScene::Create(guest->GetLoadedFile(), true);
        dot = guest->GetDescendant<FxNodeControl>(u"Dot");
        Ref<FxControlsAnimation> move;
        CallAndWait(Rule::HostLock, [&] {  // no frame comes between the two
            around->GetDescendant<FxSceneContainer>(u"Right")->SetScene(guest);
            move = around->GetDescendant<FxSceneContainer>(kMain)->CreateControlAnimation(kFourFrames, guest);
        });
        around->SetVisibility(true);
        if (!inView) {
            view->AddChild(around);
        }
        // The place to set off from is that of Right, at 400, although no frame has shown the
        // guest there and it belongs to the main container already. A quarter of the way to 800
        // then gives 500.
        EXPECT_EQ(XAfter(1), 400);
        move->Play();
        EXPECT_EQ(XAfter(1), 500);
    }
}

TEST_F(ControlsAnimation, carriesASceneWithinAnotherThatGlidesThoughNeitherWasShownYet) {
    const Ref<FxScene> around = FxScene::Create(scene->GetLoadedFile(), true);
    const Ref<FxScene> folder = FxScene::Create(scene->GetLoadedFile(), true);
    guest = FxScene::Create(guest->GetLoadedFile(), true);
    dot = guest->GetDescendant<FxNodeControl>(u"Dot");
    const auto slotOf = [](const Ref<FxScene>& host, const String& name) {
        return host->GetDescendant<FxSceneContainer>(name);
    };
    slotOf(folder, u"Right")->SetScene(guest);
    slotOf(around, u"Right")->SetScene(folder);
    // Is never played, but has to be held: it keeps the folder at the 400 of Right. The guest
    // inside is at 400 of the folder and glides to 800 there, which gives 400 + 400 and, a frame
    // later, 400 + 500.
    const auto opening = slotOf(around, kMain)->CreateControlAnimation(kFourFrames, folder);
    const auto move = slotOf(folder, kMain)->CreateControlAnimation(kFourFrames, guest);
    view->AddChild(around);
    EXPECT_EQ(XAfter(1), 400 + 400);
    move->Play();
    EXPECT_EQ(XAfter(1), 400 + 500);
}

TEST_F(ControlsAnimation, tellsTheSceneToBeWhereItIsSeen) {
    // The scene and a node within it have to agree on the place that is seen, even when another
    // container owns the scene by then.
    const auto expectIt = [&](RealFloat x) {
        EXPECT_EQ(guest->GetWorldPosition().x, x);
        EXPECT_EQ(dot->GetWorldPosition().x, x);
    };
    right->SetScene(guest);
    StepFrames(1);
    Ref<FxControlsAnimation> move;
    CallAndWait(Rule::HostLock, [&] {  // no frame comes between the two
        move = MoveTo(kMain);
        expectIt(400);
    });
    move->Play();
    StepFrames(2);
    expectIt(600);

    const CapturedTraces traces;
    // Begun in the middle of another glide, it sets off from the 600 that is seen and not from the
    // 800 where the scene belongs.
    const auto next = MoveTo(u"Left");
    expectIt(600);
    next->Play();
    StepFrames(6);
    expectIt(0);
    EXPECT_TRUE(traces.Texts(TraceLevel::Warning).empty());
}

TEST_F(ControlsAnimation, isPausedGoesOnAndIsTakenBack) {
    const auto move = MoveTo(u"Right");
    AnimationLog log(*move);
    move->Play(0, 1, 1, AnimationPlayMode::Once, Interpolate::InQuad);
    // Half of the time with InQuad is 0.5 * 0.5 = 0.25 of the way, and that eased share is the
    // percentage told. One frame after the pause it is 0.75 * 0.75 of 400, which is 225.
    EXPECT_EQ(XAfter(2), 100);
    EXPECT_EQ(move->GetPlaybackPercentage(), 0.25f);

    move->Pause();
    EXPECT_EQ(XAfter(2), 100);
    move->Proceed();
    EXPECT_EQ(XAfter(1), 225);

    // The pace is that of the whole way, 100 a frame, not of what is left of it. From 325 two
    // frames lead 75 up to 400 and 125 back, to 275.
    move->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 1, 1, AnimationPlayMode::PingPong);
    EXPECT_EQ(XAfter(1), 325);
    EXPECT_EQ(XAfter(2), 275);

    move->Reset();
    // A Play during a play adds a start without a stop before it, unlike in a bundle.
    EXPECT_EQ(log.Take(), "start stop:Pause start:Proceed start loop stop:Reset");
    EXPECT_EQ(left->GetScene(), guest);
    EXPECT_EQ(XAfter(1), 0);
    EXPECT_TRUE(GuestHasItsNodes());
}

TEST_F(ControlsAnimation, staysWhereThePlayHasBroughtIt) {
    const auto swipe = MoveTo(u"Right");
    AnimationLog log(*swipe);
    swipe->SetPlaybackPercentage(0.75f);
    EXPECT_EQ(XAfter(1), 300);
    // From 0.75 to 0.25 is half of the way and takes two frames. After four the guest still stands
    // at 100: ending short of 0 does not send it home. The percentage set before has left no
    // message in the log.
    swipe->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 0.25f);
    EXPECT_EQ(XAfter(4), 100);
    EXPECT_EQ(log.Take(), "start stop:Stop");

    Ref<FxScene> whereItIsHeard;
    // Looks at Left from within the stop message: by then a glide that was played back to 0 must
    // have returned the scene to the container it came from.
    MessageCallbackListener<FxAnimationPlaybackInfo> listener([&](const auto&) { whereItIsHeard = left->GetScene(); });
    swipe->GetStopPlayEventSource().Bind(&listener);
    swipe->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 0);
    EXPECT_EQ(XAfter(1), 0);
    EXPECT_EQ(XAfter(2), 0);
    EXPECT_EQ(log.Take(), "start stop:Stop");
    EXPECT_EQ(whereItIsHeard, guest);
    EXPECT_TRUE(GuestHasItsNodes());
}

TEST_F(ControlsAnimation, playedBackItLeavesASceneWhereTheApplicationHasPutItMeanwhile) {
    const auto swipe = MoveTo(u"Right");
    AnimationLog log(*swipe);
    swipe->Play(0.5f, 0);
    const auto elsewhere = scene->GetDescendant<FxSceneContainer>(kMain);
    // The application takes the scene out of the glide that is on its way home. The glide still
    // runs and tells its end, but may not fetch the scene back to Left.
    elsewhere->SetScene(guest);
    EXPECT_EQ(XAfter(4), 800);
    EXPECT_EQ(log.Take(), "start stop:Stop");
    EXPECT_EQ(elsewhere->GetScene(), guest);
}

TEST_F(ControlsAnimation, droppedUnplayedItLeavesTheSceneAtItsNewPlace) {
    // The result is dropped at once, so the guest is seen at 400 in the next frame, without a way
    // between.
    MoveTo(u"Right");
    EXPECT_EQ(XAfter(1), 400);
    EXPECT_TRUE(GuestHasItsNodes());
}

TEST_F(ControlsAnimation, theNextCanBeBegunWhenOneEnds) {
    const auto there = MoveTo(u"Right");
    // Lives outside the listener, as the glide created there has to outlast the call. The listener
    // is bound to the first glide alone, so the end of this one does not turn it round again.
    Ref<FxControlsAnimation> back;
    MessageCallbackListener<FxAnimationPlaybackInfo> turnRound([&](const auto&) {
        back = MoveTo(u"Left");
        back->Play();
    });
    there->GetStopPlayEventSource().Bind(&turnRound);

    there->Play();
    EXPECT_EQ(XAfter(4), 400);
    // The way back begun in the stop message has its first step in the very next frame.
    EXPECT_EQ(XAfter(1), 300);
    EXPECT_EQ(XAfter(4), 0);
    EXPECT_TRUE(GuestHasItsNodes());
}

TEST_F(ControlsAnimation, theNextGoesOnFromWhereOneWasTakenBack) {
    const auto first = MoveTo(u"Right");
    first->SetPlaybackPercentage(0.5f);
    EXPECT_EQ(XAfter(1), 200);

    Ref<FxControlsAnimation> second;
    // The reset sends the guest to Left at 0, but no frame shows it there before the second glide
    // begins. So that one starts from the 200 seen last, and its first quarter leads to 250.
    CallAndWait(Rule::Timeline, [&] {  // between two frames
        first->Reset();
        second = MoveTo(u"Right");
        second->Play();
    });

    EXPECT_EQ(XAfter(1), 250);
    EXPECT_EQ(XAfter(3), 400);

    Ref<FxControlsAnimation> third;
    CallAndWait(Rule::Timeline, [&] {
        // A glide that comes and goes between two frames is never seen, so the next one starts
        // from 400 and not from 0: a quarter of the way to 800 gives 500.
        MoveTo(u"Left");  // and dropped before any frame
        third = MoveTo(kMain);
        third->Play();
    });
    EXPECT_EQ(XAfter(1), 500);
}

TEST_F(ControlsAnimation, scenesThatMoveUpTogetherAreTakenBackOneAfterTheOther) {
    const Ref<Timeline> nextRoot = AddTimeline(nullptr, u"Next");
    AddControl<FxNodeControl>(nextRoot, u"Dot");
    const Ref<FxScene> next = files.Load(*nextRoot);
    right->SetScene(next);

    const auto first = MoveTo(kMain);
    const auto second = left->CreateControlAnimation(kFourFrames, next);
    AnimationLog log(*second);
    // The guest has one frame to go and the other scene three. Left takes the guest back while the
    // other, which was given to Left meanwhile, is still on its way to Right. It started at 100
    // and is at 300 after two frames.
    first->Play(0.25f, 0);
    second->Play(0.75f, 0);
    EXPECT_EQ(XAfter(2), 0);
    EXPECT_EQ(left->GetScene(), guest);
    EXPECT_EQ(next->GetDescendant<FxNodeControl>(u"Dot")->GetWorldPosition().x, 300);

    StepFrames(2);
    EXPECT_EQ(right->GetScene(), next);
    // The late arrival of the second scene in Right may not push the guest out of Left again.
    EXPECT_EQ(left->GetScene(), guest);
    EXPECT_EQ(log.Take(), "start stop:Stop");
}

TEST_F(ControlsAnimation, whileSeveralGoOnItDoesNotJump) {
    // Holds all glides to the end of the test, so that none is dropped while a later one goes on
    // from it.
    List<Ref<FxControlsAnimation>> glides;
    RealFloat before = XAfter(1);
    const auto glide = [&](const String& container, int duration, int frames) {
        glides.push_back(scene->GetDescendant<FxSceneContainer>(container)->CreateControlAnimation(
            duration / kFramesPerSecond, guest));
        glides.back()->Play();
        for (int frame = 0; frame < frames; ++frame) {
            const RealFloat now = XAfter(1);
            // The fastest glide covers 800 in 16 frames, 50 a frame. A limit of 60 lets that pass
            // and catches a leap when a glide begins, or when the first one ends below the others.
            EXPECT_LT(std::abs(now - std::exchange(before, now)), 60) << "at " << now;
        }
    };
    glide(kMain, 16, 8);
    glide(u"Left", 40, 3);
    glide(u"Right", 16, 18);  // the first ends meanwhile
    EXPECT_EQ(before, 400);
}

TEST_F(ControlsAnimation, severalThatAreTakenBackOnTheirWayGoStraightHome) {
    struct Case {
        const char* what;
        std::function<void(FxControlsAnimation& first, FxControlsAnimation& second)> takeBack;
    };
    const auto play = [](FxControlsAnimation& glide, RealFloat end) {
        glide.Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, end);
    };
    const Case cases[] = {
        {"the newest first",
         [&](auto& first, auto& second) {
             play(second, 0);
             play(first, 0);
         }},
        {"the newest by a reset",
         [&](auto& first, auto& second) {
             play(first, 0);
             second.Reset();
         }},
        {"with one that has not set off",
         [&](auto& first, auto& second) {
             const auto third = MoveTo(u"Left");
             play(first, 0);
             play(second, 0);
             play(*third, 0);
             StepFrames(1);
         }},
        {"with one that changes its mind",
         [&](auto& first, auto& second) {
             const auto third = MoveTo(u"Left");
             play(second, 0);
             for (const RealFloat end : {0, 1}) {
                 play(*third, end);
             }
             play(first, 0);
             play(*third, 0);
             StepFrames(3);
         }},
    };
    for (const auto& [what, takeBack] : cases) {
        SCOPED_TRACE(what);
        // The table shares one scene, so each case begins by putting the guest back into Left.
        left->SetScene(guest);
        const auto first = MoveTo(u"Right", 8 * kFourFrames);
        first->Play();
        StepFrames(16);
        const auto second = MoveTo(kMain, 2 * kFourFrames);
        second->Play();
        RealFloat before = XAfter(7);
        takeBack(*first, *second);
        for (int frame = 0; frame < 24; ++frame) {
            const RealFloat now = XAfter(1);
            // Positive towards home: x may never grow again, nor fall by 100 at once. Frames that
            // a case has run itself count towards the first step, as the place before them was
            // kept.
            const RealFloat step = std::exchange(before, now) - now;
            EXPECT_TRUE(step >= 0 && step < 100) << "to " << now << " in frame " << frame;
        }
        EXPECT_EQ(before, 0);
        EXPECT_EQ(left->GetScene(), guest);
    }
}

TEST_F(ControlsAnimation, oneThatIsTakenBackBelowTheNextStaysBetweenItsPlaces) {
    const auto first = MoveTo(u"Right", 2 * kFourFrames);
    // Lasts 10 frames, so after 9 it is nearly at 800 while the first, with 8, is over. It then
    // runs back below the third, which takes 32 frames to Left. However the two are combined, the
    // guest may not leave the span between 0 and 800.
    const auto second = MoveTo(kMain, 2.5f * kFourFrames);
    first->Play();
    second->Play();
    StepFrames(9);  // the first has ended
    const auto third = MoveTo(u"Left", 8 * kFourFrames);
    third->Play();
    second->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 0);
    for (int frame = 0; frame < 32; ++frame) {
        const RealFloat now = XAfter(1);
        EXPECT_TRUE(now >= 0 && now <= 800) << now << " in frame " << frame;
    }
}

TEST_F(ControlsAnimation, whileANewerOneCarriesItAResetDoesNotMakeItLeap) {
    const auto first = MoveTo(u"Right", 2 * kFourFrames);
    const auto second = MoveTo(kMain, 2 * kFourFrames);
    first->Play();
    StepFrames(4);
    second->Play();
    const RealFloat before = XAfter(2);
    first->Reset();
    // Lets the reset take effect in a frame without time, so that any difference would come from
    // the reset and not from the glide going on.
    host.Step(0);
    EXPECT_NEAR(XAfter(0), before, 1);
}

TEST_F(ControlsAnimation, eachOfSeveralTellsItsEnd) {
    // They last 12, 8 and 4 frames and are played at once. The older ones are covered by newer
    // ones, but each still has to send one start and one stop; 14 frames outlast the longest.
    const Ref<FxControlsAnimation> glides[] = {MoveTo(u"Right", 3 * kFourFrames), MoveTo(kMain, 2 * kFourFrames),
                                               MoveTo(u"Left")};
    AnimationLog logs[] = {AnimationLog(*glides[0]), AnimationLog(*glides[1]), AnimationLog(*glides[2])};
    for (const auto& glide : glides) {
        glide->Play();
    }
    StepFrames(14);
    for (AnimationLog& log : logs) {
        EXPECT_EQ(log.Take(), "start stop:Stop");
    }
}

TEST_F(ControlsAnimation, canBePlayedAgainWhenItIsHome) {
    const auto move = MoveTo(u"Right");
    move->Play(0.5f, 0);
    StepFrames(4);
    // A glide that was played back to 0 is not over, unlike one that has reached 1, so it can be
    // sent off again. Its first frame leads from 0 to 100.
    move->Play(0.5f, 0);  // it is there already
    move->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 1);
    EXPECT_EQ(XAfter(1), 100);

    const auto next = MoveTo(kMain);
    move->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 0);
    StepFrames(4);
    // Once the newer glide has put the guest into the main container, the application returns it
    // to Left, and the older glide finds it there and can carry it to Right again.
    next->Stop();
    left->SetScene(guest);
    move->Play();
    EXPECT_EQ(XAfter(5), 400);
    EXPECT_EQ(right->GetScene(), guest);
}

TEST_F(ControlsAnimation, whenTheNextIsResetItGoesOn) {
    const auto move = MoveTo(u"Right");
    move->Play();
    StepFrames(1);
    const auto next = MoveTo(kMain);
    next->SetPlaybackPercentage(0.5f);
    next->Reset();
    // The first glide had come to 100 when the next was created. With that one reset and no frame
    // between, it takes its second step as if nothing had happened.
    EXPECT_EQ(XAfter(1), 200);
    move->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 0);
    EXPECT_EQ(XAfter(4), 0);
    EXPECT_EQ(left->GetScene(), guest);
}

TEST_F(ControlsAnimation, aSceneThatIsUnloadedAfterItHasLostItsPlaceIsGone) {
    const Ref<FxScene> next = files.Load(*AddTimeline(nullptr, u"Next"));
    right->SetScene(next);
    const auto main = scene->GetDescendant<FxSceneContainer>(kMain);
    const auto first = MoveTo(kMain);
    // Takes the main container from the guest, whose glide has not been played. Unloading the
    // guest must also remove what that glide still shows, so that one child is left in the
    // container.
    const auto second = main->CreateControlAnimation(kFourFrames, next);
    guest->Unload();
    EXPECT_EQ(main->GetNode()->GetChildren().size(), 1u);
}

TEST_F(ControlsAnimation, anOlderOneDoesNotCarryWhatIsPutThereLater) {
    const auto held = scene->CreateControlAnimation(kFourFrames, u"End");
    // Is held halfway and never played, so it is still there when the guest arrives. The guest has
    // to be seen at the 500 where Right was put and not be drawn along.
    held->SetPlaybackPercentage(0.5f);
    const auto next = scene->CreateControlAnimation(kFourFrames, u"Intro");
    next->Play();
    StepFrames(5);
    right->SetPosition({500, 0, 0});
    right->SetScene(guest);
    EXPECT_EQ(XAfter(1), 500);
}

TEST_F(ControlsAnimation, isRefusedForASceneThatCannotBeMoved) {
    // Refused are a null scene, the scene that the container itself belongs to, and a container
    // inside the very guest that is to move. None of these attempts may take the guest out of
    // Left.
    EXPECT_FALSE(right->CreateControlAnimation(1, Ref<FxScene>()));
    EXPECT_FALSE(right->CreateControlAnimation(1, scene));
    EXPECT_FALSE(MoveTo(u"Inner"));
    EXPECT_EQ(left->GetScene(), guest);

    left->MoveScene(scene);
    EXPECT_FALSE(MoveTo(u"Right"));
}

TEST_F(ControlsAnimation, intoAMainContainerEachPercentageGetsAFrameWhileTheHostKeepsUp) {
    const auto move = MoveTo(kMain);
    const auto setThree = [&] {
        for (const RealFloat percentage : {0.25f, 0.5f, 0.75f}) {
            move->SetPlaybackPercentage(percentage);
        }
    };
    setThree();
    // The way to the main container is 800 long, so the three percentages are 200, 400 and 600,
    // one in each frame. The fourth frame finds none waiting and stays.
    for (const RealFloat x : {200, 400, 600, 600}) {
        EXPECT_EQ(XAfter(1), x);
    }

    // Has its frame while the host is being slowed down, so nothing waits when the three are set
    // again. A slow host skips to the newest of them, 600.
    move->SetPlaybackPercentage(0);
    RunFramesUntil(/*lowFps=*/true, std::chrono::milliseconds(26));
    setThree();
    EXPECT_EQ(XAfter(1), 600);
    // The host outlives this test, so it must not be left thinking that its frames are slow.
    RunFramesUntil(/*lowFps=*/false, {});
}

TEST_F(ControlsAnimation, aPlayTakesOverFromPercentagesThatStillWaitForTheirFrames) {
    const auto move = MoveTo(kMain);
    AnimationLog log(*move);
    for (const RealFloat percentage : {0.25f, 0.75f, 0.5f}) {
        move->SetPlaybackPercentage(percentage);
    }
    // The percentage told is the one set last, although no frame has shown it or those before it.
    EXPECT_EQ(move->GetPlaybackPercentage(), 0.5f);

    move->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 1);

    // Play starts from that 0.5, at 400, and drops what still waits; a quarter of the 800 further
    // on is 600.
    EXPECT_EQ(XAfter(1), 600);
    EXPECT_EQ(XAfter(4), 800);
    EXPECT_EQ(log.Take(), "start stop:Stop");
    move->SetPlaybackPercentage(0.5f);
    EXPECT_EQ(move->GetPlaybackPercentage(), 0) << "it is finished";
}

TEST_F(ControlsAnimation, aPictureShowsThePercentageThatWasSetBefore) {
    const auto move = MoveTo(kMain);
    for (const RealFloat percentage : {0.25f, 0.75f, 0.5f}) {
        move->SetPlaybackPercentage(percentage);
    }
    // Taking a picture brings the scene to the newest percentage at once, without a frame for each
    // that waits: 0.5 of 800 is 400.
    guest->GetSnapshot([](const JavaBitmap&) {}, {}, 1);
    host.Settle();
    EXPECT_EQ(dot->GetWorldPosition().x, 400);
}

TEST_F(ControlsAnimation, glidesTheChildControlsToAMarker) {
    const Ref<Timeline> stage = AddTimeline(nullptr, u"Stage");
    const Ref<Timeline> card = AddControl<FxTimelineControl>(stage, u"Card");
    card->InFrame = 0;
    Animate(card->Position, {{0, Vector3{}}, {20, Vector3{80, 0, 0}}});
    AddControl<FxNodeControl>(card, u"Dot");
    AddControl<FxNodeControl>(stage, u"Plain");
    const Ref<FxScene> shown = Show(*stage);
    dot = shown->GetDescendant<FxNodeControl>(u"Dot");
    shown->GetDescendant<FxTimelineControl>(u"Card")->SetAsync(false);

    const auto jump = shown->CreateControlAnimation(kFourFrames, u"End");
    // The timeline is at the marker from the beginning, while the child is still seen at 0 and
    // glides to the 80 of frame 20.
    EXPECT_EQ(shown->GetFrame(), 20);
    EXPECT_EQ(XAfter(1), 0);
    jump->Play();
    EXPECT_EQ(XAfter(2), 40);
    // Here a reset leaves the children at the marker, at 80, where the reset of a scene's glide
    // would take it back.
    jump->Reset();
    EXPECT_EQ(XAfter(1), 80);

    shown->SetFrame(5);
    EXPECT_EQ(XAfter(1), 20);
    // The card is at 80 * 5 / 20 = 20 when the glide is created. Played back to 0 it also returns
    // the timeline from frame 20 to 5.
    const auto givenUp = shown->CreateControlAnimation(kFourFrames, u"End");
    givenUp->Play(0.5f, 0);
    EXPECT_EQ(XAfter(4), 20);
    EXPECT_EQ(shown->GetFrame(), 5);

    const Ref<FxScene> shownLater = files.Load(*stage);
    dot = shownLater->GetDescendant<FxNodeControl>(u"Dot");
    shownLater->GetDescendant<FxTimelineControl>(u"Card")->SetAsync(false);
    shownLater->SetFrame(5);
    // Created before the scene is in the view, it still has to begin at the 20 of frame 5 in the
    // first frame shown, not at the 80 of the marker.
    const auto first = shownLater->CreateControlAnimation(kFourFrames, u"End");
    view->AddChild(shownLater);
    EXPECT_EQ(XAfter(1), 20);

    const CapturedTraces traces;
    // An unknown marker is reported as an error, but the caller still gets an animation and need
    // not expect null.
    EXPECT_TRUE(shown->CreateControlAnimation(1, u"Nothing"));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "marker Nothing"));
}

}
}
