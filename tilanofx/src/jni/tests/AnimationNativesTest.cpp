/*
 * Runs two Java test classes against scenes built here. Each test builds timelines, saves them to
 * files, hands the paths over as Java properties and then lets RunJUnit give the verdict, so the
 * properties must be set before that call. The first test also compares the number of nodes before
 * and after the Java run.
 */
#include "controls/FxMesh.h"
#include "controls/FxSceneContainer.h"
#include "core/statistics/CountLog.h"
#include "scene/SceneStatistics.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;
using controls::FxMesh;
using controls::FxSceneContainer;

using AnimationNatives = DrawingJvmTest;

// AnimationChecks.java tells what the scenes hold.
TEST_F(AnimationNatives, passTheirChecksInJavaAndLeaveNoNodeBehind) {
    constexpr SizeI kSlot{16, 16};
    SceneFolder files;

    const Ref<Timeline> stage = AddTimeline(nullptr, u"Stage");
    AddControl<FxTimelineControl>(stage, u"Clip");
    AddControl<FxSceneContainer>(stage, u"Left")->Dimensions = kSlot;
    const Ref<Timeline> right = AddControl<FxSceneContainer>(stage, u"Right");
    right->Dimensions = kSlot;
    // Moves Right by three slot widths along x, so that it does not lie on Left.
    right->Position = Vector3{48, 0, 0};
    SetJavaProperty("stage.file", files.Save(*stage).ToStdString());

    const Ref<Timeline> guest = AddTimeline(nullptr, u"Guest");
    guest->Dimensions = kSlot;
    AddSprite(*guest, {0, 0, kSlot.width, kSlot.height}, colors::kRed);
    SetJavaProperty("guest.file", files.Save(*guest).ToStdString());

    host.AddView();  // brings the device, whose camera stays
    // Stage and guest are still held at both counts, so their nodes cancel out.
    const int nodesBefore = tilano::stats::Count_Node.GetCurrentValue();
    EXPECT_TRUE(RunJUnit("com.korvi.morvik.fx.AnimationChecks"));
    // Work still waiting in the host could hold nodes, so the second count comes after this.
    host.Settle();
    EXPECT_EQ(tilano::stats::Count_Node.GetCurrentValue(), nodesBefore);
}

// ForgettingChecks.java tells what the scenes hold.
TEST_F(AnimationNatives, forgetWhoeverListenedToASceneThatHasEnded) {
    SceneFolder files;
    const Ref<Timeline> root = AddTimeline(nullptr, u"Root");
    AddControl<FxTimelineControl>(root, u"Clip");
    AddControl<FxSceneContainer>(root, u"Left");
    AddControl<FxSceneContainer>(root, u"Right");
    const Ref<SkeletalMeshInstance> limb = AddSkinned(*root, MakeLimb(8, 8));
    // One pose for two bones, both left at their defaults.
    AddTrack<AsyncAnimTrack>(*limb, MakeAnimation({List<SkeletalTypes::BoneTransformation>(2)}));
    ControlInformation::AddTo(*limb, FxMesh::GetTypeIdStatic(), u"Limb");
    SetJavaProperty("limb.file", files.Save(*root).ToStdString());
    SetJavaProperty("guest.file", files.Save(*AddTimeline(nullptr, u"Guest")).ToStdString());

    EXPECT_TRUE(RunJUnit("com.korvi.morvik.fx.ForgettingChecks"));
}

}
}
