/*
 * Tests the smaller parts of playback by themselves: the bounded frame list, the pump that fills
 * such a list from a track, the list of transforms, and the choice of a media type by file ending.
 * The pump test is the one that depends on threads, and it uses events instead of sleeps to fix
 * their order.
 */
#include "media/MediaFramePump.h"
#include "media/MediaItemType.h"
#include "media/MediaTransformList.h"
#include "media/tests/Fakes.h"

#include <gmock/gmock.h>

namespace morvik::tilano {
namespace {

TEST(MediaFrameList, isFullByCountBytesOrSecondsAndOpensItsGateAgain) {
    struct Case {
        const char* what;
        uint32_t capacity, maxBytes;
        RealFloat maxDuration;
    };
    // A limit of 0 does not apply. Each fake frame has ten bytes and lasts one second, so the
    // second one reaches 2 frames, 20 bytes, or 2 s against a limit of 1.5 s.
    for (const Case& each : {Case{"count", 2, 0, 0}, {"bytes", 0, 20, 0}, {"seconds", 0, 0, 1.5f}}) {
        SCOPED_TRACE(each.what);
        const auto list = MakeRef<MediaFrameList>(each.capacity, each.maxBytes, each.maxDuration);
        list->Push(MakeRef<FakeFrame>(0));
        EXPECT_FALSE(list->CloseGateIfFull());
        list->Push(MakeRef<FakeFrame>(1));
        EXPECT_TRUE(list->CloseGateIfFull());
        // Waiting for 0 only asks whether the gate is open. CloseGateIfFull has shut it, and the
        // Pop below must open it again.
        EXPECT_FALSE(list->GetSpaceGate().Wait(0));

        EXPECT_EQ(list->Pop()->GetPresentationTime(), 0);
        EXPECT_FALSE(list->IsFull());
        EXPECT_TRUE(list->GetSpaceGate().Wait(0));
        list->Clear();
        EXPECT_EQ(list->GetSize(), 0);
        EXPECT_FALSE(list->Pop());
    }
}

TEST(MediaFramePump, thatAnotherReplacesBeforeItsTurnStartsNothing) {
    struct SlowTrack : FakeTrack {
        using FakeTrack::FakeTrack;
        bool Start(RealFloat time) override {
            starts.push_back(time);
            begun.Signal();
            return ready.Wait();
        }
        std::vector<RealFloat> starts;
        ManualResetEvent begun, ready;
    };
    const auto track = MakeRef<SlowTrack>(MediaTrackType::Audio);
    Ref<MediaFramePump> pump;
    for (const RealFloat time : {0.0f, 1.0f, 2.0f, 3.0f}) {
        const auto next = MakeRef<MediaFramePump>(track, MakeRef<MediaFrameList>(4, 0, 0));
        // Each pump is given the one before it. The first blocks in Start at time 0, so pumps 1
        // and 2 are replaced before their turn comes, and only 0 and 3 may reach the track.
        next->StartAnew(time, std::exchange(pump, next));
        // The event stays signalled, so this blocks in the first round only.
        track->begun.Wait();
    }
    track->ready.Signal();
    // The track was offered nothing, so this returns once the last pump reads, which is after its
    // Start. Only then may the test look at the recorded starts.
    EXPECT_TRUE(track->WaitUntilDrained());
    EXPECT_THAT(track->starts, testing::ElementsAre(0, 3));
}

TEST(MediaTransformList, runsEachTransformOnceInTheOrderOfAdding) {
    struct Note : IMediaTransform {
        Note(std::string& log, char name) : log(log), name(name) {}
        void Process(const Ref<IMediaFrame>&) override { log += name; }
        std::string& log;
        char name;
    };
    std::string log;
    const auto list = MakeRef<MediaTransformList>();
    const Ref<IMediaTransform> a = MakeRef<Note>(log, 'a');

    // A transform that is already in the list is refused. The first run logs "ab", and the second
    // logs "b" because a has been removed.
    EXPECT_TRUE(list->Add(a) && list->Add(MakeRef<Note>(log, 'b')) && !list->Add(a));
    list->Process(nullptr);
    EXPECT_TRUE(list->Remove(a) && !list->Remove(a));
    list->Process(nullptr);

    EXPECT_EQ(log, "abb");
}

TEST(MediaItemType, comesFromTheEndingWhateverItsCase) {
    using korvi::MediaItemType;
    // Only the last ending counts, so "a.mp4.png" is a photo. A name without a dot has no ending,
    // even if it spells one.
    for (const auto& [path, type] : {std::pair("a.JPEG", MediaItemType::PHOTO),
                                     {"/é/a.mp4.png", MediaItemType::PHOTO},
                                     {"a.MoV", MediaItemType::VIDEO},
                                     {"a.mp3", MediaItemType::UNKNOWN},
                                     {"mpg", MediaItemType::UNKNOWN}}) {
        EXPECT_EQ(getMediaItemType(StringUTF8(path)), type) << path;
    }
}

}
}
