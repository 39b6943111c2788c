// The whole way, with real codecs, a JVM and GL: from a clip to the screen, and from the screen to a film.

#include "drawables/SpriteTextureLocation.h"
#include "media/IAudioDevice.h"
#include "media/IMediaReader.h"
#include "media/Media.h"
#include "media/MediaFrameCapture.h"
#include "media/tests/Fakes.h"
#include "scene/Dirty.h"
#include "scene/timeline/Timeline.h"
#include "testing/CapturedTraces.h"
#include "testing/LogCapture.h"
#include "testing/ProcessCounts.h"
#include "testing/engine/Clips.h"
#include "testing/engine/Content.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/SceneFiles.h"
#include "testing/java/BridgeTest.h"
#include "testing/java/JavaPackage.h"

#include <gmock/gmock.h>

#include <future>

namespace morvik::tilano {
namespace {

using test::ClipRecipe;
using testing::DoubleNear;
using testing::ElementsAre;

constexpr int kFps = 30;
constexpr IMediaEncoder::EncoderSettings kSettings{64, 48, 500'000, 128'000, kFps};

// Each test makes its clips in the fixture's folder and plays them through nodes that share one
// slot. The clips' frames are coloured by their number, so drawing the slot's texture and reading
// one pixel tells which frame is on show.
struct Playback : test::BridgeTest {
    // With an encoder, the node waits for each picture: so its steps are exact.
    Ref<Media> AddClip(const std::filesystem::path& path, RealFloat frames, const Ref<IMediaEncoder>& encoder) {
        const auto media = test::AddNode<Media>(scene, u"Clip");
        media->SetPath(path.native());
        media->InFrame = 0;
        media->Duration = frames;
        media->MediaDuration = frames;
        media->FramesPerSecond = kFps;
        media->BindToTexture(slot);
        media->BindToEncoder(encoder);
        return media;
    }

    // Reads the middle, because a corner of the clips' pictures holds the white mark by which
    // other tests tell which way is up.
    int NumberOf(Texture& texture) {
        const test::Picture picture = engine.DrawTexture(texture);
        return test::FrameNumberOf(picture.At(picture.Width() / 2, picture.Height() / 2));
    }

    // Gives -1 as long as nothing has been put into the slot. Later the slot keeps its last
    // texture, so a test that must see a new one empties it first.
    int ShownAt(Media& media, RealFloat frame) {
        media.Update(engine.Device(), 0, frame, true);
        return slot->texture ? NumberOf(*slot->texture) : -1;
    }

    void PresentColor(uint32_t color) {
        // The colour is 0xRRGGBBAA. The lowest byte is not used, and alpha is set to 1.
        const auto channel = [=](int shift) { return static_cast<uint8_t>(color >> shift) / 255.0f; };
        engine.Device().ClearBuffers(GL_COLOR_BUFFER_BIT, {channel(24), channel(16), channel(8), 1});
        engine.Device().Present(1.0f / kFps);
    }

    // Comes before the slot and the scene, so that these are destroyed first and their textures go
    // while the engine is still there.
    test::GraphicsEngine engine;
    test::CapturedTraces traces;
    test::LogCapture log;
    test::JavaPackage folder;
    const Ref<Slot> slot = MakeRef<Slot>();
    const Ref<Timeline> scene = test::AddNode<Timeline>(nullptr, u"Scene");
    // Encodes nothing. Its presence alone makes a node wait for its exact picture.
    const Ref<IMediaEncoder> exact = MakeRef<FakeEncoder>();
};

TEST_F(Playback, everyStepShowsItsFrameAtAnySpeedAndRate) {
    struct Case {
        const char* name;
        int clipFps;
        RealFloat speed;
        std::string options = {};
    };
    // Times that are up to 6 ms late, as a camera's are.
    const std::string uneven =
        "-vf settb=1/90000,setpts=3000*N+135*mod(N\\,5) -fps_mode passthrough -enc_time_base 1/90000";
    constexpr RealFloat early = 0.3f;  // a picture that has nearly begun is nearer than the one before
    // In the uneven clip a frame lasts 3000 / 90000 = 1/30 s, and every fifth one is on time. The
    // others are late by 135 / 90000 = 1.5 ms up to four times that, and must still be shown at
    // their own step.
    for (const auto& [name, clipFps, speed, options] : {Case{"same.mp4", 30, 1},
                                                        {"uneven.mp4", 30, 1, uneven},
                                                        {"milliseconds.webm", 30, 1},
                                                        {"fast.mp4", 30, 2},
                                                        {"slow.mp4", 30, 0.5f},
                                                        {"sixty.mp4", 60, 1},
                                                        {"cinema.mp4", 24, 1}}) {
        SCOPED_TRACE(name);
        const auto media =
            AddClip(ClipRecipe{.frames = 120, .fps = clipFps, .options = options}.Make(folder / name), 40, exact);
        // The start is ten timeline frames into the clip, whatever the clip's own rate. With 40 *
        // speed frames to play, each clip lasts exactly as long as the node, and the 120 frames
        // are enough even for the fastest.
        media->MediaInFrame = 10;
        media->MediaDuration = 40 * speed;
        for (int step = 0; step < 40; ++step) {
            // For the clip at 24 a second, step 1 is 11 * 24 / 30 = 8.8. With 0.3 added this gives
            // 9.1, so frame 9 is expected, where cutting off alone would give 8.
            ASSERT_EQ(ShownAt(*media, step), static_cast<int>((10 + step * speed) * clipFps / kFps + early)) << step;
        }
        // Step 39 is the node's last, and showing it also stops the node.
        EXPECT_EQ(media->GetState(), Media::State::Stopped);
    }
}

TEST_F(Playback, aTimelinePlaysATurnedClipInASprite) {
    const auto media = AddClip(ClipRecipe{.rotation = 90}.Make(folder / "clip.mp4"), 30, exact);
    const auto sprite = test::AddNode<Sprite>(scene, u"Screen");
    // Upright the clip is 48 by 64, and the sprite has the same shape at three quarters of the
    // size.
    sprite->Size = {36, 48};
    media->BindToTexture(MakeRef<SpriteTextureLocation>(sprite, true));
    scene->TimelineInFrame = 0;
    scene->TimelineDuration = 100;

    for (int step = 0; step < 35; ++step) {
        const test::Picture picture = engine.DrawFrame(*scene, 1.0f / kFps);
        // The clip has frames 0 to 29. For the last five steps the sprite must keep frame 29 and
        // not go blank.
        ASSERT_EQ(test::FrameNumberOf(picture.At(18, 24)), std::min(step, 29));
        // A quarter turn moves the white mark from the upper left to the upper right corner, so
        // this fails if the rotation is lost.
        ASSERT_TRUE(picture.Shows(34, 2, 0xffffffff, 8));
    }
}

TEST_F(Playback, aJumpLandsOnItsFrameAlsoWhilePaused) {
    const auto clip = ClipRecipe{.frames = 90, .sound = test::Tone(440, 3)}.Make(folder / "clip.mp4");
    const auto media = AddClip(clip, 90, nullptr);
    EXPECT_EQ(ShownAt(*media, 0), 0);
    EXPECT_EQ(ShownAt(*media, 47), 47);
    EXPECT_EQ(ShownAt(*media, 57), 57) << "a short one, which is decoded through";
    // Going back even to a time between two frames shows the frame that has begun, here 13.
    EXPECT_EQ(ShownAt(*media, 13.3f), 13);

    media->Pause();
    // Two frames ahead is no jump, so the pause holds the picture. The two that follow are jumps,
    // and they change it although the node is still paused.
    EXPECT_EQ(ShownAt(*media, 15), 13);
    EXPECT_EQ(ShownAt(*media, 77.3f), 77);
    EXPECT_EQ(ShownAt(*media, 5), 5);
    EXPECT_THAT(traces.Texts(TraceLevel::Error), testing::IsEmpty());
}

TEST_F(Playback, onScreenAJumpReachesItsFrameAlsoWhereNothingMovesOnAndAtTheVeryEnd) {
    // Large pictures with key frames up to 90 frames apart make a jump slow, as reaching frame 89
    // can mean decoding nearly the whole clip. So the picture is often not ready in the first
    // update.
    const ClipRecipe recipe{.frames = 90, .options = "-vf scale=1920:1080 -g 90 -preset ultrafast"};
    const auto media = AddClip(recipe.Make(folder / "clip.mp4"), 90, nullptr);
    EXPECT_EQ(ShownAt(*media, 0), 0);
    engine.Host().isFrameExact = false;
    for (const int frame : {47, 13, 89, 20, 89, 75, 89}) {
        int shown = -1;
        // Acts like a screen that draws only when asked. If the node stops asking before its frame
        // is there, the loop ends and the expectation below fails.
        do {
            Dirty::ClearDirty();
            shown = ShownAt(*media, static_cast<RealFloat>(frame));
        } while (Dirty::IsDirty() && shown != frame);
        EXPECT_EQ(shown, frame);
    }
}

TEST_F(Playback, eightClipsThatStandKeepTheirThreadsAndFurtherOnesReplaceThem) {
    constexpr int kMostStanding = 8;
    const auto path = ClipRecipe{.frames = 90, .sound = test::Tone(440, 3)}.Make(folder / "clip.mp4");
    std::vector<Ref<Media>> clips;
    const auto load = [&](int count) {
        for (int i = 0; i < count; ++i) {
            clips.push_back(AddClip(path, 90, nullptr));
            EXPECT_TRUE(clips.back()->LoadForLater());
        }
        // The count is taken when all clips of this call are loaded, so it includes the threads
        // they keep while standing.
        return test::CountThreads();
    };
    const auto threads = test::CountThreads();
    const auto mostThreads = load(kMostStanding);
    // More than one thread for each clip must be there, or the clips would have to start them
    // first when they are played.
    EXPECT_GT(mostThreads, threads + kMostStanding) << "what stands is to go on at once";
    load(3);
    // The count must fall back to that of eight clips. It may take a moment, as threads end on
    // their own time.
    EXPECT_TRUE(test::ThreadsComeDownTo(mostThreads));
    for (const int frame : {3, 5, 80}) {
        // All eleven are played, including those that had to give up their threads, and each must
        // still reach its frame.
        for (const auto& clip : clips) {
            EXPECT_EQ(ShownAt(*clip, frame), frame);
        }
    }
}

TEST_F(Playback, aClipLoadedOnAWorkerShowsUprightAndOutlivesTheDevice) {
    for (const int rotation : {0, 90, 180, 270}) {
        SCOPED_TRACE(rotation);
        const auto clip = ClipRecipe{.frames = 2, .rotation = rotation}.Make(folder / "clip.mp4");
        const auto media = AddClip(clip, 2, nullptr);
        // Loads on a thread other than the one that draws. Waiting for the result keeps the load
        // and the update below from overlapping.
        ASSERT_TRUE(std::async(std::launch::async, [&] { return media->Load(); }).get());
        ShownAt(*media, 0);
        // The device is replaced after the picture was shown, and the texture must still be
        // drawable with the new one.
        engine.RestartDevice();

        const test::Picture picture = engine.DrawTexture(*slot->texture);
        // A quarter turn either way swaps the clip's 64 by 48.
        EXPECT_EQ(picture.Width(), rotation % 180 == 0 ? 64 : 48);
        // Follows the white mark around: upper left unturned, upper right at 90, lower right at
        // 180 and lower left at 270.
        const int x = rotation == 90 || rotation == 180 ? picture.Width() - 2 : 1;
        const int y = rotation >= 180 ? picture.Height() - 2 : 1;
        EXPECT_TRUE(picture.Shows(x, y, 0xffffffff, 8));
    }
}

TEST_F(Playback, aClipInsideAContentFilePlaysFromAPackageAndFromTheFileSystem) {
    ClipRecipe{}.Make(folder / "clip.mp4");
    const std::string bytes = folder.Read("clip.mp4");
    const auto clip = MakeRef<MediaClip>();
    clip->Data = Binary(bytes.data(), bytes.size());
    const auto file = folder.Write("clips.tln", test::ContentBytes([&](Serializer& out) { clip->Save(out); }));

    // First the file is named within the assets, then by its full path without any assets. In both
    // cases the film has to be found at its place inside the content file.
    for (const auto& [assets, path] : {std::pair(folder.assets, String(u"clips.tln")), {{}, file.native()}}) {
        const auto in = test::ReadContent(folder.Read("clips.tln"));
        in->SetAssetInfo(assets, path);
        ASSERT_TRUE(in->PushNode("Type") && clip->Load(*in));
        const auto media = AddClip("", 30, exact);
        media->SetMediaClip(clip);
        // Otherwise the picture from the first round could pass for that of the second.
        slot->texture.reset();
        EXPECT_EQ(ShownAt(*media, 12), 12);
    }
}

TEST_F(Playback, aFalseFileOrAMissingDeviceFailsTheLoad) {
    EXPECT_FALSE(AddClip(folder.Write("false.mp4", "text"), 30, nullptr)->Load());

    engine.StopDevice();
    // Pictures need a surface texture, which cannot be made without the device, so the load fails
    // as a whole. The sound file below needs none and loads.
    EXPECT_FALSE(AddClip(ClipRecipe{}.Make(folder / "clip.mp4"), 30, nullptr)->Load());
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "device is not ready\n"));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Unable to create surface texture\n"));
    const auto click = ClipRecipe{.frames = 0, .sound = test::Tone(440, 1)}.Make(folder / "click.wav");
    EXPECT_TRUE(AddClip(click, 30, nullptr)->Load()) << "it has no pictures";
}

TEST_F(Playback, aSingleFrameIsCapturedOrSaved) {
    const String clip = ClipRecipe{}.Make(folder / "clip 🎞.mp4").native();

    // At 30 frames a second, 0.5 s is frame 15, and 0.2 s below is frame 6. The name has a space
    // and a character outside the basic plane, so it also has to survive the change between
    // encodings.
    EXPECT_EQ(NumberOf(*CaptureMediaFrame(clip, 0.5f)), 15);
    ASSERT_TRUE(SaveMediaFrame(clip, 0.2f, (folder / "still.jpg").native()));
    EXPECT_THAT(test::ReadFrameNumbers(folder / "still.jpg"), ElementsAre(6));
    EXPECT_FALSE(CaptureMediaFrame(u"missing.mp4", 0));
}

TEST_F(Playback, aReaderSeeksAgainAlsoAfterItsEnd) {
    const auto clip = ClipRecipe{.sound = test::Tone(440, 1)}.Make(folder / "clip.mp4");
    const auto reader = IMediaReader::New();
    ASSERT_TRUE(reader->Open({.path = clip.native()}));
    const auto track = reader->GetTrack(MediaTrackType::Video);
    for (const int first : {28, 3, 15}) {
        RealFloat actual = -1;
        // Aims at the middle of a frame and expects the start of it back: for 28 the request is
        // 0.95 s and the answer 0.933 s.
        ASSERT_TRUE(reader->Seek((first + 0.5f) / kFps, &actual));
        EXPECT_NEAR(actual, static_cast<RealFloat>(first) / kFps, 0.001);
        ASSERT_EQ(track->GetStatus(), MediaStatus::Active);
        EXPECT_EQ(NumberOf(*track->Read()->GetTexture()), first);
        // Reads to the end on purpose, so the next seek starts from a track that has nothing more
        // to give.
        while (track->Read()) {
        }
    }
}

TEST_F(Playback, theAudioDeviceTakesASecondAheadAndNothingWhilePaused) {
    const auto song = ClipRecipe{.frames = 0, .sound = test::Tone(440, 1, 0)}.Make(folder / "song.wav");
    const auto reader = IMediaReader::New();
    // The song lasts one second, but more than that is pushed below and no frame is tested for
    // null. So the track has to begin again after each round.
    const IMediaPlayer::Round round{.start = 0, .duration = 1};
    ASSERT_TRUE(reader->Open({.path = song.native(), .round = round}) && reader->Seek(0, nullptr));
    const auto track = reader->GetTrack(MediaTrackType::Audio);
    const auto device = IAudioDevice::New();
    ASSERT_TRUE(device->Open(track));
    // Before Play the device reports itself full although it holds nothing, which keeps a feeder
    // from pushing into a device that stands still.
    EXPECT_TRUE(device->IsFull());

    device->Play();
    RealFloat pushed = 0;
    while (!device->IsFull()) {
        const Ref<IMediaFrame> frame = track->Read();
        pushed += frame->GetDuration();
        device->Push(frame);
    }
    EXPECT_GT(pushed, 1);
    // What is pushed but not yet heard is the stock. It may exceed one second only by the last
    // frame, for which 1.1 leaves room.
    EXPECT_LT(pushed - device->GetCurrentPosition(), 1.1);
    // Skipping half a second uses up that much of the stock, so there must be room again.
    device->Skip(0.5f);
    EXPECT_FALSE(device->IsFull());
}

TEST_F(Playback, anExportHasEveryFrameAndTheSoundOfItsClipsInStep) {
    const auto film = folder / "film.mp4";
    const auto encoder = IMediaEncoder::New();
    ASSERT_TRUE(encoder->Create(film.native(), kSettings));
    // From here on what is presented goes into the encoder's window, so each PresentColor makes
    // one frame of the film.
    ASSERT_TRUE(engine.Device().ResetWindow(encoder->GetWindow(0, 0)));
    const auto song = ClipRecipe{.frames = 0, .sound = test::Clicks({0.1, 1.95}, 3)}.Make(folder / "song.mp3");
    const auto music = AddClip(song, 90, encoder);
    // It is there for its sound alone, and must not share the slot with the clip whose pictures
    // are read.
    music->BindToTexture(nullptr);
    const auto clip =
        AddClip(ClipRecipe{.frames = 60, .sound = test::Clicks({1}, 2)}.Make(folder / "a.mp4"), 30, encoder);
    // The node starts at step 20 with clip frame 15, so step 35 shows clip frame 30. That is
    // second 1 of the clip, where its click is.
    clip->InFrame = 20;
    clip->MediaInFrame = 15;

    std::vector<int> drawn;
    for (int step = 0; step < 60; ++step) {
        ShownAt(*music, step);
        // Before step 20 the slot is empty and gives -1, which is recorded as 0 because a colour
        // needs a valid frame number.
        drawn.push_back(std::max(ShownAt(*clip, step), 0));
        PresentColor(test::FrameColor(drawn.back()));
    }
    ASSERT_TRUE(encoder->Finalize());

    EXPECT_EQ(test::ReadFrameNumbers(film), drawn);
    EXPECT_EQ(drawn[35], 30) << "the frame of the clip's click";
    // The clip's click must be heard at the step that shows its frame, 35 / 30 s. The music's
    // clicks stay at their own times, and the second lies just before the film's end at 60 / 30 =
    // 2 s.
    EXPECT_THAT(test::FindClicks(test::ReadSound(film)),
                ElementsAre(DoubleNear(0.1, 0.002), DoubleNear(35.0 / kFps, 0.002), DoubleNear(1.95, 0.002)));
    EXPECT_THAT(traces.Texts(TraceLevel::Error), testing::IsEmpty());
}

TEST_F(Playback, anExportThatIsCancelledOrDroppedLeavesTheOlderFile) {
    const auto film = folder.Write("out/film.mp4", "older");
    for (const bool cancel : {true, false}) {
        const auto encoder = IMediaEncoder::New();
        ASSERT_TRUE(encoder->Create(film.native(), kSettings));
        ASSERT_TRUE(engine.Device().ResetWindow(encoder->GetWindow(0, 0)));
        // Gives the encoder at least one frame, so that it has output to throw away.
        PresentColor(0);
        // In the second round neither Cancel nor Finalize is called, and the encoder just goes out
        // of scope.
        if (cancel) {
            encoder->Cancel();
            EXPECT_FALSE(encoder->Finalize());
        }
    }
    // The device still has the window of an encoder that is gone, and presenting to it must not
    // bring the film back or fail.
    PresentColor(0);

    EXPECT_EQ(folder.Read("out/film.mp4"), "older");
    // The older film must be the only entry, so whatever was written on the way has been removed
    // from the folder too.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder / "out"), {}), 1);
}

TEST_F(Playback, anEncoderWithoutAFileHoldsUpNoFrameAndFailsToFinalize) {
    const auto encoder = IMediaEncoder::New();
    // The folder does not exist, so no file can be made. The caller goes on regardless, as one
    // that ignores the result would.
    EXPECT_FALSE(encoder->Create((folder / "missing" / "film.mp4").native(), kSettings));

    engine.Device().ResetWindow(encoder->GetWindow(0, 0));
    // Both calls have to return although nobody takes the pictures. The failure is reported again
    // by Finalize.
    PresentColor(0);
    PresentColor(0);

    EXPECT_FALSE(encoder->Finalize());
}

}
}
