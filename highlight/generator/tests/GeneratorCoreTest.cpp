/*
 * Checks how a script is composed from media, segments, transitions and an optional end plate. The
 * fixture keeps these pieces as plain members: a test changes them and then calls Compose, which
 * passes pointers to them into the core. The first tests compare exact event times and the order
 * of random draws, the later ones run random media and check rules that must hold whatever was
 * drawn. Expected times rest on 1800 ms for a photo and 4500 ms for the window of a long video.
 */
#include "highlight/generator/GeneratorCore.h"

#include "testing/highlight/ContentRootTest.h"

#include <gmock/gmock.h>

namespace morvik::zarvo {
namespace {

using test::Photo;
using test::Segment;
using test::Transition;
using test::Video;
using testing::ElementsAre;
using testing::FieldsAre;
using MotionType = GlobalMotionEvent::EventType;

// Compares only type, start and length, so a mismatch in the segment or transition of an event
// goes unnoticed here and needs its own check.
auto IsEvent(ContentEvent::EventType type, uint32_t startMs, uint32_t lengthMs) {
    return testing::AllOf(testing::Field(&ContentEvent::eventType, type),
                          testing::Field(&ContentEvent::startTimeMs, startMs),
                          testing::Field(&ContentEvent::lengthMs, lengthMs));
}

// Transitions also carry the segments on either side of them, but only SEGMENT events are
// collected, so an item counts once. The result holds copies, which lets a caller pass a script
// that dies at the end of the expression.
std::vector<ScriptSegment> SegmentsOf(const Script& script) {
    std::vector<ScriptSegment> segments;
    for (const ContentEvent& event : script.getContentEvents()) {
        if (event.eventType == ContentEvent::SEGMENT) {
            segments.push_back(event.segment);
        }
    }
    return segments;
}

// Runs over pieces that have no scenes.
class Composing : public test::ContentRootTest {
protected:
    // The elements point into the fixture's vectors, so those must not grow or shrink while the
    // script is composed. Each call starts a new random sequence from the seed, so equal pieces
    // and an equal seed give the same draws.
    GeneratorCore::Outcome Compose(const zarvoapi::MediaList& media, uint32_t seed = 1) {
        GeneratorCore::ThemeElements elements{.endPlate = endPlate};
        for (Segment& segment : segments) {
            elements.segments.push_back(&segment);
        }
        for (Transition& transition : transitions) {
            elements.transitions.push_back(&transition);
        }
        const HighlightInfo info{.musicItem = themes->getMusic("extra"), .theme = FindTheme(kDrift)};
        return GeneratorCore(media, RandomGenerator(seed), info, themes, flags).composeScript(elements);
    }

    // Neither segment is limited to a type or format, so both can take photos and videos alike.
    std::vector<Segment> segments{Segment("A"), Segment("B")};
    // Frames before and after the switch. At 30 frames a second 12 and 18 are 400 and 600 ms.
    std::vector<Transition> transitions{{"Fade", 12, 18}};
    // Empty means that the film ends with its media.
    std::optional<GeneratorCore::EndPlateTiming> endPlate;
    GeneratorFlags flags;
};

TEST_F(Composing, aTransitionSwitchesWhereItsNeighboursMet) {
    endPlate = {.lengthMs = 4000, .outroMs = 3000};
    const auto photo = Photo();
    const auto video = Video(9000);
    const auto script = Compose({photo, video, photo}).script;

    const auto& events = script->getContentEvents();
    // The cuts lie at 1800 and at 1800 + 4500 = 6300. Each transition begins 400 ms before its cut
    // and ends 600 ms after it, hence 1400 to 2400 and 5900 to 6900. The last photo lasts from
    // 6300 to 11100, its own 1800 ms and the 3000 ms of the outro.
    ASSERT_THAT(events,
                ElementsAre(IsEvent(ContentEvent::SEGMENT, 0, 1400), IsEvent(ContentEvent::TRANSITION, 1400, 1000),
                            IsEvent(ContentEvent::SEGMENT, 2400, 3500), IsEvent(ContentEvent::TRANSITION, 5900, 1000),
                            IsEvent(ContentEvent::SEGMENT, 6900, 4200), IsEvent(ContentEvent::END, 11100, 0)));
    // The video is on screen from the start of the first transition to the end of the second, 1000
    // + 3500 + 1000 = 5500 ms from 1400 on. The three events that show it must agree on this start
    // and offset, or the picture would jump where one hands over to the next.
    const auto isTheVideo = [&](uint32_t mediaDurationMs) {
        return FieldsAre(1400, events[2].segment.segmentName, ElementsAre(video), 0, mediaDurationMs, 5500,
                         VideoPlaybackMode::WINDOW);
    };
    EXPECT_THAT(events[1].to, isTheVideo(5500));
    EXPECT_THAT(events[2].segment, isTheVideo(5500));
    EXPECT_THAT(events[3].from, isTheVideo(9000));
    EXPECT_EQ(events[4].fadeDurationMs, 3000u);

    // The plate ends with the film, so it begins at 11100 - 4000 = 7100, which is 1000 ms before
    // the media alone would have ended at 8100.
    EXPECT_THAT(script->getBrandingEvents(), ElementsAre(FieldsAre(BrandingEvent::EventType::EMPTY, 0, 7100),
                                                         FieldsAre(BrandingEvent::EventType::END_PLATE, 7100, 4000)));
}

TEST_F(Composing, theMovingLayerWaitsForVideos) {
    const auto script = Compose({Video(9000), Photo(), Video(9000), Video(9000), Photo()}).script;
    // The cuts are at 4500, 6300, 10800 and 15300. A video is still visible until its transition
    // out ends and already visible when its transition in begins, so the first photo leaves motion
    // only from 4500 + 600 to 6300 - 400. The last field is the motion shown before the event:
    // after those 800 ms the second stretch goes on at 800 and not at 0.
    EXPECT_THAT(script->getGlobalMotionEvents(),
                ElementsAre(FieldsAre(MotionType::SUPPRESSED, 0, 5100, 0), FieldsAre(MotionType::MOTION, 5100, 5900, 0),
                            FieldsAre(MotionType::SUPPRESSED, 5900, 15900, 800),
                            FieldsAre(MotionType::MOTION, 15900, 17100, 800)));
}

TEST_F(Composing, drawsTransitionsThenVideoStartsThenSegments) {
    transitions = {{"T0", 3, 3}, {"too long", 90, 90}, {"T1", 3, 3}};
    flags.randomizeVideoStart = true;
    for (uint32_t seed = 0; seed < 50; ++seed) {
        // Replays the draws with the bare engine, one word for each. The statements below must
        // keep the order in which the core draws, as a swap would give every later draw the wrong
        // word.
        std::mt19937 words(seed);
        const char* transition = words() % 11 < 1 ? "T0" : "T1";  // the first of a list starts as a repeat
        // The video is visible for its 4500 ms and for the 3 frames, 100 ms, that the transition
        // takes before the cut, so 4600 of its 9000 ms must lie after the start. The transition
        // therefore has to be known before the start is drawn.
        const uint32_t offsetMs = words() % (9000 - 4600);
        // A repeat weighs 5 and another segment 10, 15 in all. A is first in the list and so
        // counts as the repeat at the start.
        const bool firstIsA = words() % 15 < 5;
        const bool secondIsA = words() % 15 < (firstIsA ? 5 : 10);

        const auto events = Compose({Photo(), Video(9000)}, seed).script->getContentEvents();
        EXPECT_EQ(events[0].segment.segmentName, firstIsA ? "A" : "B");
        EXPECT_EQ(events[1].transitionEventName, transition);
        EXPECT_EQ(events[2].segment.segmentName, secondIsA ? "A" : "B");
        EXPECT_EQ(events[2].segment.mediaStartOffsetMs, offsetMs);
    }
}

// The video of 900 ms is too short to play and is shown as a still, so it needs a segment for
// photos. The one of 9000 ms plays and needs a segment for videos.
TEST_F(Composing, anItemGetsASegmentThatTakesItOrTheRunFails) {
    segments = {Segment("tall still", Segment::Type::Photo, Segment::Format::Portrait),
                Segment("wide still", Segment::Type::Photo, Segment::Format::Landscape),
                Segment("moving", Segment::Type::Video)};
    const auto portrait = Photo();
    portrait->format = zarvoapi::MediaItemFormat::PORTRAIT;
    const zarvoapi::MediaList media{portrait, Video(900), Video(9000)};

    const auto named = [](const char* name) { return testing::Field(&ScriptSegment::segmentName, name); };
    EXPECT_THAT(SegmentsOf(*Compose(media).script),
                ElementsAre(named("tall still"), named("wide still"), named("moving")));

    // Without "moving" nothing takes the long video, and one item that cannot be placed fails the
    // whole script.
    segments.pop_back();
    EXPECT_EQ(Compose(media).error, "Failed to generate content events");
}

TEST_F(Composing, anyMediaGiveAFilmWithoutGapsWhoseWindowsLieInsideTheirVideos) {
    // Lengths at the edges: 26 frames are 866 ms, just below half a photo, and "early" takes
    // nothing before the cut. "slow" needs 2000 ms on both sides, which no photo can give.
    transitions = {{"blink", 1, 1}, {"late", 26, 2}, {"early", 0, 26}, {"slow", 60, 60}};
    std::mt19937 random(1);
    for (uint32_t round = 0; round < 200; ++round) {
        SCOPED_TRACE(round);
        // The remainders by 3 and by 5 bring up all four combinations of the flags within 15
        // rounds.
        flags = {.randomizeVideoStart = round % 3 != 0, .useFullVideo = round % 5 == 0};
        const auto script = Compose(test::RandomMedia(1 + round % 100, random), round).script;
        ASSERT_TRUE(script);
        traces.Clear();

        uint32_t nowMs = 0;
        for (const ContentEvent& event : script->getContentEvents()) {
            ASSERT_EQ(event.startTimeMs, nowMs);
            // Subtracting cannot wrap: nowMs starts at 0, and this check keeps it within the
            // playback time at each step.
            ASSERT_LE(event.lengthMs, script->getPlaybackTimeMs() - nowMs);
            nowMs += event.lengthMs;
        }
        nowMs = 0;
        for (const GlobalMotionEvent& event : script->getGlobalMotionEvents()) {
            // The exchange yields the end of the event before, so each event must start exactly
            // there, and the first at 0.
            ASSERT_EQ(std::exchange(nowMs, event.endTimeMs), event.startTimeMs);
        }
        ASSERT_EQ(nowMs, script->getPlaybackTimeMs());

        const std::vector<ScriptSegment> shown = SegmentsOf(*script);
        ASSERT_EQ(shown.size(), script->getMediaItems().size());
        for (const ScriptSegment& segment : shown) {
            if (segment.videoMode == VideoPlaybackMode::WINDOW) {
                // Start and visible time together, transitions included, must not run past the end
                // of the file.
                ASSERT_LE(segment.mediaStartOffsetMs + segment.segmentDurationMs,
                          segment.mediaItems[0]->getDurationMs());
            }
        }
    }
}

// The built-in music relies on this.
TEST_F(Composing, cutsBetweenPhotosAndLongVideosLieOnAGridOf900Ms) {
    constexpr uint32_t kOutMs = 400;

    std::mt19937 random(1);
    zarvoapi::MediaList media = test::RandomMedia(100, random);
    // Videos in this range play at their own length and would shift all later cuts off the grid.
    // Shorter ones are shown for 1800 ms and longer ones for 4500, both multiples of 900.
    std::erase_if(media,
                  [](const auto& item) { return item->getDurationMs() >= 1800 && item->getDurationMs() < 4500; });

    const auto events = Compose(media).script->getContentEvents();
    for (size_t index = 1; index < events.size(); ++index) {
        // Only an event right after a segment tells where the cut is. A transition starts 400 ms
        // before it, so a start at 1400 means a cut at 1800; any other event starts at the cut
        // itself.
        if (events[index - 1].eventType == ContentEvent::SEGMENT) {
            const uint32_t outMs = events[index].eventType == ContentEvent::TRANSITION ? kOutMs : 0;
            EXPECT_EQ((events[index].startTimeMs + outMs) % 900, 0u) << index;
        }
    }
}

}
}
