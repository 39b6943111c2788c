// What the controls of an unloaded scene let go of, though they stay.

#include "controls/FxDynamicImage.h"
#include "controls/FxMesh.h"
#include "controls/FxSceneContainer.h"
#include "controls/FxStreamingTexture.h"
#include "controls/FxVideoTexture.h"
#include "core/statistics/CountLog.h"
#include "host/FxHost.h"
#include "image/FxImageManager.h"
#include "scene/SceneStatistics.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/Labels.h"

namespace morvik::fx::controls {
namespace {

using namespace test;
using namespace tilano;

using UnloadedScene = SceneTest;

TEST_F(UnloadedScene, keepsNoNodeAndNoPhotoOfAnyControl) {
    const auto addTo = [](Node& node, const Guid& type, const String& name) {
        // Each control gets the property, though only the image has a sibling to go with it: the
        // sprite in its frame that is named "Stub".
        ControlInformation::AddTo(node, type, name, {{u"Image Stub Name", u"Stub"}});
    };
    const Ref<Timeline> frame = AddTimeline(root, u"Frame");
    AddSprite(*frame, {0, 0, 20, 10}, MakeQuadrants(2, 2))->Name = u"Stub";
    addTo(*frame, FxDynamicImage::GetTypeIdStatic(), u"Image");
    addTo(*AddSprite(*root, {0, 0, 20, 10}, MakeQuadrants(2, 2)), FxStreamingTexture::GetTypeIdStatic(), u"Streaming");
    addTo(*AddSprite(*root, {0, 0, 20, 10}, MakeQuadrants(2, 2)), FxVideoTexture::GetTypeIdStatic(), u"Video");
    const Ref<SkeletalMeshInstance> limb = AddSkinned(*root, MakeLimb(8, 8));
    limb->MaterialInstance.SetTexture(NameHash("Map2"), MakeQuadrants(2, 2));
    addTo(*limb, FxMesh::GetTypeIdStatic(), u"Mesh");
    AddLabel(*root, u"Label", Blocks(20), {{u"Marquee", u"1"}});
    AddControl<FxSceneContainer>(root, u"Container");
    const String guest = files.Save(*AddTimeline(nullptr, u"Guest"));

    // Counted after the tree is built and before it is shown. What is compared at the end is thus
    // only what showing, loading the guests and stepping have added.
    const int nodesBefore = tilano::stats::Count_Node.GetCurrentValue();
    const Ref<FxScene> scene = Show(*root);
    const auto container = scene->GetDescendant<FxSceneContainer>(u"Container");
    // MoveScene comes between two guests, so the unload has to deal with the nodes of both. One
    // node left behind by either would raise the count.
    container->SetScene(FxScene::Create(guest, true));
    container->MoveScene(scene);
    container->SetScene(FxScene::Create(guest, true));
    EXPECT_TRUE(scene->GetDescendant<FxMesh>(u"Mesh")->GetTextureBindingByType(TextureMaps::Diffuse));
    const auto image = scene->GetDescendant<FxDynamicImage>(u"Image");
    const Ref<FxImage> photo =
        CallAndWait(Rule::HostLock, [&] { return host->GetFxImageManager()->CreateImage(MakeQuadrants(4, 4)); });
    image->SetLoadedImage(photo);
    StepFrames(2);
    // Somebody besides this test must hold the photo by now. Otherwise the same question after the
    // unload would be answered rightly even if nothing had been let go.
    EXPECT_FALSE(photo->IsUniquelyReferenced());

    scene->Unload();
    host.Settle();

    // The references to the scene, the container and the image are still held here, so the nodes
    // must have gone while these objects live on.
    EXPECT_EQ(tilano::stats::Count_Node.GetCurrentValue(), nodesBefore);
    EXPECT_TRUE(photo->IsUniquelyReferenced());

    // Nothing is expected of these late calls but that they return, and that a reset and one more
    // frame get by without the nodes.
    image->SetLoadedImage(photo);
    scene->GetDescendant<FxTextLabel>(u"Label")->SetString(u"too late");
    CallAndWait(Rule::HostLock, [&] { scene->Reset(); });
    StepFrames(1);
}

}
}
