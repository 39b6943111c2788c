/*
 * Saves scenes with meshes, skeletons and animations, loads them again and checks what survives,
 * then feeds damaged data to the loaders. Reload is the way through for whole scenes; the last two
 * tests write single objects with MakeContent and load them directly. A part that cannot be
 * trusted must be refused or left out, with a trace where the scene goes on without it.
 */
#include "content/LibraryManager.h"
#include "graphics/GraphicsDevice.h"
#include "scene/FindNode.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Content.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace test;

class MeshFilesTest : public ::testing::Test {
protected:
    // With nothing but the file to go by.
    Ref<Timeline> Reload() {
        // The bytes must be written before the libraries are cleared. After that, a mesh or
        // animation can be found only if the file brought it along, not because the first scene
        // had registered it.
        const std::string bytes = SceneBytes(*scene);
        LibraryManager::Instance().ClearAllLibraries();
        return LoadScene(bytes);
    }

    ToolEngine engine;
    CapturedTraces traces;
    Ref<Timeline> scene = MakeScene(64, 48);
};

TEST_F(MeshFilesTest, aSkinnedMeshComesBackWithItsSkeletonAndTracks) {
    const auto limb = AddSkinned(*scene, MakeLimb(10, 4));
    const auto animation = MakeAnimation({{{}, {}}, {{}, {.translation = {0, 8, 0}}}});
    AddTrack<SyncAnimTrack>(*limb, animation)->AnimationPercentage = 0.75f;
    const auto wave = AddTrack<AsyncAnimTrack>(*limb, animation);
    wave->SetName(u"wave");
    wave->SetBlendMode(AnimBlendMode::Additive);
    wave->SetEnabledByDefault(true);
    // 0.25 of two keyframes is halfway between them, so the second bone should be at 4 of its 8
    // after the update below.
    wave->SetDefaultPlaybackPercentage(0.25f);

    const auto loaded = FindNode<SkeletalMeshInstance>(Reload(), u"Skinned");
    ASSERT_TRUE(loaded);
    const Skeleton& skeleton = *loaded->GetMesh()->GetSkeleton();
    EXPECT_TRUE(skeleton.Matches(*limb->GetMesh()->GetSkeleton(), true));
    EXPECT_FALSE(skeleton.Matches(*MakeChain(3, 10), false));
    EXPECT_EQ(skeleton.GetBone(1).name, u"Bone1");
    EXPECT_EQ(loaded->GetSyncTrack(0)->GetPlaybackPercentage(), 0.75f);
    EXPECT_EQ(loaded->GetAsyncTrack(0)->GetName(), u"wave");
    EXPECT_EQ(loaded->GetAsyncTrack(0)->GetDuration(), 2);
    EXPECT_EQ(loaded->GetAsyncTrack(0)->GetBlendMode(), AnimBlendMode::Additive);
    EXPECT_FALSE(loaded->GetAsyncTrack(1));

    // The loaded scene is on no stage, so the update that moves the bones is made by hand.
    GraphicsDevice device;
    loaded->Update(device, 0);
    EXPECT_EQ(loaded->GetBoneSpaces()[1].GetTranslation(), (Vector3{0, 4, 0}));
}

TEST_F(MeshFilesTest, aTrackWhoseAnimationIsGoneLoadsAndMovesNothing) {
    const auto animation = MakeAnimation({{{.translation = {5, 0, 0}}}});
    AddTrack<AsyncAnimTrack>(*AddSkinned(*scene, MakeLimb(10, 4)), animation)->SetEnabledByDefault(true);
    // Emptied before the scene is saved, so the animation is missing from the file too. The track
    // is enabled by default and would otherwise move the bone by 5.
    LibraryManager::Instance().GetCurrentSkeletalAnimationLibrary().Clear();

    const auto loaded = FindNode<SkeletalMeshInstance>(Reload(), u"Skinned");
    ASSERT_TRUE(loaded);
    GraphicsDevice device;
    loaded->Update(device, 0);
    EXPECT_TRUE(loaded->GetBoneSpaces()[0].IsIdentity());
}

TEST_F(MeshFilesTest, aMeshWithAnIndexBeyondItsVerticesIsLeftOut) {
    // A cube has four vertices for each of its six faces, so 23 is the last valid index and 24 the
    // first beyond.
    AddCube(*scene, {}, 10)->GetMesh()->Indices.Reference().back() = 24;
    EXPECT_TRUE(Reload()->GetChildren().empty());
    EXPECT_TRUE(traces.Contains("Unable to find static mesh for Cube"));
}

TEST_F(MeshFilesTest, anInstanceRefusesAMeshOfTheOtherKind) {
    const auto cube = AddCube(*scene, {}, 10);
    const auto limb = AddSkinned(*scene, MakeLimb(10, 4));
    LibraryManager::Instance().GetCurrentMeshLibrary().Remove(cube->GetMesh()->GetID());
    // The skinned mesh takes over the number under which the cube will look for its own. The cube
    // then finds a mesh, but of the wrong kind, and is dropped, while the limb still loads. The
    // cube's own mesh had to leave the library first, or two would claim the number.
    limb->GetMesh()->ID = cube->GetMesh()->GetID();

    EXPECT_EQ(Reload()->GetChildren().size(), 1u);
    EXPECT_TRUE(traces.Contains("Cube doesn't contain a static mesh"));
}

TEST_F(MeshFilesTest, aSkeletonThatWouldBeReadBeyondItsEndDoesNotLoad) {
    struct Case {
        const char* what;
        List<uint32_t> bones;  // the count, then index, parent and name length of each
        size_t matrices;
        bool loads;
    };
    // The parent of the first bone is not held against it: 9 in the sound case, and 0, itself, in
    // others. For a later bone, being its own parent is an error, as a walk up to the root would
    // never end. Counts and lengths must be checked against the bytes that are left before
    // anything is read or reserved.
    for (const auto& [what, bones, matrices, loads] :
         std::initializer_list<Case>{{"sound", {2, 0, 9, 0, 1, 0, 0}, 2, true},
                                     {"a count beyond the bytes", {0xffffffff, 0, 0, 0}, 1, false},
                                     {"a name beyond the bytes", {1, 0, 0, 0x80000000}, 1, false},
                                     {"a bone that is its own parent", {2, 0, 0, 0, 1, 1, 0}, 2, false},
                                     {"too few matrices", {2, 0, 0, 0, 1, 0, 0}, 1, false},
                                     {"no bones", {0}, 0, false}}) {
        SCOPED_TRACE(what);
        const auto in = MakeContent([&](Serializer& out) {
            out.Write("Bones", bones);
            out.Write("BindPose", List<Matrix4>(matrices));
            out.Write("InverseBindPose", List<Matrix4>(matrices));
        });
        EXPECT_EQ(MakeRef<Skeleton>()->Load(*in), loads);
    }
}

TEST_F(MeshFilesTest, keyframesOfDifferentLengthsDoNotLoad) {
    using Keyframe = List<SkeletalTypes::BoneTransformation>;
    // Sampling pairs the bones of neighbouring keyframes, so a shorter second one would be read
    // past its end.
    for (const size_t secondLength : {0, 1, 2}) {
        const auto in = MakeContent([&](Serializer& out) {
            out.Write("Framerate", 30.0f);
            out.Write("Transformations", List<Keyframe>{Keyframe(2), Keyframe(secondLength)});
        });
        EXPECT_EQ(MakeRef<SkeletalAnimation>()->Load(*in), secondLength == 2);
    }
}

}
}
