/*
 * Checks the mesh control on a skeletal limb: its animations, one for each track, and the binding
 * through which an image replaces the mesh's texture and may scale it. The fixture describes the
 * nodes, shows them and keeps the limb's control together with the node behind it. Tests act on
 * the control or on what it hands out, step or settle the host, and then read the result from that
 * node, its track or the log of messages.
 */
#include "controls/FxMesh.h"

#include "host/FxHost.h"
#include "image/FxImageManager.h"
#include "testing/engine/Materials.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/AnimationLog.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx::controls {
namespace {

using namespace test;
using namespace tilano;

// A limb with a texture of 4 by 2 pixels and the tracks Walk and Wave, each two seconds long. What it looks like is
// tested in ControlNativesTest.cpp.
class MeshTest : public SceneTest {
protected:
    MeshTest() {
        const Ref<SkeletalMeshInstance> limb = AddSkinned(*root, MakeLimb(8, 8));
        limb->Scale = {1, 2, 3};
        limb->MaterialInstance.SetTexture(NameHash("Map2"), MakeQuadrants(4, 2));
        const List<SkeletalTypes::BoneTransformation> rest(2);
        for (const String& name : {String(u"Walk"), String(u"Wave")}) {
            AddTrack<AsyncAnimTrack>(*limb, MakeAnimation({rest, rest}))->SetName(name);
        }
        // The nodes are marked as controls before root is shown, since the controls are looked up
        // in the scene made from it. The cube and the empty timeline are there for
        // otherNodesHaveNothingToGive.
        ControlInformation::AddTo(*limb, FxMesh::GetTypeIdStatic(), u"Limb");
        ControlInformation::AddTo(*AddCube(*root, {}, 8), FxMesh::GetTypeIdStatic(), u"Cube");
        AddControl<FxMesh>(root, u"NoMesh");

        scene = Show(*root);
        mesh = scene->GetDescendant<FxMesh>(u"Limb");
        // This is the node in the shown scene, not the limb described above, so it is the one in
        // which changes can be seen.
        instance = tilano_cast<SkeletalMeshInstance>(mesh->GetNode());
    }

    static Ref<FxImage> ImageOfSize(int width, int height) {
        const AutoHostLock lock;
        return FxHost::Instance().GetFxImageManager()->CreateImage(MakeQuadrants(width, height));
    }

    Ref<FxScene> scene;
    Ref<FxMesh> mesh;
    Ref<SkeletalMeshInstance> instance;
};

// ---- Animations

TEST_F(MeshTest, aTrackHasOneAnimationHoweverItIsAskedFor) {
    // Index and name lead to the same object. Names are case-sensitive, and an index below 0 or
    // equal to the count gives null.
    EXPECT_EQ(mesh->GetMeshAnimationCount(), 2);
    const Ref<FxMeshAnimation> wave = mesh->GetMeshAnimationByIndex(1);
    ASSERT_TRUE(wave);
    EXPECT_EQ(wave->GetName(), u"Wave");
    EXPECT_EQ(wave->GetDuration(), 2);
    EXPECT_EQ(mesh->GetMeshAnimationByName(u"Wave"), wave);
    EXPECT_NE(mesh->GetMeshAnimationByName(u"Walk"), wave);

    EXPECT_FALSE(mesh->GetMeshAnimationByName(u"wave"));
    EXPECT_FALSE(mesh->GetMeshAnimationByIndex(-1));
    EXPECT_FALSE(mesh->GetMeshAnimationByIndex(2));
}

TEST_F(MeshTest, otherNodesHaveNothingToGive) {
    for (const String& name : {String(u"Cube"), String(u"NoMesh")}) {
        const auto other = scene->GetDescendant<FxMesh>(name);
        EXPECT_EQ(other->GetMeshAnimationCount(), 0);
        EXPECT_FALSE(other->GetMeshAnimationByIndex(0));
        EXPECT_FALSE(other->GetTextureBindingByType(TextureMaps::Diffuse));
    }
}

// The track lasts two seconds. Ten steps of 0.25 make 2.5 seconds, so it turns once and stands at
// 0.5 / 2 = 0.25, where the pause holds it. At double speed a step covers 0.5 seconds, another
// quarter, which gives 0.5. The next step reaches the end at 0.75, and the reset leaves it there.
TEST_F(MeshTest, anAnimationTellsWhenItStartsTurnsAndStops) {
    const Ref<FxMeshAnimation> walk = mesh->GetMeshAnimationByIndex(0);
    AnimationLog log(*walk);
    walk->Pause();
    walk->Stop();
    walk->Proceed();
    EXPECT_EQ(log.Take(), "") << "it has not been played";

    walk->Play(0, 1, 1, AnimationPlayMode::Loop);
    host.Step(0.25f, 10);
    EXPECT_EQ(log.Take(), "start loop");

    walk->Pause();
    host.Step(0.25f);
    EXPECT_EQ(log.Take(), "stop:Pause");
    EXPECT_FLOAT_EQ(walk->GetPlaybackPercentage(), 0.25f);

    walk->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 0.75f, /*speed=*/2);
    host.Step(0.25f);
    EXPECT_FLOAT_EQ(walk->GetPlaybackPercentage(), 0.5f);
    host.Step(0.25f, 3);
    EXPECT_EQ(log.Take(), "start stop:Stop");

    walk->Reset();
    EXPECT_EQ(log.Take(), "stop:Reset");
    EXPECT_FLOAT_EQ(walk->GetPlaybackPercentage(), 0.75f);
}

// The start is told at Play, not after the delay. Four more steps go well past the half second, to
// show that a stopped animation does not begin late.
TEST_F(MeshTest, anAnimationCanBeStoppedBeforeItsDelayIsOver) {
    const Ref<FxMeshAnimation> walk = mesh->GetMeshAnimationByIndex(0);
    AnimationLog log(*walk);
    walk->Play({.delay = 0.5f});
    host.Step(0.25f);
    walk->Stop();
    EXPECT_EQ(log.Take(), "start stop:Stop");
    host.Step(0.25f, 4);
    EXPECT_FALSE(instance->GetAsyncTrack(0)->IsActive());
}

TEST_F(MeshTest, itsWeightEasesInAndOutAsItIsTold) {
    const Ref<FxMeshAnimation> walk = mesh->GetMeshAnimationByIndex(0);
    const Ref<AsyncAnimTrack> track = instance->GetAsyncTrack(0);
    walk->SetWeightEasingParameters(Interpolate::InOutCubic, 500, Interpolate::InQuad, 1000);

    walk->SetPlaybackPercentage(0.5f);
    host.Step(0.25f);
    EXPECT_FLOAT_EQ(track->GetWeight(), 0.125f);
    host.Step(0.25f);
    EXPECT_FLOAT_EQ(track->GetWeight(), 1);

    walk->Stop();
    host.Step(0.25f);
    EXPECT_FLOAT_EQ(track->GetWeight(), 0.75f);
}

TEST_F(MeshTest, anAnimationAndItsTrackMayEachOutliveTheOther) {
    const Ref<FxMeshAnimation> walk = mesh->GetMeshAnimationByIndex(0);
    FxMeshAnimation::CreateInstance(instance->GetAsyncTrack(0));
    walk->Play();
    host.Step(1, 4);

    // From here on walk is the only one of the test's references that is left, and it must still
    // take and return a position.
    view->RemoveAllChildren();
    scene = nullptr;
    mesh = nullptr;
    instance = nullptr;
    walk->SetPlaybackPercentage(0.5f);
    EXPECT_EQ(walk->GetPlaybackPercentage(), 0.5f);
}

// ---- Textures

TEST_F(MeshTest, anImageScalesTheMeshAgainstItsFirstTexture) {
    // The first texture is 4 by 2 and the first scale (1, 2, 3). An image of 8 by 2 doubles x, and
    // z goes with x: (2, 2, 6). For 2 by 8 the factors are 0.5 and 4, again from the first scale,
    // which gives (0.5, 8, 1.5) and not a product with the step before. Keep leaves the last scale
    // alone, and Restore returns to the first.
    const Ref<FxTextureBinding> binding = mesh->GetTextureBindingByType(TextureMaps::Diffuse);
    ASSERT_TRUE(binding);
    EXPECT_EQ(mesh->GetTextureBindingByType(TextureMaps::Diffuse), binding);
    EXPECT_FALSE(mesh->GetTextureBindingByType(TextureMaps::None));

    struct Step {
        const char* what;
        SizeI size;
        MeshScale::Enum mode;
        Vector3 scale;
    };
    for (const auto& [what, size, mode, scale] : std::initializer_list<Step>{
             {"twice as wide", {8, 2}, MeshScale::ToImage, {2, 2, 6}},
             {"not compounded", {2, 8}, MeshScale::ToImage, {0.5f, 8, 1.5f}},
             {"kept", {6, 6}, MeshScale::Keep, {0.5f, 8, 1.5f}},
             {"restored", {10, 10}, MeshScale::Restore, {1, 2, 3}},
         }) {
        SCOPED_TRACE(what);
        binding->SetImage(ImageOfSize(size.width, size.height), mode);
        // A null image is ignored as a whole: although it asks for Restore, neither the scale nor
        // the texture set just before may change.
        binding->SetImage(nullptr, MeshScale::Restore);
        host.Settle();
        EXPECT_EQ(instance->Scale.Value(), scale);
        EXPECT_EQ(instance->MaterialInstance.GetTexture(NameHash("Map2"))->GetDimensions(), size);
    }
}

// Such a texture has no size of its own: it asks its source.
TEST_F(MeshTest, aPhotoFromAFileScalesTheMeshToo) {
    struct Photo : Texture {
        SizeI GetDimensions() const override { return {8, 2}; }
    };
    // The size must come from the virtual GetDimensions: 8 against the first texture's 4 doubles x
    // and z, as for an ordinary image.
    const auto image = MakeRef<FxImage>(MakeRef<Photo>(), /*hash=*/1);
    mesh->GetTextureBindingByType(TextureMaps::Diffuse)->SetImage(image, MeshScale::ToImage);
    host.Settle();
    EXPECT_EQ(instance->Scale.Value(), (Vector3{2, 2, 6}));
}

TEST_F(MeshTest, theFirstKnownSlotThatHoldsATextureIsBound) {
    using namespace graph;
    MaterialProperty& material = instance->MaterialInstance;
    const auto sample = [](BlockName slot) {
        return Sample(Format(u"%sTexel", slot.Text()), *TextureSlot(slot), InterpolatedUV());
    };
    {
        const AutoHostLock lock;
        // The new material samples three slots, but none holds a texture yet, so there is nothing
        // to bind. Then DiffuseMap0 and map7 are filled and Map2 stays empty. The image must land
        // in map7: DiffuseMap0 comes first in the product but is not a slot that the control
        // knows.
        material.SetMaterial(MakeMaterial(sample(u"DiffuseMap0") * sample(u"map7") * sample(u"Map2")));
        EXPECT_FALSE(mesh->GetTextureBindingByType(TextureMaps::Diffuse));
        material.SetTexture(NameHash("DiffuseMap0"), MakeQuadrants(2, 2));
        material.SetTexture(NameHash("map7"), MakeQuadrants(2, 2));
    }
    const Ref<FxImage> image = ImageOfSize(6, 6);
    mesh->GetTextureBindingByType(TextureMaps::Diffuse)->SetImage(image, MeshScale::Keep);
    host.Settle();
    EXPECT_EQ(material.GetTexture(NameHash("map7")), image->GetTexture().get());
}

}
}
