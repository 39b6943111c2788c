/*
 * Runs a Java test class for each group of controls: dynamic images, streaming and video textures,
 * and meshes. Each test adds its nodes to the shared root and then calls Passes, which saves root,
 * gives Java the path, resumes the host and runs the class. The nodes have to be in place by then,
 * as the file holds what root held when it was saved.
 */
#include "content/LibraryManager.h"
#include "controls/FxDynamicImage.h"
#include "controls/FxMesh.h"
#include "controls/FxStreamingTexture.h"
#include "controls/FxVideoTexture.h"
#include "graphics/TextureLibrary.h"
#include "host/FxHost.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx::controls {
namespace {

using namespace test;
using namespace tilano;

// Each class of checks tells what its scene holds. The host runs at its own pace.
class ControlNatives : public DrawingJvmTest {
protected:
    ::testing::AssertionResult Passes(const std::string& checks) {
        SetJavaProperty("scene.file", files.Save(*root).ToStdString());
        LibraryManager::Instance().GetCurrentTextureLibrary().Clear();  // the scene brings its own
        host->ResumeRendering();
        return RunJUnit("com.korvi.morvik.fx.controls." + checks);
    }

    static Ref<Texture> Blue(int side) { return MakePlainTexture(side, side, colors::kBlue); }

    Ref<Timeline> AddImage(const String& name, RealFloat x) {
        // This attribute names the stub; both callers give a node below the image that name.
        const Ref<Timeline> image = AddControl<FxDynamicImage>(root, name, {{u"Image Stub Name", u"Stub"}});
        image->Position = Vector3{x, 0, 0};
        // The places are ten apart, from 0 to 40, so no two markers share one.
        image->Markers.Set({{u"unloaded_intro", 0, 2},
                            {u"unloaded_to_loading", 10, 2},
                            {u"loading_loop", 20, 2},
                            {u"loading_to_loaded", 30, 2},
                            {u"loading_to_failed", 40, 2}});
        return image;
    }

    SceneFolder files;
    const Ref<Timeline> root = AddTimeline(nullptr, u"Root");
};

TEST_F(ControlNatives, ofDynamicImagesPassTheirChecks) {
    // The stub of this image sits one level deeper, inside Frame, while that of Patched is added
    // to the image itself.
    const Ref<Timeline> frame = AddTimeline(AddImage(u"Plain", 0), u"Frame");
    frame->InFrame = 0;
    AddSprite(*frame, {0, 0, 24, 24}, colors::kBlue)->Name = u"Stub";
    const Ref<Texture> whiteOverBlue =
        MakeTexture(3, 8, [](int, int y) { return y == 0 ? colors::kWhite : colors::kBlue; });
    AddNinePatch(*AddImage(u"Patched", 32), {24, 24}, whiteOverBlue, {{1, 2}})->Name = u"Stub";

    EXPECT_TRUE(Passes("DynamicImageChecks"));
}

TEST_F(ControlNatives, ofStreamingAndVideoTexturesPassTheirChecks) {
    ControlInformation::AddTo(*AddSprite(*root, {0, 0, 24, 16}, colors::kBlue), FxStreamingTexture::GetTypeIdStatic(),
                              u"Streaming");
    ControlInformation::AddTo(*AddSprite(*root, {32, 0, 56, 16}, Blue(2)), FxVideoTexture::GetTypeIdStatic(), u"Video");
    // Borrower and the sprite after it share this texture. The latter has no control, so a change
    // that reached the texture itself would show there too.
    const Ref<Texture> shared = MakePlainTexture(2, 2, 0xff000080);
    ControlInformation::AddTo(*AddSprite(*root, {0, 24, 24, 40}, shared), FxStreamingTexture::GetTypeIdStatic(),
                              u"Borrower");
    AddSprite(*root, {32, 24, 56, 40}, shared);

    EXPECT_TRUE(Passes("SurfaceControlChecks"));
}

TEST_F(ControlNatives, ofMeshesPassTheirChecks) {
    const Ref<SkeletalMeshInstance> limb = AddSkinned(*root, MakeLimb(8, 8));
    limb->MaterialInstance.SetTexture(NameHash("Map2"), Blue(2));
    // Moves the first of the two bones along y and leaves the second at its default.
    const auto poseAt = [](RealFloat y) { return List<SkeletalTypes::BoneTransformation>{{{}, {0, y, 0}}, {}}; };
    // From the second pose on the limb stays at 24, so a check need not hit one exact frame.
    AddTrack<AsyncAnimTrack>(*limb, MakeAnimation({poseAt(0), poseAt(24), poseAt(24), poseAt(24)}))->SetName(u"Sink");
    ControlInformation::AddTo(*limb, FxMesh::GetTypeIdStatic(), u"Limb");

    EXPECT_TRUE(Passes("MeshChecks"));
}

}
}
