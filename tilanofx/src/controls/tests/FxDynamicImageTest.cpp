/*
 * Checks the image control from several sides: the markers and states it passes through, Java
 * bitmaps and photos, the reading of its attributes, and the pixels it draws. The tests first
 * describe a timeline with a stub sprite, turn it into a scene, call the control and then step
 * frames before they look at the outcome. The picture tests swap the view for one that draws to a
 * small window, and the shadow tests add a second stub. An AutoHostLock around several calls keeps
 * a frame from falling between them.
 */
#include "controls/FxDynamicImage.h"

#include "host/FxHost.h"
#include "image/FxImageManager.h"
#include "scene/FindNode.h"
#include "scene/properties/Keyframes.h"
#include "testing/CapturedTraces.h"
#include "testing/TestWindow.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"
#include "testing/java/Bitmaps.h"

#include <gmock/gmock.h>

#include <thread>

namespace morvik::fx::controls {
namespace {

using namespace test;
using namespace test::colors;
using namespace tilano;
using State = FxDynamicImageState;

// Takes the host lock itself, and is also called by tests that already hold it, so the lock must
// be re-entrant.
Ref<FxImage> PlainImage(int width, int height, uint32_t color) {
    const AutoHostLock lock;
    return FxHost::Instance().GetFxImageManager()->CreateImage(MakePlainTexture(width, height, color));
}

// The stub is blue, and covers the square from (8, 8) to (32, 32).
class DynamicImageTest : public SceneTest {
protected:
    using SceneTest::SceneTest;

    // The markers start ten frames apart and last four, so the tens of a frame number tell which
    // one is playing; MarkerReached relies on that. The sprite's name has to match the attribute,
    // or the control finds no stub.
    Ref<Timeline> AddImage(ControlAttributes attributes = {}) {
        attributes.Add(u"Image Stub Name", u"Stub");
        const Ref<Timeline> timeline = AddControl<FxDynamicImage>(root, u"Image", attributes);
        timeline->Markers.Set({{u"unloaded_intro", 0, 4},
                               {u"unloaded_to_loading", 10, 4},
                               {u"loading_loop", 20, 4},
                               {u"loading_to_loaded", 30, 4},
                               {u"loading_to_failed", 40, 4}});
        AddSprite(*timeline, {8, 8, 32, 32}, MakePlainTexture(2, 2, kBlue))->Name = u"Stub";
        return timeline;
    }

    // The scene is built from root as it stands now, so sprites, names and markers must be in
    // place before this call.
    void Load() { control = Show(*root)->GetDescendant<FxDynamicImage>(u"Image"); }

    Ref<FxDynamicImage> control;
};

// ---- States

class DynamicImageStates : public DynamicImageTest {
protected:
    // The first frame of the marker that the timeline has come to, once every marker would be over.
    int MarkerReached() {
        // Twelve frames outlast a lead-in of four and leave the loop running after it. Integer
        // division then drops the units: frame 34 gives 34 / 10 * 10 = 30.
        StepFrames(12);
        return static_cast<int>(control->GetFrame()) / 10 * 10;
    }
};

TEST_F(DynamicImageStates, eachPlaysItsMarkerAndOnlyLoadingRepeats) {
    AddImage();
    Load();
    std::vector<std::pair<int, int>> steps;
    // Connected after Load, so the list starts with the step out of state 1. SetLoading gives 1 to
    // 2, the end of its lead-in 2 to 3, the image 3 to 4 and the failure 4 to 5.
    control->m_onStateChanged.connect([&](State::Enum from, State::Enum to) { steps.emplace_back(from, to); });
    EXPECT_TRUE(control->IsPlaying());
    EXPECT_EQ(MarkerReached(), 0);

    control->SetLoading();
    StepFrames(1);
    EXPECT_EQ(control->GetFrame(), 11);
    EXPECT_EQ(MarkerReached(), 20);
    EXPECT_TRUE(control->IsPlaying());

    control->SetLoadedImage(PlainImage(1, 1, kRed));
    EXPECT_EQ(MarkerReached(), 30);
    EXPECT_FALSE(control->IsPlaying());

    control->SetFailed();
    EXPECT_EQ(MarkerReached(), 40);
    EXPECT_EQ(steps, (decltype(steps){{1, 2}, {2, 3}, {3, 4}, {4, 5}}));
}

// The call comes two frames before the scene joins the view. The intro does not run in that time,
// so the stub is at frame 1 after one more step, but a marker that the call started does: 40 + 2 +
// 1 = 43 for a failure. In the expected text, result 1 stands for a marker that ran to its end and
// 2 for an intro that the call cut short.
TEST_F(DynamicImageStates, onlyTheIntroIsStillToComeWhenASceneIsFirstShown) {
    const Ref<Timeline> timeline = AddImage();
    const List<Marker> markers = timeline->Markers.Value();
    const std::function<void()> nothing = [] {};
    const std::function<void()> failed = [&] { control->SetFailed(); };
    const std::function<void()> loaded = [&] { control->SetLoadedImage(PlainImage(1, 1, kRed)); };
    struct Case {
        const char* what;
        std::function<void()> call;
        RealFloat firstFrame;
        std::string ends;
        size_t missingMarkers = 0;
    };
    for (const auto& [what, call, firstFrame, ends, missingMarkers] : std::initializer_list<Case>{
             {"the stub", nothing, 1, "unloaded_intro:1 "},
             {"a failure", failed, 43, "unloaded_intro:2 loading_to_failed:1 "},
             {"an image", loaded, 33, "unloaded_intro:2 loading_to_loaded:1 "},
             {"an image in a file without an intro", loaded, 33, "loading_to_loaded:1 ", 1},
         }) {
        SCOPED_TRACE(what);
        // Cut from the copy made before the loop, so that a round does not inherit what another
        // left out. Skipping one marker drops the intro, and then no end of it may be reported.
        timeline->Markers.Set(List<Marker>(markers.begin() + missingMarkers, markers.end()));
        const Ref<FxScene> scene = files.Load(*root);
        control = scene->GetDescendant<FxDynamicImage>(u"Image");
        std::string told;
        MessageCallbackListener<FxPlaybackInfo> listener([&](const Message<FxPlaybackInfo>& end) {
            told += end.payload.m_markerName.ToStdString() + ":" + std::to_string(end.payload.m_result) + " ";
        });
        // Bound before the call, because the end of an intro that is cut short has to be heard as
        // well.
        control->GetPlaybackCompleteSource().Bind(&listener);

        call();
        StepFrames(2);
        view->AddChild(scene);
        StepFrames(1);
        EXPECT_EQ(control->GetFrame(), firstFrame);
        StepFrames(4);
        EXPECT_EQ(told, ends);
        scene->DestroyScene();
    }
}

// The rows share one control, so their order matters: the third finds the image already set by the
// second and stays at the failure's marker, 40. Once SetLoading comes first, as in the fourth, the
// same image counts as new and leads to 30. A null image ends loading by the same marker.
TEST_F(DynamicImageStates, theLastCallOfAFrameDecides) {
    AddImage();
    Load();
    const Ref<FxImage> image = PlainImage(1, 1, kRed);
    const std::function<void()> loading = [&] { control->SetLoading(); };
    const std::function<void()> failed = [&] { control->SetFailed(); };
    const std::function<void()> loaded = [&] { control->SetLoadedImage(image); };
    const std::function<void()> cleared = [&] { control->SetLoadedImage(Ref<FxImage>()); };
    struct Case {
        const char* what;
        std::function<void()> first, second;
        int marker;
    };
    for (const auto& [what, first, second, marker] : std::initializer_list<Case>{
             {"a stopped lead-in starts no loop", loading, failed, 40},
             {"an image ends the lead-in", loading, loaded, 30},
             {"the same image again is no news", failed, loaded, 40},
             {"unless it was being loaded again", loading, loaded, 30},
             {"loading anew waits for the clearing before it", cleared, loading, 20},
             {"what cannot be read ends loading too", loading, cleared, 30},
         }) {
        SCOPED_TRACE(what);
        {
            const AutoHostLock noFrameBetween;
            first();
            second();
        }
        EXPECT_EQ(MarkerReached(), marker);
    }
}

TEST_F(DynamicImageStates, anImageIsSetWhileAListenerOfTheLastOneWaits) {
    AddSprite(*AddImage({{u"Enable Shadow", u"1"}, {u"Image Stub Shadow Name", u"Shadow"}}), {8, 8, 32, 32}, kBlue)
        ->Name = u"Shadow";
    Load();
    // The listener returns only after the other thread's call has, since the temporary jthread
    // joins at the end of its statement. If the control held a lock that this call needs while it
    // tells its listeners, the two threads would wait for each other and the test would hang.
    control->m_onStateChanged.connect([&](State::Enum, State::Enum) {
        std::jthread([&] { control->SetLoadedImage(MakePlainTexture(1, 1, kGreen)); });  // joined here
    });
    control->SetLoadedImage(MakePlainTexture(1, 1, kRed));
    StepFrames(1);
    EXPECT_EQ(control->GetState(), State::Loaded);
}

// With the sprite renamed, the attribute names a stub that is not there. The control stays in its
// initial state with an empty size, and even a good image leads to the failure's marker at 40.
TEST_F(DynamicImageStates, withoutAStubEveryImageFails) {
    AddImage()->GetChildren()[0]->Name = u"Other";
    Load();
    EXPECT_EQ(control->GetState(), State::Initial);
    EXPECT_EQ(control->GetSize(), SizeF());

    control->SetLoadedImage(PlainImage(1, 1, kRed));
    EXPECT_EQ(MarkerReached(), 40);
}

// Without its marker the lead-in cannot play to an end, so the state stays at LoadingBegun and
// does not go on to Loading. SetLoading runs once in each of the 200 rounds, hence 200 traces.
TEST_F(DynamicImageStates, missingMarkersBlockNoThread) {
    const CapturedTraces traces;
    AddImage()->Markers.Set({});
    Load();
    const Ref<FxImage> images[] = {PlainImage(1, 1, kRed), PlainImage(1, 1, kGreen)};
    for (int round = 0; round < 200; ++round) {
        control->SetLoadedImage(images[round % 2]);
        control->SetLoading();
    }
    host.Settle();
    EXPECT_EQ(control->GetState(), State::LoadingBegun);
    EXPECT_EQ(traces.Count("Play invalid marker 'unloaded_to_loading'"), 200);
}

// Only Java can read a photo, or cut a nine-patch.
class DynamicImageInJvm : public DrawingJvmTest {
protected:
    // The scene is loaded but put into no view, so these tests read textures from the nodes
    // instead of looking at pixels.
    DynamicImageInJvm() {
        const Ref<Timeline> root = AddTimeline(nullptr, u"Root");
        const Ref<Timeline> timeline = AddControl<FxDynamicImage>(
            root, u"Image",
            {{u"Image Stub Name", u"Stub"}, {u"Enable Shadow", u"1"}, {u"Image Stub Shadow Name", u"Shadow"}});
        AddSprite(*timeline, {8, 8, 32, 32}, MakePlainTexture(2, 2, kBlue))->Name = u"Stub";
        AddSprite(*timeline, {8, 8, 32, 32}, kBlack)->Name = u"Shadow";
        scene = files.Load(*root);
        control = scene->GetDescendant<FxDynamicImage>(u"Image");
    }

    // Declared before the scene and the control, and therefore destroyed after them.
    SceneFolder files;
    Ref<FxScene> scene;
    Ref<FxDynamicImage> control;
};

TEST_F(DynamicImageInJvm, aNinePatchDoesNotKeepTheShadowOfThePhotoBeforeIt) {
    const auto hasShadow = [&] {
        return CallAndWait(Rule::Timeline,
                           [&] { return FindNode<Sprite>(control->GetNode(), u"Shadow")->GetTexture() != nullptr; });
    };
    // The same Java object is handed over twice, first plain and then cut into a nine-patch. The
    // control must look at it anew and drop the shadow that it made the first time.
    const JavaBitmap bitmap = MakeBitmap(4, 4, TextureFormat::RGBA8888, Bytes(4 * 4 * 4, 0xff));
    control->SetLoadedImage(bitmap);
    EXPECT_TRUE(hasShadow());
    CutNinePatch(bitmap);
    control->SetLoadedImage(bitmap);
    EXPECT_FALSE(hasShadow());
}

TEST_F(DynamicImageInJvm, showsAPhotoForAPreviewOnlyInPreviewMode) {
    const String photo = files.PathOf("photo.jpg");
    WritePhoto(photo.ToStdString(), 16, 8, 1);
    // Gives the size of the texture on the stub, which tells the two apart: 2 by 2 is the stub's
    // own, 16 by 8 the photo's. Both calls pass the same property; what differs is the host's
    // mode.
    const auto shownAfterPreview = [&] {
        CallAndWait(Rule::HostLock, [&] { control->SetPreviewState({{FxDynamicImage::kPreviewImage, photo}}); });
        return CallAndWait(Rule::Timeline, [&] {
            return FindNode<Sprite>(control->GetNode(), u"Stub")->GetTexture()->GetDimensions();
        });
    };

    EXPECT_EQ(shownAfterPreview(), (SizeI{2, 2}));
    host->AddHostMode(HOST_MODE_PREVIEW);
    EXPECT_EQ(shownAfterPreview(), (SizeI{16, 8}));
    EXPECT_EQ(control->GetState(), State::Loaded);
}

// ---- Attributes

TEST(DynamicImageSettings, colorsHaveTwoForms) {
    // Empty parts are passed over, so "1,,2" gives red 1 and green 2. Missing numbers become 0,
    // and a missing bracket does not matter. Alpha is 1 even where a fourth number says 0.
    for (const auto& [text, color] : std::initializer_list<std::pair<String, Color>>{
             {u"Vector3:(1, 0.5, 0.25)", {1, 0.5f, 0.25f, 1}},
             {u"Vector3:(1,,2", {1, 2, 0, 1}},
             {u"Vector3:(", {0, 0, 0, 1}},
             {u"0:0.5:1:0", {0, 0.5f, 1, 1}},
             {u"0.25", {0.25f, 0, 0, 1}},
             {u"", {0, 0, 0, 1}},
         }) {
        EXPECT_EQ(FxControl::ParseColorProperty(text), color) << text.ToStdString();
    }
}

TEST(DynamicImageSettings, missingValuesOfWhatIsEnabledAreTraced) {
    const CapturedTraces traces;
    DynamicImageSettings settings;
    settings.Load({});
    EXPECT_THAT(traces.Texts(), testing::IsEmpty());

    // Both features are switched on without their values. The antialias level falls back to 1 with
    // a warning, and the shadow leaves three traces and no colour.
    settings.Load({{u"Enable Antialias", u"1"}, {u"Enable Shadow", u"1"}});
    EXPECT_EQ(settings.antialias.level, 1);
    EXPECT_EQ(settings.shadow.color, Color::None);
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "m_enableAntialias: 1, m_levelAntialias: 1"));
    EXPECT_EQ(traces.Count("[FxDynamicImage] OnLoad failed. Shadow "), 3);
}

// ---- Pictures. Nine-patches and Java's sources are in ControlNativesTest.cpp.

class DynamicImagePictures : public DynamicImageTest {
protected:
    // The window is a member and so exists before this body runs, which lets the new view draw to
    // it.
    DynamicImagePictures() : DynamicImageTest(RunningHost::Graphics::Real) {
        view = RunningHost::AddView(window);
        const AutoHostLock lock;
        view->SetClearColor({0, 0, 0, 1});
    }
    // The surface has to go here: the window is destroyed right after this body, while the view,
    // held by a base class, lives on.
    ~DynamicImagePictures() override { view->ReleaseSurface(); }

    // Steps a frame before it looks, so every call also moves animations on by one.
    Picture Draw() {
        StepFrames(1);
        return window.Newest();
    }

    TestWindow window{40, 40};
};

// The stub's square is 24 by 24. Fitted, the 12 by 4 image becomes 24 by 8 and leaves 16 rows.
// Vertical 1 is the top and 2 the middle, so 1.5 puts a quarter of them above the image: 8 + 4 =
// 12. Unscaled at the right, it starts at 32 - 12 = 20. Centred, it starts at 8 + (24 - 12) / 2 =
// 14 and 8 + (24 - 4) / 2 = 18.
TEST_F(DynamicImagePictures, theImageIsFittedAsTheFileSays) {
    struct Case {
        const char* what;
        ControlAttributes attributes;
        RectangleI area;  // of an image of 12 by 4 pixels
    };
    for (const auto& [what, attributes, area] : std::initializer_list<Case>{
             {"stretched", {}, {8, 8, 32, 32}},
             {"fitted", {{u"Scale Type", u"2"}}, {8, 16, 32, 24}},
             {"fitted high", {{u"Scale Type", u"2"}, {u"Vertical", u"1.5"}}, {8, 12, 32, 20}},
             {"at the top right", {{u"Scale Type", u"8"}, {u"Horizontal", u"3"}, {u"Vertical", u"1"}}, {20, 8, 32, 12}},
             {"centred in spite of all",
              {{u"Scale Type", u"2"}, {u"Vertical", u"1"}, {u"Center the Image", u"1"}},
              {14, 18, 26, 22}},
         }) {
        SCOPED_TRACE(what);
        // The rounds share root and the view, so the image of the round before has to go first; it
        // has the same name.
        view->RemoveAllChildren();
        root->DetachAll();
        AddImage(attributes);
        Load();
        control->SetLoadedImage(PlainImage(12, 4, kRed));

        const Picture picture = Draw();
        EXPECT_TRUE(picture.Shows(area.left, area.top, kRed));
        EXPECT_TRUE(picture.Shows(area.right - 1, area.bottom - 1, kRed));
        // The two corners alone would also pass for a larger area. The count settles it: 24 * 8 =
        // 192 red pixels when fitted, for instance.
        EXPECT_EQ(std::ranges::count(picture.Pixels(), kRed), area.Width() * area.Height());
        EXPECT_EQ(control->GetSize(), (SizeF{24, 24}));
    }
}

// The stub moves four pixels a frame until frame 3, so its left edge is at 4, 8 and 12 and then
// stays. The hidden cases must show the same from the start, which fails if the intro runs during
// the ten frames before.
TEST_F(DynamicImagePictures, theIntroIsSeenAsSoonAsTheSceneIs) {
    Animate(FindNode<Sprite>(AddImage(), u"Stub")->Position, 0, 3,
            [](RealFloat frame) { return Vector3{4 * frame, 8, 0}; });
    struct Case {
        const char* what;
        bool hidden, reset;
    };
    const String file = files.Save(*root);
    for (const auto& [what, hidden, reset] :
         {Case{"at once", false, false}, Case{"later", true, false}, Case{"hidden and reset", true, true}}) {
        SCOPED_TRACE(what);
        const Ref<FxScene> scene = FxScene::Create(file, !hidden);
        view->AddChild(scene);
        if (hidden) {
            StepFrames(10);
        }
        if (reset) {
            scene->Reset();
        }
        scene->SetVisibility(true);
        for (const int left : {4, 8, 12, 12}) {
            const Picture picture = Draw();
            // Blue at the edge and black just beside it pin the position down, so a frame too many
            // or too few is noticed.
            EXPECT_TRUE(picture.Shows(left, 20, kBlue));
            EXPECT_TRUE(picture.Shows(left - 1, 20, kBlack));
        }
        scene->DestroyScene();
    }
}

TEST_F(DynamicImagePictures, changesWithinAFrameEndOnTheLastAndNullStillClears) {
    AddImage();
    Load();
    {
        const AutoHostLock noFrameBetween;
        control->SetLoadedImage(PlainImage(1, 1, kRed));
        control->SetLoadedImage(Ref<FxImage>());
        control->SetLoadedImage(PlainImage(1, 1, kGreen));
    }
    EXPECT_TRUE(Draw().Shows(20, 20, kGreen));
    control->SetLoadedImage(Ref<Texture>());
    EXPECT_TRUE(Draw().Shows(20, 20, kBlue));
}

TEST_F(DynamicImagePictures, rapidChangesFromOtherThreadsEndOnTheLastImage) {
    AddImage();
    Load();
    const Ref<FxImage> images[] = {PlainImage(1, 1, kRed), nullptr, PlainImage(1, 1, kWhite)};
    // Both threads end on the same green, a colour that is not among the images. Whichever thread
    // is last, green is the one right result.
    const auto changeOften = [&] {
        for (size_t round = 0; round < 300; ++round) {
            control->SetLoadedImage(images[round % std::size(images)]);
        }
        const uint8_t green[] = {0, 255, 0, 255};
        control->SetLoadedImage(1, 1, TextureFormat::RGBA8888, green, sizeof green);
    };
    {
        // Frames are stepped while the threads are at work. Both threads join at the end of this
        // block, so the drawing below comes after their last calls.
        const std::jthread first(changeOften), second(changeOften);
        StepFrames(5);
    }
    EXPECT_TRUE(Draw().Shows(20, 20, kGreen));
}

TEST_F(DynamicImagePictures, aResetBringsBackTheStubAndTheControlWorksAsBefore) {
    AddImage();
    Load();
    const Ref<FxImage> image = PlainImage(1, 1, kRed);
    {
        // Image and reset fall into the same frame, and the reset must win although the image was
        // never drawn.
        const AutoHostLock lock;
        control->SetLoadedImage(image);
        control->Reset();
    }
    EXPECT_TRUE(Draw().Shows(20, 20, kBlue));
    EXPECT_EQ(control->GetState(), State::Unloaded);

    // Six frames outlast the lead-in of four, hence Loading and not LoadingBegun. The image set
    // next is the one from before the reset, and the control must not take it for one that it
    // still shows.
    control->SetLoading();
    StepFrames(6);
    EXPECT_EQ(control->GetState(), State::Loading);
    control->SetLoadedImage(image);
    EXPECT_TRUE(Draw().Shows(20, 20, kRed));
}

// The fade is two pixels deep, as Level says: red is 0x32 in the first row or column, 0x64 in the
// second and full from the third on, at (10, 10). Right is off and Bottom is not given, so the
// corner at (31, 31) stays sharp.
TEST_F(DynamicImagePictures, onlyTheNamedEdgesFadeOut) {
    AddImage({{u"Enable Antialias", u"1"}, {u"Level", u"2"}, {u"Left", u"1"}, {u"Top", u"1"}, {u"Right", u"0"}});
    Load();
    control->SetLoadedImage(PlainImage(24, 24, kRed));

    const Picture picture = Draw();
    EXPECT_TRUE(picture.Shows(8, 20, 0x320000ff));
    EXPECT_TRUE(picture.Shows(20, 8, 0x320000ff));
    EXPECT_TRUE(picture.Shows(20, 9, 0x640000ff));
    EXPECT_TRUE(picture.Shows(10, 10, kRed));
    EXPECT_TRUE(picture.Shows(31, 31, kRed));
}

class DynamicImageShadows : public DynamicImagePictures {
protected:
    // The shadow's stub covers the square from (16, 16) to (40, 40).
    void LoadWithShadow(ControlAttributes attributes) {
        attributes.Add(u"Enable Shadow", u"1");
        attributes.Add(u"Image Stub Shadow Name", u"Shadow");
        attributes.Add(u"Shadow Color", u"0:1:0");
        const Ref<Timeline> timeline = AddImage(attributes);
        // The square lies 8 pixels to the right of and below the image's, which leaves a strip
        // that the image does not cover. With alpha 0 the stub itself is not seen.
        AddSprite(*timeline, {16, 16, 40, 40}, 0xffffff00)->Name = u"Shadow";
        // Both stubs stretch, so that a layout offset on the control changes their size too.
        for (const Ref<Node>& stub : timeline->GetChildren()) {
            stub->LayoutAlignment = {Alignment::Stretch, Alignment::Stretch};
        }
        Load();
    }
};

// Centred, the image covers 14 to 26 and its shadow 22 to 34, both ways. So (24, 24) shows the
// image on top, (28, 28) the bare shadow at half strength, since opacity 128 is 0x80, and (34, 28)
// the blurred edge. At 38 the blur of 3 is over.
TEST_F(DynamicImageShadows, anImageCastsItUntilItIsClearedOrReplaced) {
    LoadWithShadow({{u"Center the Image", u"1"}, {u"Shadow Opacity", u"128"}, {u"Shadow Softness", u"3"}});
    control->SetLoadedImage(PlainImage(12, 12, kRed));

    const Picture picture = Draw();
    EXPECT_TRUE(picture.Shows(24, 24, kRed));
    EXPECT_TRUE(picture.Shows(28, 28, 0x008000ff));
    EXPECT_TRUE(picture.Shows(34, 28, 0x003000ff, /*tolerance=*/0x18)) << "half way through the blur";
    EXPECT_TRUE(picture.Shows(38, 28, kBlack));

    control->SetLoadedImage(Ref<FxImage>());
    EXPECT_TRUE(Draw().Shows(28, 28, kBlack));
}

// Shadows follow the size of the shown image, not that of its pixels. Fitted, 160 by 120 becomes
// 24 by 18, and the 6 spare rows are split: 16 + 3 = 19. With 8 columns less it is 16 by 12, and
// 12 spare rows put the top at 16 + 6 = 22.
TEST_F(DynamicImageShadows, areAsLargeAsTheImageIsShown) {
    struct Case {
        const char* what;
        ControlAttributes attributes;
        SizeI image;
        RectangleI shadow;
        RealFloat growth = 0;  // by layout, across
    };
    for (const auto& [what, attributes, image, shadow, growth] : std::initializer_list<Case>{
             {"stretched", {}, {160, 120}, {16, 16, 40, 40}},
             {"enlarged", {}, {6, 4}, {16, 16, 40, 40}},
             {"fitted", {{u"Scale Type", u"2"}}, {160, 120}, {16, 19, 40, 37}},
             {"fitted at the top", {{u"Scale Type", u"2"}, {u"Vertical", u"1"}}, {160, 120}, {16, 16, 40, 34}},
             {"cut", {{u"Scale Type", u"1"}}, {160, 120}, {16, 16, 40, 40}},
             {"centred", {{u"Center the Image", u"1"}}, {12, 16}, {22, 20, 34, 36}},
             {"in less room", {{u"Scale Type", u"2"}}, {160, 120}, {16, 22, 32, 34}, -8},
         }) {
        SCOPED_TRACE(what);
        view->RemoveAllChildren();
        root->DetachAll();
        ControlAttributes sharp = attributes;
        sharp.Add(u"Shadow Opacity", u"255");
        sharp.Add(u"Shadow Softness", u"0");
        LoadWithShadow(sharp);
        // The image may hide the shadow's top left, so the other two corners are used. Together
        // they fix all four sides, as the pixel just outside must not be green.
        const auto expectShadow = [&] {
            const Picture picture = Draw();
            EXPECT_TRUE(picture.Shows(shadow.right - 1, shadow.top, kGreen));
            EXPECT_FALSE(picture.Shows(shadow.right - 1, shadow.top - 1, kGreen));
            EXPECT_TRUE(picture.Shows(shadow.left, shadow.bottom - 1, kGreen));
            EXPECT_FALSE(picture.Shows(shadow.left - 1, shadow.bottom - 1, kGreen));
        };

        const Ref<FxImage> first = PlainImage(image.width, image.height, kRed);
        control->SetLoadedImage(first);
        Draw();
        CallAndWait(Rule::HostLock, [&, growth = growth] { control->GetNode()->SetLayoutSizeOffset({growth, 0, 0}); });
        expectShadow();

        // Another image comes between, so that the first has to get its shadow a second time.
        control->SetLoadedImage(PlainImage(3, 9, kWhite));
        Draw();
        control->SetLoadedImage(first);  // whose pixels only the GPU has by now
        expectShadow();
    }
}

// An offset of -24 takes all of the stubs' height, as in a closed cell. The image arrives while it
// is closed, and the shadow must still appear at each opening.
TEST_F(DynamicImageShadows, showWheneverACellIsOpen) {
    LoadWithShadow({{u"Shadow Opacity", u"255"}, {u"Shadow Softness", u"0"}});
    const auto expectShadowIn = [&](RealFloat growth) {
        CallAndWait(Rule::HostLock, [&] { control->GetNode()->SetLayoutSizeOffset({0, growth, 0}); });
        EXPECT_EQ(Draw().Shows(36, 36, kGreen), growth == 0);
    };
    constexpr RealFloat closed = -24;
    expectShadowIn(closed);
    control->SetLoadedImage(PlainImage(12, 12, kRed));
    for (const RealFloat growth : {closed, 0.0f, closed, 0.0f}) {
        expectShadowIn(growth);
    }
}

// What counts is the shown size and its distance from the middle of the stub. Fitted, 16 by 12
// becomes 24 by 18; seven more rows change neither if it is centred. At the top its middle is at
// 9, which was 12 - 9 = 3 away from the stub's and is now 15.5 - 9 = 6.5. When cut, 32 by 24 loses
// one column instead of eight.
TEST_F(DynamicImageShadows, areMadeAnewOnlyWhenTheImageIsShownDifferently) {
    struct Case {
        const char* what;
        ControlAttributes attributes;
        Vector3 growth;
        bool anew;
    };
    const auto getShadow = [&] {
        const AutoHostLock lock;
        return FindNode<Sprite>(control->GetNode(), u"Shadow")->GetTexture();
    };
    for (const auto& [what, attributes, growth, anew] : std::initializer_list<Case>{
             {"stretched", {}, {7, 0, 0}, true},
             {"centred in more room", {{u"Center the Image", u"1"}}, {7, 5, 0}, false},
             {"fitted with more room beside it", {{u"Scale Type", u"2"}}, {0, 7, 0}, false},
             {"fitted at the top, with more room below", {{u"Scale Type", u"2"}, {u"Vertical", u"1"}}, {0, 7, 0}, true},
             {"less cut", {{u"Scale Type", u"1"}}, {7, 0, 0}, true},
         }) {
        SCOPED_TRACE(what);
        view->RemoveAllChildren();
        root->DetachAll();
        LoadWithShadow(attributes);
        control->SetLoadedImage(PlainImage(16, 12, kRed));
        Draw();
        // Holding the old texture keeps it alive, so a new one cannot get the same address and
        // pass for it.
        const Ref<Texture> before = getShadow();
        CallAndWait(Rule::HostLock, [&, growth = growth] { control->GetNode()->SetLayoutSizeOffset(growth); });
        EXPECT_EQ(getShadow() != before, anew);
    }
}

// The image is clear where x + y is below 100, its upper left half. In the shadow's square of 24,
// (17, 35) is at (1, 19), and 1 + 19 is below 24, so it stays black. (38, 38) is at (22, 22), in
// the solid half.
TEST_F(DynamicImageShadows, haveTheShapeOfTheImage) {
    LoadWithShadow({{u"Shadow Opacity", u"255"}, {u"Shadow Softness", u"0"}});
    const auto image = [&] {
        const AutoHostLock lock;
        return FxHost::Instance().GetFxImageManager()->CreateImage(
            MakeTexture(100, 100, [](int x, int y) { return x + y < 100 ? 0 : kRed; }));
    }();
    control->SetLoadedImage(image);
    const Picture picture = Draw();
    EXPECT_TRUE(picture.Shows(38, 38, kGreen));
    EXPECT_TRUE(picture.Shows(17, 35, kBlack));
}

}
}
