// What an application asks for takes effect in the order in which it asks, whatever queues and threads that passes.

#include "controls/FxDynamicImage.h"
#include "host/FxHost.h"
#include "image/FxImageManager.h"
#include "scene/properties/Keyframes.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/Labels.h"
#include "testing/java/Bitmaps.h"
#include "text/TextLayoutWorker.h"

#include <functional>
#include <future>
#include <random>

namespace morvik::fx::controls {
namespace {

using namespace test;
using namespace test::colors;
using namespace tilano;

// An upper bound for the waits, so that a hang fails the test instead of stopping it.
constexpr uint32_t kPatienceMs = 60'000;

// A clip with one of each kind of control, in a scene that is drawn all the time by the host's own clock.
class RequestOrder : public DrawingJvmTest {
protected:
    using Request = std::function<void()>;
    static constexpr SizeI kSize{200, 60};

    RequestOrder() {
        const Ref<Timeline> root = AddTimeline(nullptr, u"Root");
        root->Dimensions = kSize;
        const Ref<Timeline> clipNode = AddControl<FxTimelineControl>(root, u"Clip");
        clipNode->Dimensions = kSize;
        // The white bar is 4 wide and stands at the x that equals the clip's frame, so a pixel
        // tells which frame a picture shows: at frame 20 the one at 22 is white.
        Animate(AddSprite(*clipNode, {0, 0, 4, 60}, kWhite)->Position, 0, 100,
                [](RealFloat frame) { return Vector3{frame, 0, 0}; });
        AddLabel(*clipNode, u"Label", Blocks(1), {{u"Animate OnChange", u"1"}, {u"Fade In (ms)", u"500"}});
        // Red and blue overlap from 120 to 140, where a picture shows which of them is in front.
        ControlInformation::AddTo(*AddSprite(*clipNode, {100, 0, 140, 20}, kRed), typeids::kFxNodeControl, u"Red");
        ControlInformation::AddTo(*AddSprite(*clipNode, {120, 0, 160, 20}, kBlue), typeids::kFxNodeControl, u"Blue");
        const Ref<Timeline> imageNode = AddControl<FxDynamicImage>(clipNode, u"Image", {{u"Image Stub Name", u"Stub"}});
        imageNode->Markers.Set({{u"unloaded_intro", 0, 1}, {u"loading_to_loaded", 0, 1}});
        AddSprite(*imageNode, {160, 0, 200, 60}, kWhite)->Name = u"Stub";

        // At y = 200 this label lies below the window, which is 60 high, so only the time that its
        // layout takes matters to the tests. The wide soft shadow is there to make that long.
        const Ref<Text> slow = AddLabel(*root, u"Slow", u"");
        slow->Position = Vector3{0, 200, 0};
        slow->ShadowSoftness = 60;

        const Ref<Timeline> restless = AddTimeline(root, u"Restless");
        restless->Duration = 100;
        restless->Synchronous = false;

        scene = files.Load(*root);
        view->AddChild(scene);
        ShowLayouts();
        label = scene->GetDescendant<FxTextLabel>(u"Label");
        clip = scene->GetDescendant<FxTimelineControl>(u"Clip");
        red = scene->GetDescendant<FxNodeControl>(u"Red");
        blue = scene->GetDescendant<FxNodeControl>(u"Blue");
        image = scene->GetDescendant<FxDynamicImage>(u"Image");
        for (const uint32_t color : {kRed, kGreen, kBlue}) {
            images.push_back(host->GetFxImageManager()->CreateImage(MakePlainTexture(2, 2, color)));
        }
        host->SetTargetFPS(120);
        host->ResumeRendering();
    }

    // Blocks until the callback has delivered the rows. This wait also keeps the local promise
    // alive for the callback.
    Picture Snapshot() const {
        std::promise<Bytes> rows;
        clip->GetSnapshot([&](const JavaBitmap& bitmap) { rows.set_value(BytesOf(bitmap)); }, {}, 1);
        return Picture::FromTopRow(kSize.width, kSize.height, rows.get_future().get());
    }

    int BrightnessAt(int x) const { return static_cast<int>(window.PixelAt(x, 22) >> 24); }

    TestWindow window{kSize.width, kSize.height};
    SceneFolder files;
    Ref<FxView> view = host.AddView(window);
    Ref<FxScene> scene;
    Ref<FxTextLabel> label;
    Ref<FxTimelineControl> clip;
    Ref<FxNodeControl> red;
    Ref<FxNodeControl> blue;
    Ref<FxDynamicImage> image;
    std::vector<Ref<FxImage>> images;
};

// One after the other, as fast as the pictures come; and then the same again, with everything at rest in between.
TEST_F(RequestOrder, aSnapshotShowsTheSameAsAfterTheSameRequestsUnderTheHostLock) {
    // A fixed seed gives the same sequences on every run, so a failure can be found again by its
    // index.
    std::mt19937 random(35);
    const auto draw = [&](int count) { return static_cast<int>(random() % count); };
    const auto drawRequest = [&]() -> std::pair<std::string, Request> {
        const int value = draw(3);
        const Ref<FxNodeControl> box = draw(2) ? red : blue;
        // The lambdas copy value and box, since they run after this function has returned, and
        // more than once. The value goes into the name even where the request ignores it.
        const std::pair<const char*, Request> requests[] = {
            {" frame", [=, this] { clip->SetFrame(30.0f * value); }},
            {" percentage", [=, this] { clip->SetPlaybackPercentage(0.2f * value); }},
            {" string", [=, this] { label->SetString(Blocks(value + 1)); }},
            {" image", [=, this] { image->SetLoadedImage(images[value]); }},
            {" visibility", [=] { box->SetVisibility(value > 0); }},
            {" position", [=] { box->SetPosition({100 + 10.0f * value, 0, 0}); }},
            {" front", [=] { box->SendToFront(); }},
            {" back", [=] { box->SendToBack(); }},
            {" freeze", [this] { clip->Freeze(1); }},
            {" pulse", [this] { clip->PulseFreeze(); }},
            {" thaw", [=, this] { clip->Thaw(value > 0); }},
            {" snapshot", [this] { clip->GetSnapshot([](const JavaBitmap&) {}, {}, 1); }},
        };
        const auto& [name, request] = requests[draw(std::size(requests))];
        return {name + std::to_string(value), request};
    };
    struct Sequence {
        std::string what;
        std::vector<Request> requests;
        void MakeAll() const {
            std::ranges::for_each(requests, [](const Request& request) { request(); });
        }
    };
    // A sequence has one to four requests and builds on the state left by those before it, so both
    // rounds must make them in the same order.
    std::vector<Sequence> sequences(150);
    for (Sequence& sequence : sequences) {
        for (int count = 1 + draw(4); count > 0; --count) {
            const auto [name, request] = drawRequest();
            sequence.what += name;
            sequence.requests.push_back(request);
        }
    }
    // Puts back what the requests can have changed, so that both rounds start alike. Sending red
    // and then blue to the front leaves blue on top.
    const auto begin = [this] {
        clip->SetFrame(0);
        clip->Thaw(false);
        label->SetString(Blocks(1));
        image->SetLoadedImage(images[0]);
        for (const Ref<FxNodeControl>& box : {red, blue}) {
            box->SetVisibility(true);
            box->SetPosition({100, 0, 0});
            box->SendToFront();
        }
    };

    begin();
    std::vector<Picture> pictures;
    for (const Sequence& sequence : sequences) {
        // The requests go out without the lock, so the host may draw between them, and the
        // snapshot follows at once.
        sequence.MakeAll();
        pictures.push_back(Snapshot());
    }
    begin();
    for (size_t index = 0; index < sequences.size(); ++index) {
        SCOPED_TRACE(std::to_string(index) + sequences[index].what);
        // This round gives the picture to compare with: no frame comes between the requests, and
        // the host settles and layouts are finished before the snapshot.
        CallAndWait(Rule::HostLock, [&] { sequences[index].MakeAll(); });
        host.Settle();
        ASSERT_TRUE(TextLayoutWorker::Instance().WaitForLayouts(kPatienceMs));
        EXPECT_TRUE(pictures[index].Matches(Snapshot()));
    }
}

TEST_F(RequestOrder, aCapturedFrameShowsWhatWasAskedForBeforeIt) {
    for (int round = 1; round <= 100; ++round) {
        // Alternates between 20 and 0, so a frame from before the request has the bar in the wrong
        // place: 22 is dark while the bar covers 0 to 4. Row 50 lies below the coloured boxes,
        // which end at 20.
        const int x = round % 2 * 20;
        std::promise<Bytes> rows;
        clip->SetFrame(static_cast<RealFloat>(x));
        host->CaptureBackBuffer([&](const jni::Boxed<JavaBitmap>& bitmap) { rows.set_value(BytesOf(bitmap.value)); });

        const Picture frame = Picture::FromTopRow(kSize.width, kSize.height, rows.get_future().get());
        ASSERT_TRUE(frame.Shows(x + 2, 50, kWhite)) << round;
    }
}

TEST_F(RequestOrder, aFrozenTimelineShowsTheTextThatWasSetBeforeHoweverSlowItsLayout) {
    const auto slow = scene->GetDescendant<FxTextLabel>(u"Slow");
    for (const int blocks : {2, 1, 3, 1}) {
        SCOPED_TRACE(blocks);
        // The slow text is set first, so that the label's layout comes behind it. Neighbouring
        // counts differ, so a text left over from the round before would show in the pixels.
        slow->SetString(Blocks(10 + blocks));
        label->SetString(Blocks(blocks));
        clip->Freeze(1);

        EXPECT_TRUE(clip->WaitForFreeze(kPatienceMs));
        view->WaitRendering();
        // Two blocks end at 40 + 30 = 70, so 63 must be lit and 77 dark. Full brightness also
        // means that the label's fade of 500 ms does not show in the frozen picture.
        EXPECT_EQ(BrightnessAt(40 + kBlockWidth * blocks - 7), 255);
        EXPECT_EQ(BrightnessAt(40 + kBlockWidth * blocks + 7), 0);
        clip->Thaw(/*keepResources=*/true);
    }
}

TEST_F(RequestOrder, aSnapshotShowsWhatAHolderOfTheHostLockAskedForBefore) {
    for (int round = 1; round <= 20; ++round) {
        SCOPED_TRACE(round);
        const int x = round % 2 * 20;
        std::promise<Bytes> rows;
        Ref<PendingSnapshot::TextureFuture> snapshot;
        {
            // Everything is asked for inside the lock, but the results are awaited only after its
            // release, since no frame can deliver them while it is held.
            const AutoHostLock lock;
            clip->SetFrame(static_cast<RealFloat>(x));
            snapshot = clip->GetSnapshot({}, 1);
            host->CaptureBackBuffer(
                [&](const jni::Boxed<JavaBitmap>& bitmap) { rows.set_value(BytesOf(bitmap.value)); });
        }
        EXPECT_TRUE(Picture::FromTopRow(kSize.width, kSize.height, rows.get_future().get()).Shows(x + 2, 50, kWhite));
        const JavaBitmap bitmap = snapshot->Get()->CreateJavaBitmapFromTexture();
        EXPECT_TRUE(Picture::FromTopRow(kSize.width, kSize.height, BytesOf(bitmap)).Shows(x + 2, 50, kWhite));
    }
}

TEST_F(RequestOrder, anImageIsInTheSnapshotEvenIfTheNextComesMeanwhile) {
    std::promise<Bytes> rows;
    {
        const AutoHostLock noFrameBetween;
        // Queued first, but it needs the host lock and so runs only after the snapshot has been
        // asked for. The temporary jthread is joined at once by its destructor, so the later image
        // comes from another thread before the task ends.
        PostLater(Rule::HostLock, [this] { std::jthread([this] { image->SetLoadedImage(images[2]); }); });
        image->SetLoadedImage(images[1]);
        clip->GetSnapshot([&](const JavaBitmap& bitmap) { rows.set_value(BytesOf(bitmap)); }, {}, 1);
    }
    const Picture picture = Picture::FromTopRow(kSize.width, kSize.height, rows.get_future().get());
    // Green is images[1], set before the snapshot was asked for; the later image would show blue.
    EXPECT_TRUE(picture.Shows(180, 50, kGreen));
}

}
}
