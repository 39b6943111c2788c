// Whoever changes his mind about an animation sees no jump, whatever kind it is and however it is eased.

#include "animation/FxAnimationBundle.h"
#include "animation/FxControlsAnimation.h"
#include "animation/FxTimelineAnimation.h"
#include "controls/FxMesh.h"
#include "controls/FxSceneContainer.h"
#include "testing/engine/Meshes.h"
#include "testing/fx/AnimationLog.h"
#include "testing/fx/ControlScenes.h"

#include <gmock/gmock.h>

#include <array>
#include <functional>
#include <vector>

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;
using controls::FxMesh;
using controls::FxSceneContainer;
using testing::FloatNear;
using testing::Pointwise;

constexpr RealFloat kCurrent = IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE;

// One of each kind: a marker of 32 frames in the middle of a timeline, a glide of 24 frames from one container into
// another, and a mesh that moves for 64 frames.
class Continuity : public SceneTest {
protected:
    // kBundle has to stay last: its value is also the number of single kinds, and with it the size
    // of Places.
    enum Kind { kMarker, kGlide, kMesh, kBundle };

    // The marker begins at frame 40 and has 33 frames, so 32 steps lead from its first to its
    // last. Right stands at x = 1, which makes the x of the guest's node the very percentage of
    // the glide.
    Continuity() {
        AddControl<FxTimelineControl>(root, u"Clip")->Markers.Set({{u"Way", 40, 33}});
        AddControl<FxSceneContainer>(root, u"Left");
        AddControl<FxSceneContainer>(root, u"Right")->Position = Vector3{1, 0, 0};
        const Ref<SkeletalMeshInstance> limb = AddSkinned(*root, MakeLimb(8, 8));
        const List<SkeletalTypes::BoneTransformation> rest(2);
        AddTrack<AsyncAnimTrack>(*limb, MakeAnimation({rest, rest}));
        ControlInformation::AddTo(*limb, FxMesh::GetTypeIdStatic(), u"Limb");
        scene = Show(*root);
        clip = scene->GetDescendant<FxTimelineControl>(u"Clip");
        mesh = scene->GetDescendant<FxMesh>(u"Limb")->GetMeshAnimationByIndex(0);

        const Ref<Timeline> guestRoot = AddTimeline(nullptr, u"Guest");
        AddControl<FxNodeControl>(guestRoot, u"Dot");
        guest = files.Load(*guestRoot);
    }

    // The mesh animation and the control of the marker are the same ones in each call, so whatever
    // a case leaves behind is there for the next. The glide needs its guest back in Left, and a
    // frame that shows it there, before it is created.
    Ref<IFxAnimation> Make(Kind kind) {
        switch (kind) {
            case kMarker:
                return FxTimelineAnimation::CreateAnimation(clip, u"Way");
            case kGlide:
                scene->GetDescendant<FxSceneContainer>(u"Left")->SetScene(guest);
                StepFrames(1);
                return scene->GetDescendant<FxSceneContainer>(u"Right")->CreateControlAnimation(24 / kFramesPerSecond,
                                                                                                guest);
            case kMesh:
                return mesh;
            default:
                const Ref<FxAnimationBundle> bundle = FxAnimationBundle::CreateAnimationBundle();
                for (const Kind member : {kMarker, kGlide, kMesh}) {
                    bundle->AddAnimation(Make(member));
                }
                return bundle;
        }
    }

    using Places = std::array<RealFloat, kBundle>;

    // Where the three were in the last frame, and where they are in the next, in which no time passes.
    Places LastShown() const {
        return {(clip->GetFrame() - 40) / 32, guest->GetDescendant<FxNodeControl>(u"Dot")->GetWorldPosition().x,
                mesh->GetPlaybackPercentage()};
    }
    Places Shown() const {
        host.Step(0);
        return LastShown();
    }

    Ref<FxScene> scene;
    Ref<FxTimelineControl> clip;
    Ref<IFxAnimation> mesh;
    Ref<FxScene> guest;
};

TEST_F(Continuity, aChangeOfMindGoesOnFromWhatIsShown) {
    using Easing = Interpolate::Function;
    constexpr auto kOnce = AnimationPlayMode::Once;
    struct Case {
        const char* what;
        std::function<void(IFxAnimation&, Easing)> change;
        std::optional<RealFloat> end;  // none where it then stands still
    };
    // The end given to Play is where it stops, whatever the sign of the speed: from the current
    // place to 1 at speed -1 still ends at 1. Proceed after a changed percentage keeps the end of
    // the first Play, which is 1 too.
    const Case cases[] = {
        {"turned round", [](auto& animation, Easing easing) { animation.Play(kCurrent, 0, 1, kOnce, easing); }, 0},
        {"turned round from where it says it is",
         [](auto& animation, Easing easing) { animation.Play(animation.GetPlaybackPercentage(), 0, 1, kOnce, easing); },
         0},
        {"with a negative speed",
         [](auto& animation, Easing easing) { animation.Play(kCurrent, 1, -1, kOnce, easing); }, 1},
        {"paused", [](auto& animation, Easing) { animation.Pause(); }, {}},
        {"set to where it says it is",
         [](auto& animation, Easing) { animation.SetPlaybackPercentage(animation.GetPlaybackPercentage()); },
         {}},
        {"paused, set and continued",
         [](auto& animation, Easing) {
             animation.Pause();
             animation.SetPlaybackPercentage(animation.GetPlaybackPercentage());
             animation.Proceed();
         },
         1},
    };
    for (const Kind kind : {kMarker, kGlide, kMesh, kBundle}) {
        for (int number = 0; number < Interpolate::FunctionCount; number += 3) {  // each family, and each variant
            for (const auto& [what, change, end] : cases) {
                SCOPED_TRACE(testing::Message() << "kind " << kind << ", easing " << number << ", " << what);
                const Ref<IFxAnimation> animation = Make(kind);
                animation->Play(0, 1, 1, kOnce, static_cast<Easing>(number));
                StepFrames(7);
                const auto before = Shown();
                AnimationLog log(*animation);

                // The second easing is the number times 7, wrapped to stay below FunctionCount, so
                // the two need not be alike; number 0 meets itself. The place shown has to be
                // found again on the new curve.
                change(*animation, static_cast<Easing>(number * 7 % Interpolate::FunctionCount));
                // All three places are compared even when a single kind plays, so the idle ones
                // may not move either. The place is worked out anew through another easing, hence
                // a tolerance here.
                EXPECT_THAT(Shown(), Pointwise(FloatNear(1e-4f), before));

                // Long enough for the mesh, the slowest of the three, to arrive. What is meant to
                // stand still must afterwards be at exactly the same places as before.
                host.Step(4);
                const auto after = Shown();
                if (!end) {
                    EXPECT_EQ(after, before);
                    continue;
                }
                for (const Kind member : {kMarker, kGlide, kMesh}) {
                    if (kind == member || kind == kBundle) {
                        EXPECT_FLOAT_EQ(after[member], *end) << member;
                    }
                }
                // The log also holds what the change itself has sent, such as the start of a new
                // Play, so just the last message counts.
                EXPECT_TRUE(log.Take().ends_with("stop:Stop"));
            }
        }
    }
}

TEST_F(Continuity, whatHasSwungOrBeenPulledBeyondItsEndGoesOnFromThere) {
    constexpr auto kOnce = AnimationPlayMode::Once;
    struct Case {
        const char* what;
        std::function<void(IFxAnimation&)> bringBeyond;
    };
    // OutBack runs past its target before it settles. After 20 frames a marker of 32 and a glide
    // of 24 are in that later part, so the way back begins beyond 1, and one frame later the last
    // Play has to take over from there.
    const Case cases[] = {
        {"pulled beyond the end", [](auto& animation) { animation.SetPlaybackPercentage(1.25f); }},
        {"pulled beyond the beginning", [](auto& animation) { animation.SetPlaybackPercentage(-0.25f); }},
        {"swung, and turned round twice",
         [](auto& animation) {
             animation.Play(0, 1, 1, kOnce, Interpolate::OutBack);
             StepFrames(20);
             animation.Play(kCurrent, 0, 1, kOnce);
             StepFrames(1);
         }},
    };
    for (const Kind kind : {kMarker, kGlide, kBundle}) {
        for (const auto& [what, bringBeyond] : cases) {
            SCOPED_TRACE(testing::Message() << "kind " << kind << ", " << what);
            const Ref<IFxAnimation> animation = Make(kind);
            bringBeyond(*animation);
            const auto before = Shown();
            animation->Play(kCurrent, 1, 1, kOnce);
            EXPECT_THAT(Shown(), Pointwise(FloatNear(1e-4f), before));
            // The clip and the mesh are used again by the next case, where anything that still
            // plays would move between the two looks at them.
            animation->Stop();
        }
    }
}

TEST_F(Continuity, aPauseChangesNothingOfTheWay) {
    constexpr int kNever = -1;
    // Records the places in 60 frames of play. A pause comes before the frame with that number,
    // and its five frames are left out of the record, so a paused run can be compared with an
    // undisturbed one entry by entry. kNever is no frame number and gives the undisturbed run.
    const auto wayOf = [this](Kind kind, const AnimationRequest& request, int pausedAt) {
        const Ref<IFxAnimation> animation = Make(kind);
        animation->Play(request);
        std::vector<Places> way;
        for (int frame = 0; frame < 60; ++frame) {
            if (frame == pausedAt) {
                animation->Pause();
                StepFrames(5);
                animation->Proceed();
            }
            StepFrames(1);
            way.push_back(LastShown());
        }
        // Puts back what the kinds share, so that each run sets off from the same places.
        animation->Reset();
        return way;
    };
    for (const Kind kind : {kMarker, kGlide, kMesh, kBundle}) {
        for (const auto mode : {AnimationPlayMode::Once, AnimationPlayMode::Loop, AnimationPlayMode::PingPong}) {
            const AnimationRequest request{
                .speed = 2, .mode = mode, .function = Interpolate::OutBack, .delay = 4 / kFramesPerSecond};
            const auto way = wayOf(kind, request, kNever);
            // Frame 2 lies within the delay of 4 frames. At speed 2 the first pass takes 12 frames
            // for the glide, 16 for the marker and 32 for the mesh, so at 18 the glide is past its
            // first end and the marker is not, and at 45 all are. Played once, they have ended by
            // then, and the pause may not wake them.
            for (const int pausedAt : {2, 10, 18, 45}) {
                SCOPED_TRACE(testing::Message() << "kind " << kind << ", mode " << mode << ", frame " << pausedAt);
                // The places are compared exactly: a pause may not even change the rounding.
                EXPECT_EQ(wayOf(kind, request, pausedAt), way);
            }
        }
    }
}

}
}
