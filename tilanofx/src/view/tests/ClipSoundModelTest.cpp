/*
 * Makes random calls on a running host and compares, frame by frame, what the speakers received
 * from each clip with the time its timeline shows. DoSomething makes one call and writes it into
 * the story; DrawFrameAndListen draws, listens and lets each Watched judge its own clip. The music
 * in the second view is the control: it must be heard in every checked frame and gain no break,
 * except across a pause of the whole host. A failure prints the story, which opens with the seed.
 */
#include "drawables/SpriteTextureLocation.h"
#include "media/Media.h"
#include "scene/Dirty.h"
#include "testing/engine/Clips.h"
#include "testing/fx/ControlScenes.h"
#include "testing/fx/Speakers.h"

#include "host/FxHost.h"

#include <random>

// A clip is heard exactly while its picture's time goes on. Random calls, with clips in every place that a scene has.
// To try others than usual: --gtest_random_seed=N.
namespace morvik::fx {
namespace {

using namespace tilano;
using test::Speakers;

// Where each clip lies in its timeline.
constexpr int kFirstFrame = 20;
// With the first frame at 20, a clip covers frames 20 to 79, so calls that pick a start from 0 to
// 98 land before, inside and behind it.
constexpr RealFloat kClipFrames = 60;

// The frame that its children are to show, also while it is hidden.
RealFloat FrameOf(const Timeline& timeline) {
    const auto* parent = tilano_cast<Timeline>(timeline.GetParent());
    // A synchronous timeline follows its parent: with the parent at 50 and an InFrame of 20 it
    // shows 30. The climb ends at the first timeline that has a clock of its own or no parent.
    return parent && timeline.Synchronous.Value() ? FrameOf(*parent) - timeline.InFrame.Value() : timeline.GetFrame();
}

// Asks about the timelines above only, not about the node's own visibility. A single one that is
// hidden, fully transparent or frozen hides all below it.
bool IsSeen(const Node& node) {
    const auto* parent = tilano_cast<Timeline>(node.GetParent());
    return !parent ||
           (parent->Visible.Value() && parent->Opacity.Value() > 0 && !parent->IsFrozen() && IsSeen(*parent));
}

// A clip, and what its time and its sound have lately done.
struct Watched {
    enum class Motion { Stands, GoesOn, GoesBack, Jumps };

    std::string name;
    Ref<Media> clip;
    RealFloat frame = -1;            // since its first
    std::optional<RealFloat> sound;  // the time that is heard
    Motion motion = Motion::Jumps;
    int steady = 0;            // for how many frames it has moved like that
    bool wasSeenHere = false;  // since its time last jumped: a clip that is hidden begins no sound

    // After the next frame. Tells what was wrong until then, unless the clip's time has just changed its ways: sound
    // may begin a frame early.
    std::string Look(const std::optional<RealFloat>& newSound) {
        // The state before this frame. It is what gets judged, one frame late, once the new frame
        // has shown that the motion went on unchanged.
        const Watched last = *this;
        frame = FrameOf(*clip->FindParentTimeline()) - clip->InFrame.Value();
        sound = newSound;
        motion = MotionBy(frame - last.frame);
        steady = motion == last.motion ? last.steady + 1 : 0;
        const bool isInside = frame >= 0 && frame < kClipFrames;
        // Once the clip has been seen inside its frames this stays true while it is hidden, until
        // its time jumps or leaves the clip.
        wasSeenHere = isInside && ((last.wasSeenHere && motion != Motion::Jumps) || IsSeen(*clip));
        // A change of motion sets steady to 0, so judging starts with the third repeat after it,
        // and then concerns the second.
        return steady < 3 ? "" : last.FindFault();
    }

    static Motion MotionBy(RealFloat step) {
        constexpr RealFloat kLongestStep = 6;  // a frame of 33 ms, in which clips were opened
        // Size is asked before direction: a step of -50, as when a round starts over, is a jump,
        // while -2 is going back. Exactly 6 still goes on.
        return step == 0                       ? Motion::Stands
               : std::abs(step) > kLongestStep ? Motion::Jumps
               : step > 0                      ? Motion::GoesOn
                                               : Motion::GoesBack;
    }

    std::string FindFault() const {
        constexpr RealFloat kInStep = 0.1f;  // seconds; it may take a second to do better
        constexpr RealFloat kLastFrames = 3;
        const RealFloat time = frame / test::kFramesPerSecond;
        const std::string where = "\n" + name + ", at " + std::to_string(time) + " s: ";
        const bool goesOn = motion == Motion::GoesOn && frame >= 0 && frame < kClipFrames;
        // Time that stands, runs backwards, jumps or lies outside the clip must be silent.
        if (!goesOn) {
            return sound ? where + "it is heard" : "";
        }
        // Beyond frame 57 of 60, and for a clip not seen since its last jump, sound and silence
        // both pass.
        if (frame > kClipFrames - kLastFrames || !wasSeenHere) {
            return "";
        }
        if (!sound) {
            return where + "it is silent";
        }
        // With the picture at 1 s, sound from about 0.9 to 1.1 s is in step.
        return std::abs(*sound - time) > kInStep ? where + "it is heard at " + std::to_string(*sound) + " s" : "";
    }
};

// What keeps clips from playing, for a while.
struct Hindrance {
    std::string what;
    std::function<void()> begin;
    std::function<void()> end;
    // DoSomething flips this and calls begin or end to match, so the two alternate.
    bool isOn = false;
};

// Two clips go by the scene's clock, one of them on a page that follows it, and two by clocks of their own, one inside
// the other. Another view plays music.
class ClipSoundModel : public test::DrawingJvmTest {
protected:
    ClipSoundModel() {
        Speakers::SlowDown(40);
        host->SetTargetFPS(1000);
        const Ref<Timeline> root = test::AddTimeline(nullptr, u"scene");
        root->Dimensions = {64, 48};
        // The inner call runs first and makes the card, which becomes the parent of the inner
        // timeline.
        test::AddControl<FxTimelineControl>(test::AddControl<FxTimelineControl>(root, u"card"), u"inner");
        scene = Show(*view, *root);
        // AddClips relies on this order: scene, card, inner.
        controls = {scene, scene->GetDescendant<FxTimelineControl>(u"card"),
                    scene->GetDescendant<FxTimelineControl>(u"inner")};
        musicScene = Show(*musicView, *test::AddTimeline(nullptr, u"music"));
        // The scene is already in a view, so its tree is changed under the host lock.
        CallAndWait(Rule::HostLock, [this] { AddClips(); });
        AddHindrances();
        Play(*musicScene, 0, kMusicFrames, PlaybackMode::Once, 0);
        host->ResumeRendering();
    }

    Ref<FxScene> Show(FxView& on, Timeline& root) {
        const Ref<FxScene> shown = files.Load(root);
        on.AddScene(*shown);
        return shown;
    }

    void AddClips() {
        const Ref<Timeline> page = test::AddTimeline(scene->GetTimeline(), u"page");
        page->InFrame = 0;
        for (const auto& [name, timeline, path] : {std::tuple("the scene's film", controls[0]->GetTimeline(), film),
                                                   {"the page's film", page, film},
                                                   {"the card's song", controls[1]->GetTimeline(), song},
                                                   {"the inner film", controls[2]->GetTimeline(), film}}) {
            watched.push_back({name, AddClip(*timeline, path, kClipFrames)});
            watched.back().clip->InFrame = kFirstFrame;
            // Nothing else here refers to the sprite, so the location is told to hold it.
            watched.back().clip->BindToTexture(MakeRef<SpriteTextureLocation>(MakeRef<Sprite>(), /*holdNode=*/true));
        }
        music = AddClip(*musicScene->GetTimeline(), song, kMusicFrames);
        music->SetRound({.start = 0, .duration = 3});
    }

    static Ref<Media> AddClip(Timeline& timeline, const std::filesystem::path& path, RealFloat frames) {
        const auto clip = test::AddNode<Media>(&timeline, u"clip");
        clip->SetPath(path.native());
        clip->InFrame = 0;
        clip->Duration = clip->MediaDuration = frames;
        clip->FramesPerSecond = test::kFramesPerSecond;
        return clip;
    }

    void AddHindrances() {
        hindrances.push_back(
            {"the view pauses", [=, this] { view->PauseRendering(); }, [=, this] { view->ResumeRendering(); }});
        // Four for each of the three controls, which with the view's pause makes 13. The lambdas
        // copy the Ref, as they run long after this loop is over.
        for (const auto& control : controls) {
            const std::string name = control->GetTimeline()->Name.Value().ToStdString();
            const auto setOpacity = [control](RealFloat opacity) {
                CallAndWait(Rule::HostLock, [=] { control->GetTimeline()->Opacity = opacity; });
                // The opacity is written to the node itself and not through the control, so the
                // test marks the change.
                Dirty::SetDirty();
            };
            hindrances.push_back({name + " stops", [=] { control->Stop(); }, [=] { control->Continue(); }});
            hindrances.push_back({name + " is frozen", [=] { control->Freeze(1); }, [=] { control->Thaw(true); }});
            hindrances.push_back(
                {name + " is hidden", [=] { control->SetVisibility(false); }, [=] { control->SetVisibility(true); }});
            hindrances.push_back({name + " fades out", [=] { setOpacity(0); }, [=] { setOpacity(1); }});
        }
    }

    static void Play(FxTimelineControl& control, int start, int end, int mode, int delay) {
        control.PlayFrames(static_cast<RealFloat>(start), static_cast<RealFloat>(end),
                           static_cast<PlaybackMode::Enum>(mode), 1, false, static_cast<RealFloat>(delay),
                           Interpolate::NoEasing);
    }

    // Gives 0 to end - 1, so end must be at least 1.
    int Pick(int end) { return std::uniform_int_distribution(0, end - 1)(random); }
    template <class T>
    T& PickFrom(std::vector<T>& all) {
        return all[Pick(static_cast<int>(all.size()))];
    }
    void Tell(const std::string& what) { story += what + '\n'; }

    void DoSomething();
    void PauseHost();
    void DrawFrameAndListen();

    static constexpr int kMusicFrames = 100'000;

    const Speakers speakers;
    // Must stand before film and song, whose initializers write into it.
    test::TemporaryFolder folder;
    const std::filesystem::path film =
        test::ClipRecipe{.frames = 90, .sound = test::Tone(440, 3)}.Make(folder / "film.mp4");
    const std::filesystem::path song =
        test::ClipRecipe{.frames = 0, .sound = test::Tone(220, 3)}.Make(folder / "song.mp3");
    test::SceneFolder files;
    Ref<FxView> view = host.AddView();
    Ref<FxView> musicView = host.AddView();
    Ref<FxScene> scene;
    Ref<FxScene> musicScene;
    std::vector<Ref<FxTimelineControl>> controls;
    std::vector<Watched> watched;
    std::vector<Hindrance> hindrances;
    Ref<Media> music;
    std::optional<int> musicBreaks;  // nothing before it plays

    std::mt19937 random;
    std::string story;
};

void ClipSoundModel::DoSomething() {
    constexpr int kLast = 99;
    // The call may change any clip's motion, so each must prove steady again before it is judged.
    for (Watched& each : watched) {
        each.steady = 0;
    }
    // One that is on ends whenever it is picked; one that is off begins one time in five.
    // Otherwise an ordinary call follows.
    if (Hindrance& hindrance = PickFrom(hindrances); hindrance.isOn || Pick(5) == 0) {
        hindrance.isOn = !hindrance.isOn;
        Tell(hindrance.what + (hindrance.isOn ? "" : " no longer"));
        (hindrance.isOn ? hindrance.begin : hindrance.end)();
        return;
    }
    FxTimelineControl& control = *PickFrom(controls);
    const std::string name = control.GetTimeline()->Name.Value().ToStdString();
    const int start = Pick(kLast);
    // One case in eight pauses the host, one sets a frame, and the other six play.
    switch (Pick(8)) {
        case 0:
            Tell("the host pauses");
            PauseHost();
            break;
        case 1:
            Tell(name + " goes to " + std::to_string(start));
            control.SetFrame(static_cast<RealFloat>(start));
            break;
        default: {
            // Serves both as PlaybackMode and as index into the words below, so those must keep
            // the order of the enum.
            const int mode = Pick(3);
            // The first factor is 0 or 1, so at least half of the plays start without delay; the
            // others wait up to 19.
            const int delay = Pick(2) * Pick(20);
            Tell(name + " plays from " + std::to_string(start) +
                 std::array{" once", " in rounds", " to and fro"}[mode] + ", after " + std::to_string(delay));
            Play(control, start, kLast, mode, delay);
        }
    }
}

void ClipSoundModel::PauseHost() {
    host->PauseRendering();
    test::RunningHost::Settle();
    // Not even the music may be heard now. EXPECT, unlike ASSERT, goes on after a failure, so
    // rendering is resumed all the same.
    EXPECT_EQ(Speakers::Listen(), 0) << story;
    Speakers::Pass(700);
    host->ResumeRendering();
    Speakers::DrawFrame();
    // The pause may break the music, so the old count is dropped and the next one becomes the new
    // base.
    musicBreaks.reset();
}

void ClipSoundModel::DrawFrameAndListen() {
    Speakers::DrawFrame();
    auto heard = Speakers::ListenToEach();
    std::string faults;
    // Look reads the scene's nodes and so needs the host lock. The assertions stay outside, since
    // inside the lambda ASSERT would leave only the lambda.
    CallAndWait(Rule::HostLock, [&] {
        for (Watched& each : watched) {
            const auto sound = heard.find(each.clip.get());
            faults += each.Look(sound == heard.end() ? std::nullopt : std::optional(sound->second.time));
        }
    });
    ASSERT_EQ(faults, "") << story;
    // Checked before the lookup below, because operator[] would quietly insert an empty entry for
    // music that is missing.
    ASSERT_TRUE(heard.contains(music.get())) << story;
    const int breaks = heard[music.get()].breaks;
    // Without an earlier count the value is compared with itself and passes.
    ASSERT_EQ(breaks, musicBreaks.value_or(breaks)) << "in the music, after\n" << story;
    musicBreaks = breaks;
}

TEST_F(ClipSoundModel, isWhatIsHeard) {
    constexpr int kCalls = 60;
    // Zero unless the flag is given, so ordinary runs repeat the same calls. Another standard
    // library may draw other numbers from the same seed.
    const int seed = GTEST_FLAG_GET(random_seed);
    random.seed(seed);
    Tell("seed " + std::to_string(seed));
    for (const auto& control : controls) {  // everything waits for a film's first picture, and for no other
        Play(*control, kFirstFrame, 99, PlaybackMode::Once, 0);
    }
    // These frames are drawn without any check, so the clips can get going first.
    Speakers::PlayFrames(5);
    for (int call = 0; call < kCalls && !HasFatalFailure(); ++call) {
        DoSomething();
        // Draws 1 to 12 frames, as the loop also runs for 0. After one or two frames no clip is
        // judged yet, so some calls pile up on each other before the next check of the clips.
        for (int frame = Pick(12); frame >= 0 && !HasFatalFailure(); --frame) {
            DrawFrameAndListen();
        }
    }
}

}
}
