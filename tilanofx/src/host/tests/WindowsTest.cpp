/*
 * Draws into windows through a running host and checks the pixels, frame counts and pictures that
 * come back. The first tests deal with the surface of a view: its size and format, and how it is
 * lost and regained. The Neighbours tests put a second view beside the first and check that
 * snapshots, freeze frames and captures do not suffer from it. The last test ends the process in
 * the midst of drawing. Frames that a test steps through can be counted at once, while those that
 * the host draws by itself are waited for with a time limit.
 */
#include "graphics/GraphicsDevice.h"
#include "graphics/MediaCodecWindow.h"
#include "graphics/Texture.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "scene/Dirty.h"
#include "testing/TestWindow.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"
#include "view/FxView.h"

#include <GLES2/gl2.h>
#include <gmock/gmock.h>
#include <unistd.h>

namespace morvik::fx {
namespace {

class WindowsTest : public ::testing::Test {
protected:
    Ref<FxView> AddView(const test::TestWindow& window, const Color& color) {
        const Ref<FxView> view = host.AddView(window);
        // The host already has the view, so its colour is changed under the lock.
        AutoHostLock lock;
        view->SetClearColor(color);
        return view;
    }

    test::RunningHost host{test::RunningHost::Graphics::Real};
    test::TestWindow small{8, 6};
    test::TestWindow large{20, 10};
};

TEST_F(WindowsTest, everyViewIsDrawnIntoItsOwnWindowOnceAFrame) {
    const auto red = AddView(small, {1, 0, 0, 1});
    const auto blue = AddView(large, {0, 0, 1, 1});
    const auto withoutSurface = FxView::CreateInstance();
    host.Step(0);
    // Taken after a first step, so that frames drawn while the views were added do not count.
    const int64_t before = large.Screen().FrameCount();

    host.Step(0.1f, 3);

    EXPECT_EQ(large.Screen().FrameCount() - before, 3);
    // These are the last pixels of each window, 8 by 6 and 20 by 10, as red, green, blue and
    // alpha. Drawing the large window with the size of the small one would leave its corner
    // unpainted.
    EXPECT_EQ(small.PixelAt(7, 5), 0xff0000ffu);
    EXPECT_EQ(large.PixelAt(19, 9), 0x0000ffffu);
}

TEST_F(WindowsTest, aQueryLeavesTheDeviceOnTheWindowThatWasDrawnLast) {
    const auto red = AddView(small, {1, 0, 0, 1});
    const auto blue = AddView(large, {0, 0, 1, 1});
    host.Step(0);

    const auto picture = host->CaptureBackBuffer();

    ASSERT_TRUE(picture);
    // The width tells the windows apart: 20 is the large one, which was added and drawn last.
    EXPECT_EQ(picture->Width.Value(), 20);
    EXPECT_THAT(std::span(picture->Pixels.Value().Pointer(), 4), testing::ElementsAre(0, 0, 255, 255));
}

TEST_F(WindowsTest, theDeviceFollowsAViewThatGrowsInTheSameViewport) {
    const auto view = host.AddView(small);
    ViewSurface surface = view->GetSurface();
    // Only the view size doubles, from 8 by 6 to 16 by 12. The viewport stays, so a device that
    // looked for changes there alone would keep its old size.
    surface.viewSize = {16, 12};

    view->SetSurface(surface);
    host.Step(0);

    AutoHostLock lock;
    EXPECT_EQ(host->GetGraphicsDevice()->GetSize(), surface.viewSize);
}

TEST_F(WindowsTest, aWindowHasTheColoursOfItsViewsFormat) {
    const auto view = AddView(small, {30 / 255.0f, 60 / 255.0f, 221 / 255.0f, 1});
    ViewSurface surface = view->GetSurface();
    // RGB565 keeps 5, 6 and 5 bits and widens them by repeating the top ones: 30 becomes 4 of 31
    // and reads 0x21, 60 becomes 15 of 63 and reads 0x3c, 221 becomes 27 of 31 and reads 0xde.
    // RGB888 keeps all three as they are: 0x1e, 0x3c, 0xdd.
    for (const auto& [format, pixel] :
         {std::pair{tilano::DeviceFormat::RGB565, 0x213cdeffu}, {tilano::DeviceFormat::RGB888, 0x1e3cddffu}}) {
        surface.format = format;
        view->SetSurface(surface);
        host.Step(0);
        EXPECT_EQ(small.PixelAt(0, 0), pixel);
    }
}

TEST_F(WindowsTest, aSurfaceGoesAndComesBack) {
    const auto view = AddView(small, {0, 1, 0, 1});
    const ViewSurface surface = view->GetSurface();
    view->ReleaseSurface();
    const int64_t before = small.Screen().FrameCount();
    // Time passes while the view has nothing to draw into, and the window must get no frame from
    // it.
    host.Step(0.1f);
    EXPECT_EQ(small.Screen().FrameCount(), before);

    view->SetSurface(surface);
    host.Step(0.1f);

    EXPECT_EQ(small.PixelAt(0, 0), 0x00ff00ffu);
    const auto picture = host->CaptureBackBuffer();
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Width.Value(), 8);
}

TEST_F(WindowsTest, onlyFramesThatUpdateMoveAFilmsTimeOn) {
    const auto film = MakeRef<tilano::MediaCodecWindow>(small.Window(), /*ownsWindow=*/false);
    const auto view = FxView::CreateInstance();
    view->SetSurface({film, tilano::DeviceFormat::RGBA8888, {8, 6}, {8, 6}});
    host.Step(0);
    // Two steps of a quarter of a second bring the film to 0.5 s, the 500,000,000 ns expected
    // below.
    host.Step(0.25f, 2);
    const int64_t frames = small.Screen().FrameCount();

    // Draws one more frame without a step, which must carry the same time as the one before it.
    host->RenderFrameOnly();

    ASSERT_TRUE(small.Screen().WaitForFrames(frames + 1, std::chrono::seconds(20)));
    EXPECT_EQ(small.Screen().Newest().timeNs, 500'000'000);
}

TEST_F(WindowsTest, aViewAtRestDrawsItsNewClearColour) {
    const auto view = AddView(small, {1, 0, 0, 1});
    host->ResumeRendering();
    // Goes on until nothing is left to redraw. Only then can a further frame be put down to the
    // new colour alone.
    while (tilano::Dirty::IsDirty()) {
        host.Settle();
    }
    host.Settle();
    const int64_t before = small.Screen().FrameCount();

    CallAndWait(Rule::HostLock, [&] { view->SetClearColor({0, 0, 1, 1}); });

    ASSERT_TRUE(small.Screen().WaitForFrames(before + 1, std::chrono::seconds(20)));
    EXPECT_EQ(small.PixelAt(0, 0), 0x0000ffffu);
}

TEST(WindowSettings, aViewIsDrawnWithFewerSamplesWhereTheDriverHasNotAllThatAreSet) {
    // Set before the host starts and far above what drivers offer, so that the host has to settle
    // for fewer samples.
    const test::SettingsFile settings("<EnableMSAA>1000</EnableMSAA>");
    const test::RunningHost host(test::RunningHost::Graphics::Real);
    const test::TestWindow window(8, 6);
    const Ref<FxView> view = host.AddView(window);

    EXPECT_EQ(window.Screen().FrameCount(), 1);
    GLint samples = 0;
    // GL answers only for the context that is current on the calling thread, hence the render
    // thread.
    CallAndWait(Rule::RenderThread, [&] { glGetIntegerv(GL_SAMPLES, &samples); });
    // Zero would mean that multisampling was given up altogether instead of being reduced.
    EXPECT_GT(samples, 0);
}

// A red square that stands out of its scene, so that its size tells from where it is seen.
class Neighbours : public ::testing::Test {
protected:
    static constexpr int kWidth = 64;
    static constexpr int kHeight = 48;

    // What the view shows and answers.
    struct Answers {
        test::Picture frozen, snapshot;
        std::vector<bool> shown;
        bool freezes, captures;
    };

    Neighbours() {
        const auto root = test::AddTimeline(nullptr, u"Root");
        const auto clipNode = test::AddControl<FxTimelineControl>(root, u"Clip");
        clipNode->Dimensions = SizeI{kWidth, kHeight};
        // The square spans x from 24 to 40 in its own plane. Brought forward by 40 it is seen
        // larger, so pixel 20 is red too, but only if the scene is seen as in a window of 64 by 48
        // and not as in the neighbour's of 200 by 50.
        test::AddSprite(*clipNode, {24, 16, 40, 32}, test::colors::kRed)->Position.SetZ(40);
        scene = files.Load(*root);
        clip = scene->GetDescendant<FxTimelineControl>(u"Clip");
    }

    // Transparent when none is taken.
    test::Picture Snapshot() {
        bool taken = false;
        const Ref<tilano::Texture> snapshot = clip->GetSnapshot({}, 1)->Get(taken, 20'000);
        std::vector<uint8_t> rows(kWidth * kHeight * 4);
        // A picture of another size is not copied, since rows.size() bytes, 64 * 48 * 4 = 12288,
        // might reach past its end. The rows then stay zero and the comparison fails.
        if (snapshot && snapshot->GetDimensions() == SizeI{kWidth, kHeight}) {
            rows.assign(snapshot->Pixels.Value().Pointer(), snapshot->Pixels.Value().Pointer() + rows.size());
        }
        return test::Picture::FromTopRow(kWidth, kHeight, rows);
    }

    // Puts the same questions to the clip each time, so that the answers with a neighbour can be
    // compared with those without one. It thaws the clip before it returns, which lets the next
    // call start from the same state.
    Answers Ask() {
        std::vector<bool> shown;
        clip->SetVisibilityFuture(false, {}, {});
        // Hidden and shown again before any frame is drawn, and the callback must hear true just
        // once.
        clip->SetVisibilityFuture(true, {}, [&](bool isShown) { shown.push_back(isShown); });
        clip->Freeze(1);
        host.Step(0, 3);
        // The three steps must already have brought the freeze frame, so this hardly waits.
        const bool freezes = clip->WaitForFreeze(1);
        const test::Picture frozen = window.Newest();
        clip->Thaw(/*keepResources=*/false);

        // Braced initialisers are evaluated in order, so the snapshot is drawn before the back
        // buffer is captured and could disturb it.
        return {.frozen = frozen,
                .snapshot = Snapshot(),
                .shown = shown,
                .freezes = freezes,
                .captures = host->CaptureBackBuffer() != nullptr};
    }

    test::RunningHost host{test::RunningHost::Graphics::Real};
    test::SceneFolder files;
    test::TestWindow window{kWidth, kHeight};
    test::TestWindow otherWindow{200, 50};
    Ref<FxScene> scene;
    Ref<FxTimelineControl> clip;
};

TEST_F(Neighbours, whatAViewShowsAndAnswersDependsOnItAlone) {
    const auto setSurface = [](const Ref<tilano::WindowHandle>& surface, const SizeI& size) {
        return [=](FxView& view) { view.SetSurface({surface, tilano::DeviceFormat::RGBA8888, size, size}); };
    };
    const auto sameWindow = MakeRef<tilano::SurfaceWindow>(otherWindow.Window(), /*ownsWindow=*/false);
    // A surface without a native window: what is drawn to it can be seen nowhere, whatever size it
    // claims.
    const auto noWindow = MakeRef<tilano::SurfaceWindow>(nullptr);
    struct Case {
        const char* what;
        std::function<void(FxView&)> change;
    };
    Ref<FxView> view = host.AddView(window);
    view->AddChild(scene);
    // The measure for all that follows, taken while the view is the only one.
    const Answers alone = Ask();
    EXPECT_EQ(alone.shown, std::vector{true});
    EXPECT_TRUE(alone.freezes && alone.captures);
    EXPECT_TRUE(alone.frozen.Shows(20, 24, test::colors::kRed)) << "it is near the eye";
    EXPECT_TRUE(alone.snapshot.Shows(20, 24, test::colors::kRed));

    for (const auto& [what, change] :
         std::initializer_list<Case>{{"another size", [](FxView&) {}},
                                     {"a pause", &FxView::PauseRendering},
                                     {"no surface any more", &FxView::ReleaseSurface},
                                     {"a surface of nothing", setSurface(noWindow, {0, 0})},
                                     {"a surface without height", setSurface(sameWindow, {200, 0})},
                                     {"a surface that shows nowhere", setSurface(noWindow, {200, 50})},
                                     {"its end", &FxView::Dispose}}) {
        for (const bool comesFirst : {false, true}) {
            SCOPED_TRACE(std::string(what) + (comesFirst ? ", before it" : ", after it"));
            const auto other = host.AddView(otherWindow);
            if (comesFirst) {
                // To come after its neighbour, the view is let go and made anew. The scene is
                // taken out first so that it can move to the new view.
                view->RemoveScene(*scene);
                // A plain assignment would release the old view only after the new one had been
                // given the same window.
                view = nullptr;
                view = host.AddView(window);
                view->AddChild(scene);
            }
            // The neighbour starts with a usable surface and loses it only now, so the host has to
            // cope with the change and not just with a view that never had one.
            change(*other);
            const Answers answers = Ask();
            EXPECT_TRUE(answers.frozen.Matches(alone.frozen));
            EXPECT_TRUE(answers.snapshot.Matches(alone.snapshot));
            EXPECT_EQ(answers.shown, alone.shown);
            EXPECT_TRUE(answers.freezes);
            EXPECT_TRUE(answers.captures);
        }
    }
}

TEST_F(Neighbours, aViewWithoutASurfaceStandsStillAndIsPicturedAsItWasSeen) {
    const Ref<FxView> view = host.AddView(window);
    view->AddChild(scene);
    clip->PlayMarker(u"Loop", tilano::PlaybackMode::Loop, 1, true, 0, tilano::Interpolate::NoEasing);
    host.Step(0.1f, 2);
    const test::Picture seen = Snapshot();
    const RealFloat frame = clip->GetFrame();
    const Ref<FxView> other = host.AddView(otherWindow);
    view->ReleaseSurface();

    // These steps would move the loop on by 0.2 s if the view still followed time.
    host.Step(0.1f, 2);

    // Compared exactly, since the clip must not have moved at all.
    EXPECT_EQ(clip->GetFrame(), frame);
    EXPECT_TRUE(Snapshot().Matches(seen));
}

TEST_F(Neighbours, aSceneThatNoViewHasShownIsPicturedWithEverythingInItsPlace) {
    const Ref<FxView> other = host.AddView(otherWindow);
    CallAndWait(Rule::HostLock, [&] {
        const Ref<tilano::Timeline> fading = test::MakeScene(kWidth, kHeight, clip->GetNode());
        test::AddSprite(*fading, {0, 0, 8, 8}, test::colors::kRed);
        test::AddSprite(*fading, {0, 0, 8, 8}, test::colors::kWhite);
        fading->Opacity = 0.5f;
        // Red lies in front of white. Faded as one, only red is left, at half strength:
        // 0x80000080. Faded one by one, white would shine through and give 0xc04040c0.
        fading->SetFadesAsOne(true);
    });
    const test::Picture picture = Snapshot();
    EXPECT_TRUE(picture.Shows(32, 24, test::colors::kRed));
    EXPECT_TRUE(picture.Shows(4, 4, 0x80000080)) << "what fades as one hides what is behind it";
}

TEST_F(Neighbours, whatIsCapturedIsAWindowThatCanBeSeen) {
    const auto hide = [](FxView& view) {
        ViewSurface surface = view.GetSurface();
        surface.window = MakeRef<tilano::SurfaceWindow>(nullptr);
        view.SetSurface(surface);
    };
    const Ref<FxView> view = host.AddView(window);
    const Ref<FxView> other = host.AddView(otherWindow);
    // Hides the window that was drawn last, though its size stays as it was. The capture must then
    // come from the other view, which is 64 wide.
    hide(*other);
    host.Step(0);
    const Ref<tilano::Texture> captured = host->CaptureBackBuffer();
    ASSERT_TRUE(captured);
    EXPECT_EQ(captured->Width.Value(), kWidth);

    hide(*view);
    host.Step(0);
    EXPECT_FALSE(host->CaptureBackBuffer());
}

TEST_F(Neighbours, picturesComeWhileNoViewIsShown) {
    const Ref<FxView> view = host.AddView(window);
    view->AddChild(scene);
    const Ref<FxView> other = host.AddView(otherWindow);
    view->PauseRendering();
    other->PauseRendering();

    clip->Freeze(1);
    EXPECT_TRUE(clip->WaitForFreeze(20'000));

    Ref<tilano::Texture> captured;
    ManualResetEvent done;
    Post(Rule::Timeline, [&] {
        // The snapshot is 64 wide and drawn apart from the windows. The capture that is posted
        // behind it must still find the window of 200 and not the snapshot.
        clip->GetSnapshot({}, 1);  // in the same frame
        PostLater(Rule::RenderDispatcher, [&] {
            captured = host->CaptureBackBuffer();
            done.Signal();
        });
    });
    ASSERT_TRUE(done.Wait(20'000));
    ASSERT_TRUE(captured);
    EXPECT_EQ(captured->Width.Value(), 200) << "that of the window that was drawn last";
}

TEST_F(Neighbours, aFreezeFrameComesEvenIfTheLastViewIsPausedFirst) {
    const Ref<FxView> view = host.AddView(window);
    view->AddChild(scene);
    {
        // No frame can start while this is held, so the pause is already queued when the freeze
        // would be drawn. The freeze frame must come all the same.
        const AutoHostLock noFrameBetween;
        clip->Freeze(1);
        PostLater(Rule::Timeline, [view] { view->PauseRendering(); });
    }
    EXPECT_TRUE(clip->WaitForFreeze(20'000));
}

TEST_F(Neighbours, aSnapshotThatWaitsForTheFirstSurfaceComesEvenIfItsViewIsPaused) {
    const Ref<FxView> view = FxView::CreateInstance();
    view->PauseRendering();
    // Asked for before any view has a surface, so it stays pending until the one below is set.
    const auto snapshot = clip->GetSnapshot({}, 1);

    const auto surface = MakeRef<tilano::SurfaceWindow>(window.Window(), /*ownsWindow=*/false);
    view->SetSurface({surface, tilano::DeviceFormat::RGBA8888, {kWidth, kHeight}, {kWidth, kHeight}});

    bool isTaken = false;
    EXPECT_TRUE(snapshot->Get(isTaken, 20'000));
}

TEST_F(Neighbours, aFilmIsDrawnAlikeWhateverIsDrawnBetweenItsSteps) {
    const auto other = host.AddView(otherWindow);
    const auto drawFilm = [&](const std::function<void()>& between) {
        const auto root = test::MakeScene(kWidth, kHeight);
        const Ref<tilano::Timeline> reduced = test::MakeScene(kWidth, kHeight, root);
        const Ref<tilano::Timeline> fading = test::MakeScene(kWidth, kHeight, reduced);
        test::AddSprite(*fading, {0, 0, kWidth, kHeight}, test::MakeTexture(kWidth, kHeight, [](int x, int) {
            // For x from 0 to 3 this gives 0, 1, 1, 0, so the columns repeat as red, white, white,
            // red.
            return (x + 1) % 4 / 2 ? test::colors::kWhite : test::colors::kRed;
        }));
        // At a quarter of the size one pixel covers four columns, and the shift by half a pixel
        // moves it across the pattern. A change in how the group is sampled therefore shows in its
        // colours.
        reduced->Scale = {0.25f, 0.25f, 1};
        reduced->Position = {0.5f, 0, 0};
        fading->Opacity = 0.5f;
        const Ref<FxScene> film = files.Load(*root);
        const Ref<FxView> view = host.AddView(window);
        CallAndWait(Rule::HostLock, [&] {
            view->SetFollowsStepsOnly(true);
            // The first child of the first child is the loaded counterpart of fading. The flag is
            // set on the film that is shown, not on the nodes it was built from.
            static_cast<tilano::Timeline&>(*film->GetNode()->GetChildren()[0]->GetChildren()[0]).SetFadesAsOne(true);
        });
        view->AddChild(film);
        std::vector<test::Picture> frames;
        for (int frame = 0; frame < 4; ++frame) {
            host.Step(0.1f);
            frames.push_back(window.Newest());
            // Comes after the picture is taken, so whatever it draws can show only in the next
            // frame.
            between();
        }
        return frames;
    };
    const std::vector<test::Picture> undisturbed = drawFilm([] {});
    const std::vector<test::Picture> frames = drawFilm([&] {
        host->RenderFrameOnly();
        host.Settle();
    });
    for (size_t frame = 0; frame < frames.size(); ++frame) {
        EXPECT_TRUE(frames[frame].Matches(undisturbed[frame])) << frame;
    }
}

// Has the driver compile a program that it has not seen yet, after every frame.
void KeepTheCompilerBusy(int round = 0) {
    const GLuint program = glCreateProgram();
    // The round becomes part of the source, as in gl_FragCoord.x * 3.0 for round 3, so no two
    // rounds compile the same text.
    const std::string color =
        "void main() { gl_FragColor = vec4(sin(gl_FragCoord.x * " + std::to_string(round) + ".0)); }";
    for (const auto& [kind, source] :
         {std::pair{GL_VERTEX_SHADER, "void main() { gl_Position = vec4(0, 0, 0, 1); gl_PointSize = 4.0; }"},
          {GL_FRAGMENT_SHADER, color.c_str()}}) {
        const GLuint shader = glCreateShader(kind);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    glUseProgram(program);
    // A driver may put off part of its work until a program is first used, so one point is drawn
    // with it.
    glDrawArrays(GL_POINTS, 0, 1);
    // Posts itself again without end, so that compiling is likely to be under way when the process
    // exits.
    PostLater(Rule::RenderDispatcher, [round] { KeepTheCompilerBusy(round + 1); });
}

// The driver is torn down as the process exits, whatever other threads are doing.
TEST(WindowsDeathTest, theJvmExitsCleanlyWhileFramesAreDrawn) {
    // This style starts the test program afresh for the child. A mere fork would carry over only
    // the calling thread.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto exitWhileDrawing = [] {
        // Mesa could otherwise take finished programs from its disk cache on later attempts and
        // compile nothing.
        setenv("MESA_SHADER_CACHE_DISABLE", "true", /*overwrite=*/1);
        // EXPECT_EXIT matches only what is written to stderr, so stdout is sent there too.
        dup2(STDERR_FILENO, STDOUT_FILENO);  // where the JVM reports a crash, which need not change the exit code
        jni::VM::Set(test::StartJvm());
        test::RunningHost host(test::RunningHost::Graphics::Real);
        test::TestWindow window(64, 48);
        const auto view = host.AddView(window);
        host->SetUnlockFramerate(true);
        host->ResumeRendering();
        host->SetRenderOnDemand(FxHost::RenderOnDemandState::Off);
        Post(Rule::RenderDispatcher, [] { KeepTheCompilerBusy(); });
        // Exits while frames are still being drawn. The code is 0 only if five of them came in
        // time, so a run that drew nothing does not pass.
        jni::SystemExit(window.Screen().WaitForFrames(5, std::chrono::seconds(20)) ? 0 : 1);
    };
    // Whether the exit meets a compile is a matter of timing, so it is tried several times.
    for (int attempt = 0; attempt < 8; ++attempt) {
        EXPECT_EXIT(exitWhileDrawing(), testing::ExitedWithCode(0), testing::Not(testing::HasSubstr("fatal error")));
    }
}

}
}
