/*
 * Tests a content slot: how far it shrinks a photo, and how it loads, shares and drops what it
 * shows. The fixture builds a scene with two slots and a worker. A test starts a load, has Finish
 * wait for the result, and then checks the sprite's texture and the words that the handler wrote
 * down. Calls on a slot run on the render thread under the host lock. To make a load late, a test
 * blocks the worker first and frees it through an event.
 */
#include "highlight/controls/ZarvoContent.h"

#include "core/threads/dispatch/WorkerThread.h"
#include "graphics/Image.h"
#include "highlight/controls/ZarvoSegment.h"
#include "scene/FindNode.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Clips.h"
#include "testing/fx/ControlScenes.h"
#include "testing/java/Bitmaps.h"

namespace morvik::zarvo {
namespace {

using namespace tilano;
using Size = ContentData::Size;

TEST(ContentData, keepsNoMoreOfAPhotoThanItsSpriteShows) {
    struct Case {
        const char* what;
        Size photo;
        ScaleType::Enum scaleType;
        Size kept;
    };
    // Sides are cut to whole pixels but stay at least 1, and no photo is enlarged. Fill scales
    // 4000 by 3000 by 800/3000, and 1066.67 becomes 1066; the line of 8000 by 1 would be 0.1 high
    // and keeps 1; the panorama would have to double its height of 400 and so stays as it is.
    for (const auto& [what, photo, scaleType, kept] :
         std::initializer_list<Case>{{"fitted", {4000, 3000}, ScaleType::Fit, {800, 600}},
                                     {"cropped", {4000, 3000}, ScaleType::Fill, {1066, 800}},
                                     {"by its width", {3000, 4000}, ScaleType::FitWidth, {800, 1066}},
                                     {"by its height", {3000, 4000}, ScaleType::FitHeight, {600, 800}},
                                     {"a small one", {500, 400}, ScaleType::Fit, {500, 400}},
                                     {"a panorama that is too low to fill", {4000, 400}, ScaleType::Fill, {4000, 400}},
                                     {"a line", {8000, 1}, ScaleType::Fit, {800, 1}},
                                     {"as stored", {4000, 3000}, ScaleType::FullTexture, {4000, 3000}}}) {
        SCOPED_TRACE(what);
        EXPECT_EQ(ContentData::ShrinkToTarget(photo, {800, 800}, scaleType), kept);
    }
}

struct RecordingHandler : ZarvoContent::LoadingDelayHandler {
    void onAssetLoadingDelay() override {
        heard += "delay ";
        // Some tests leave onDelay unset and still come here, so calling an empty one has to do
        // nothing, where a std::function would throw.
        onDelay();
    }
    void onAssetLoadingDelayResolved() override { heard += "resolved "; }
    void onAssetLoadingFailed(const String&) override { heard += "failed "; }

    std::string heard;
    function<void()> onDelay;
};

// A segment with two slots of 40 by 40.
class Slots : public test::DrawingJvmTest {
protected:
    Slots() {
        const Ref<Timeline> root = test::AddTimeline(nullptr, u"Root");
        const Ref<Timeline> node = test::AddControl<ZarvoSegment>(root, u"Segment");
        for (const String name : {u"First", u"Second"}) {
            const auto slot = test::AddControl<ZarvoContent>(
                node, name, {{u"Image Name", name + u" picture"}, {u"Scale Type", u"2"}});
            test::AddNode<Sprite>(slot, name + u" picture")->Size = {40, 40};
        }
        scene = files.Load(*root);
        view->AddChild(scene);
        first = scene->GetDescendant<ZarvoContent>(u"First");
        // Orientation 6 makes the stored 400 by 200 stand upright as 200 by 400, of which a sprite
        // of 40 by 40 shows 20 by 40.
        test::WritePhoto(folder / "photo.jpg", 400, 200, /*orientation=*/6);
        worker.Start();
    }

    // Frees a worker that a test left blocked. The worker is declared last and so is destroyed
    // first, while the event still exists.
    ~Slots() override { release.Signal(); }

    template <class Work>
    static auto OnRenderThread(Work work) {
        return CallAndWait(fx::Rule::HostLock, work);
    }

    void StartPhoto(const std::string& name) {
        OnRenderThread([&] { first->StartLoadingImageAsset({.path = (folder / name).string()}, worker, view); });
    }
    bool Finish() {
        return OnRenderThread([&] { return first->FinishAssetLoading(handler); });
    }
    void HoldUpWorker() {
        worker.Enqueue([this] { release.Wait(); });
    }
    Ref<Texture> Shown(const String& sprite = u"First picture") {
        return OnRenderThread([&] { return FindNode<Sprite>(scene->GetNode(), sprite)->GetTexture(); });
    }

    test::CapturedTraces traces;
    test::TemporaryFolder folder;
    test::SceneFolder files;
    Ref<fx::FxView> view = host.AddView();
    Ref<fx::FxScene> scene;
    Ref<ZarvoContent> first;
    RecordingHandler handler;
    ManualResetEvent release;
    WorkerThread worker{1};
};

TEST_F(Slots, showAPhotoAtTheSizeOfTheirSpriteUntilTheyAreReset) {
    StartPhoto("photo.jpg");
    EXPECT_TRUE(Finish());
    ASSERT_TRUE(Shown());
    EXPECT_TRUE(traces.Contains("Rescale from (200, 400) to (20, 40)"));
    EXPECT_FALSE(Finish());

    OnRenderThread([&] { first->Reset(); });
    EXPECT_FALSE(Shown());
}

TEST_F(Slots, loadTheirPhotoAnewWhenTheSurfaceHasGrown) {
    fx::ViewSurface surface = view->GetSurface();
    const SizeI full = surface.viewSize;
    const auto growTo = [&](int share) {
        surface.viewportSize = {full.width / share, full.height / share};
        view->SetSurface(surface);
        OnRenderThread([&] { first->SharpenPhoto(MakeRef<SharedPhoto>(), worker, view); });
        // The no-op is queued behind the work for the photo, so that work is done before the step.
        worker.EnqueueNoOp()->Wait();
        host.Step(0);
    };
    growTo(4);
    StartPhoto("photo.jpg");
    // The surface grows before the photo is finished. At half the size the sprite covers 20
    // pixels, which makes the photo 10 by 20; at the full size it is 20 by 40.
    growTo(2);
    EXPECT_TRUE(Finish());
    EXPECT_EQ(Shown()->GetDimensions(), (SizeI{10, 20}));

    growTo(1);
    EXPECT_EQ(Shown()->GetDimensions(), (SizeI{20, 40}));
    const Ref<Texture> sharp = Shown();
    growTo(2);
    EXPECT_EQ(Shown(), sharp);
}

TEST_F(Slots, showAPictureThatIsHandedToThemUntilTheyGetNone) {
    const uint32_t pixel = 0xff0000ff;
    OnRenderThread([&] { first->SetLoadedImage(1, 1, TextureFormat::RGBA8888, &pixel, sizeof pixel); });
    // This reference keeps the texture alive while the slot has none, so that the same one can be
    // handed back.
    const Ref<Texture> texture = Shown();
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->Width.Value(), 1);

    OnRenderThread([&] { first->SetLoadedImage(Ref<Texture>()); });
    EXPECT_FALSE(Shown());
    OnRenderThread([&] { first->SetLoadedImage(texture); });
    EXPECT_EQ(Shown(), texture);
}

TEST_F(Slots, stayEmptyWithoutTheFile) {
    StartPhoto("lost.jpg");
    EXPECT_FALSE(Finish());
    EXPECT_FALSE(Shown());
    EXPECT_EQ(handler.heard, "failed ");
}

TEST_F(Slots, stayEmptyWhenThereIsNoTextureOfThePhoto) {
    const auto photo = MakeRef<SharedPhoto>();
    // The image is there already, so no file is read and the load fails only for want of a
    // texture.
    photo->image = MakeRef<Image>(test::MakeBitmap(3, 1, TextureFormat::Alpha8, test::Bytes(3)));
    OnRenderThread([&] { first->StartLoadingImageAsset({.path = u"odd.jpg", .photo = photo}, worker, view); });
    EXPECT_FALSE(Finish());
    EXPECT_EQ(handler.heard, "failed ");
}

TEST_F(Slots, announceALatePhotoAndStillShowIt) {
    HoldUpWorker();
    StartPhoto("photo.jpg");
    // Finish frees the worker itself, through the handler, and the photo then arrives within the
    // same call.
    handler.onDelay = [this] { release.Signal(); };
    EXPECT_TRUE(Finish());
    EXPECT_TRUE(Shown());
    EXPECT_EQ(handler.heard, "delay resolved ");
}

TEST_F(Slots, endTheDelayOfAPhotoThatTheyGiveUp) {
    HoldUpWorker();
    StartPhoto("photo.jpg");
    // Nothing frees the worker here, so the wait ends without the photo. The delay still has to be
    // resolved before the failure is told.
    EXPECT_FALSE(Finish());
    EXPECT_EQ(handler.heard, "delay resolved failed ");
}

TEST_F(Slots, takeAResetDuringTheDelayForNoFailure) {
    HoldUpWorker();
    StartPhoto("photo.jpg");
    // This reset comes from within Finish, under the lock that it already holds.
    handler.onDelay = [this] { first->Reset(); };
    EXPECT_FALSE(Finish());
    EXPECT_EQ(handler.heard, "delay resolved ");
}

TEST_F(Slots, shareOneVideo) {
    const String clip = test::ClipRecipe().Make(folder / "clip.mp4").string();
    for (const bool still : {true, false}) {
        SCOPED_TRACE(still);
        OnRenderThread([&] {
            scene->Reset();
            first->StartLoadingVideoAsset({.path = clip, .mediaDuration = 30, .duration = 30, .still = still}, worker,
                                          view);
            scene->GetDescendant<ZarvoContent>(u"Second")->JoinCurrentZarvoContentAsset(first);
        });
        // Joining alone shows nothing: the second slot gets its picture once the first has
        // finished and a step has been made.
        EXPECT_FALSE(Shown(u"Second picture"));
        EXPECT_TRUE(Finish());
        host.Step(0);
        EXPECT_TRUE(Shown());
        EXPECT_EQ(Shown(u"Second picture"), Shown());
    }
}

TEST_F(Slots, silenceAVideoThatIsNotAtItsNaturalSpeed) {
    const String clip = test::ClipRecipe().Make(folder / "clip.mp4").string();
    // The speed is mediaDuration over duration: 45/50 = 0.9 and 55/50 = 1.1 are still heard, while
    // 44/50 = 0.88 and 56/50 = 1.12 are silenced.
    for (const auto& [framesInFifty, volume] : {std::pair{44.0f, 0.0f}, {45, 0.5f}, {55, 0.5f}, {56, 0}}) {
        SCOPED_TRACE(framesInFifty);
        OnRenderThread([&] {
            first->Reset();
            first->StartLoadingVideoAsset({.path = clip, .mediaDuration = framesInFifty, .duration = 50}, worker, view);
            first->FinishAssetLoading(handler);
            first->SetMediaVolume(0.5f);
            EXPECT_EQ(FindNodeByPrefix<Media>(scene->GetNode(), u"")->Volume.Value(), volume);
        });
    }
}

}
}
