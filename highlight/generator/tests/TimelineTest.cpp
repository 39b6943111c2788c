/*
 * Tests the steps that place media, cuts, transitions and music in time, each on its own. LayOut
 * builds a timeline with the usual lengths, and the tests pass it on to beat alignment or to the
 * choice of transitions. Times are in milliseconds, transitions in frames at 30 a second.
 */
#include "highlight/generator/BeatAlignment.h"
#include "highlight/generator/EventGeneration.h"
#include "highlight/generator/MusicBeats.h"
#include "testing/CapturedTraces.h"
#include "testing/highlight/HighlightItems.h"

#include <gmock/gmock.h>

namespace morvik::zarvo {
namespace {

using test::Photo;
using test::Video;
using testing::_;
using testing::ElementsAre;
using testing::FieldsAre;
using Times = std::vector<uint32_t>;

constexpr auto kStill = VideoPlaybackMode::STILL;
constexpr auto kWindow = VideoPlaybackMode::WINDOW;

auto IsItem(uint32_t startMs, uint32_t durationMs, VideoPlaybackMode::Enum mode) {
    return FieldsAre(_, startMs, durationMs, mode);
}

// Spare time makes the timeline longer than its items, the state that
// distributeAndBeatAlignTimeline expects and evens out.
ScriptTimeline LayOut(const zarvoapi::MediaList& media, uint32_t spareMs = 0) {
    ScriptTimeline timeline = generateDisplayIntervals(media, 1800, 4500);
    timeline.lengthMs += spareMs;
    return timeline;
}

class Timelines : public testing::Test {
    test::CapturedTraces m_quiet;
};

TEST_F(Timelines, longVideosAreCutAndShortOnesFrozen) {
    // A video below 1800 ms is shown as a still for the length of a photo, while one of exactly
    // 1800 still plays. 1800 + 4500 + 1800 + 1800 = 9900.
    const ScriptTimeline timeline = LayOut({Photo(), Video(10000), Video(1200), Video(1800)});
    EXPECT_THAT(timeline.items, ElementsAre(IsItem(0, 1800, kStill), IsItem(1800, 4500, kWindow),
                                            IsItem(6300, 1800, kStill), IsItem(8100, 1800, kWindow)));
    EXPECT_EQ(timeline.lengthMs, 9900u);
}

TEST_F(Timelines, wholeVideosPlayUpToThreeMinutes) {
    const auto unknown = Photo();
    unknown->type = korvi::MediaItemType::UNKNOWN;
    // The limit is 180000 ms. After 100000 and 1800 the second video gets the remaining 78200 and
    // the photo behind it is dropped, as is the item of unknown type.
    const zarvoapi::MediaList media{unknown, Video(100000), Photo(), Video(100000), Photo()};

    const ScriptTimeline timeline = generateTimelineForZeroTheme(media, 1800);
    EXPECT_THAT(timeline.items,
                ElementsAre(IsItem(0, 100000, kWindow), IsItem(100000, 1800, kStill), IsItem(101800, 78200, kWindow)));
    EXPECT_THAT(timeline.getMediaList(), ElementsAre(media[1], media[2], media[3]));
}

TEST_F(Timelines, aCutMovesOntoABeatAsFarAsThereIsTimeToSpare) {
    struct Case {
        const char* what;
        zarvoapi::MediaList media;
        uint32_t spareMs;
        Times beatsMs;
        uint32_t cutMs;
    };
    const zarvoapi::MediaList photos(3, Photo());  // with 600 ms to spare the first cut is at 2000, give or take 200
    for (const auto& [what, media, spareMs, beatsMs, cutMs] : std::initializer_list<Case>{
             {"back to the latest beat", photos, 600, {1800, 1900}, 1900},
             {"on to a closer one", photos, 600, {1900, 2050}, 2050},
             {"a tie goes back", photos, 600, {1900, 2100}, 1900},
             {"beats out of reach", photos, 600, {1799, 2200}, 2000},
             {"nothing to spare", photos, 0, {1790, 1810}, 1800},
             {"not past the end of the video before", {Video(4700), Photo(), Photo()}, 600, {4750}, 4700},
             {"not before the start of the video after", {Photo(), Video(4700), Photo()}, 600, {1950}, 2000}}) {
        SCOPED_TRACE(what);
        // The spare 600 ms are shared by three items, 200 each. A Video(4700) thus grows from 4500
        // to its full length, so the cut after it cannot move on nor the one before it move back.
        // A tie such as 1900 and 2100 around 2000 takes the earlier beat.
        ScriptTimeline timeline = LayOut(media, spareMs);
        distributeAndBeatAlignTimeline(timeline, beatsMs);
        EXPECT_EQ(timeline.items[1].startMs, cutMs);
        // Moving a cut takes from one neighbour what it gives to the other, so the total has to
        // stay the same.
        EXPECT_EQ(timeline.calculateTotalDuration(), timeline.lengthMs);
    }
}

TEST_F(Timelines, aLastVideoThatEndsEarlyStaysFrozen) {
    ScriptTimeline timeline = LayOut({Video(5000)}, 2000);
    distributeAndBeatAlignTimeline(timeline, {});
    // 4500 + 2000 = 6500 ms are to be filled, but the video has only 5000. A still of the same
    // item covers the other 1500.
    EXPECT_THAT(timeline.items, ElementsAre(IsItem(0, 5000, kWindow), IsItem(5000, 1500, kStill)));
    EXPECT_EQ(timeline.items[1].media, timeline.items[0].media);
}

TEST_F(Timelines, onlyMainBeatsCountAndBeatsMustRise) {
    test::MusicItem music(1000);
    // The first number is the kind of beat: 0 is kept, 1 is valid but left out, and 2 is refused.
    // Equal times are refused too.
    music.beats = {{0, 100}, {1, 200}, {0, 300}};
    EXPECT_THAT(loadMusicBeats(&music), ElementsAre(100, 300));
    EXPECT_TRUE(SanityCheckBeatData(music, music.beats));
    EXPECT_FALSE(SanityCheckBeatData(music, {{0, 100}, {1, 100}}));
    EXPECT_FALSE(SanityCheckBeatData(music, {{2, 100}}));
}

TEST_F(Timelines, aTransitionMustFitBothNeighbours) {
    struct Case {
        const char* what;
        zarvoapi::MediaList media;
        int outFrames;
        int inFrames;
        bool fits;
    };
    const auto still = Photo();
    still->durationMs = 1000;
    // Half a photo is 900 ms: 26 frames, 866 ms, fit on either side and 27, exactly 900, do not.
    // Video(4600) has 100 ms beyond its window of 4500, yet one side may not use it all: one
    // frame, 33 ms, fits and two, 66 ms, do not.
    for (const auto& [what, media, outFrames, inFrames, fits] :
         std::initializer_list<Case>{{"below half a photo", {Photo(), Photo()}, 26, 26, true},
                                     {"half a photo out", {Photo(), Photo()}, 27, 1, false},
                                     {"half a photo in", {Photo(), Photo()}, 1, 27, false},
                                     {"a video runs on into what it has left", {Video(4600), Photo()}, 60, 1, true},
                                     {"but no further", {Video(4600), Photo()}, 1, 2, false},
                                     {"and starts no earlier", {Photo(), Video(4600)}, 2, 1, false},
                                     {"a still cuts into its video", {still, Video(9000)}, 1, 0, false},
                                     {"the switch is before the start", {Photo(), Photo()}, -1, 5, false},
                                     {"the switch is after the end", {Photo(), Photo()}, 5, -1, false}}) {
        SCOPED_TRACE(what);
        RandomGenerator random(1);
        test::Transition transition("T", outFrames, inFrames);
        MarkovPicker picker(random, {}, {&transition}, FramesToMsConverter(30));
        // With two items there is one cut and with one transition no choice, so the entry is empty
        // exactly when the transition does not fit.
        EXPECT_EQ(pickTransitions(LayOut(media), picker).at(0).has_value(), fits);
    }
}

TEST_F(Timelines, musicRepeatsAndFadesOut) {
    // Starting at 10000 of 70000 leaves 60000 ms for each pass.
    const auto music = std::make_shared<test::MusicItem>(70000);
    music->startMs = 10000;
    const auto plays = [&](uint32_t startMs, uint32_t lengthMs, uint32_t fadeMs) {
        return FieldsAre(AudioEvent::EventType::BACKGROUND_MUSIC, startMs, lengthMs, fadeMs, music);
    };
    // The fade of 3000 ms is cut to the length of a shorter film.
    EXPECT_THAT(generateAudioEvents(1800, music), ElementsAre(plays(0, 1800, 1800)));
    // Two passes fill 120000 ms. The remaining 4499 are too short for a third and stay silent, so
    // the fade belongs to the second. In the next case 4500 remain, which is just enough to play.
    EXPECT_THAT(generateAudioEvents(124499, music), ElementsAre(plays(0, 60000, 0), plays(60000, 60000, 3000)));
    EXPECT_THAT(generateAudioEvents(64500, music), ElementsAre(plays(0, 60000, 0), plays(60000, 4500, 3000)));

    const auto silence = ElementsAre(FieldsAre(AudioEvent::EventType::NULL_EVENT, 0, 0, 0, nullptr));
    EXPECT_THAT(generateAudioEvents(5000, nullptr), silence);
    // The music now ends before it starts, which counts as having none.
    music->endMs = 0;
    EXPECT_THAT(generateAudioEvents(5000, music), silence);
}

}
}
