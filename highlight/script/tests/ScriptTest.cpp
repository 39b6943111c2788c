/*
 * Checks scripts by building them directly or rendering them with a generator, then asking for
 * events by time, writing them as text and reading that back. The refusal tests start from a valid
 * stored script and spoil one value at a time. The last two tests need no fixture and cover what
 * the stored text rests on: JSON numbers that ignore the locale, and still ids that can be taken
 * apart again.
 */
#include "highlight/script/InsertThumbnailHelpers.h"
#include "highlight/theme/JsonText.h"
#include "highlight/theme/ThemeRoot.h"
#include "testing/highlight/ContentRootTest.h"

#include <gmock/gmock.h>

#include <locale>

namespace morvik::zarvo {
namespace {

using test::Photo;
using test::Video;

class Scripts : public test::ContentRootTest {
protected:
    // Of a photo, a transition, a video and the end.
    Json::Value StoredScript() {
        Json::Value json;
        std::string errors;
        // A failure here is reported but does not stop the test, which then goes on with whatever
        // was parsed.
        EXPECT_TRUE(ParseJsonText(Render(*MakeGenerator({Photo(), Video(9000)}))->serialize(), json, errors));
        return json;
    }
};

TEST_F(Scripts, anEventIsInForceUntilTheNextStarts) {
    const auto script = Script::CreateScript(
        {}, {AudioEvent::CreateBackgroundMusicEventAtTime(1000, 1, 0, nullptr)}, {}, {},
        {ContentEvent::CreateSegmentEventAtTime(0, {}, 10), ContentEvent::CreateSegmentEventAtTime(2000, {}, 3000),
         ContentEvent::CreateEndEventAtTime(5000)},
        {}, {});

    // The playback time is the start of the END event, not a sum of lengths.
    EXPECT_EQ(script->getPlaybackTimeMs(), 5000u);
    // The first segment has a length of 10 but stays in force up to 1999, so lengths play no part
    // in the choice. At 9000, long after the end, the END event still holds.
    for (const auto& [timeMs, index] : {std::pair{0, 0}, {1999, 0}, {2000, 1}, {5000, 2}, {9000, 2}}) {
        // Addresses are compared, so the script has to hand out its own event and not a copy.
        EXPECT_EQ(script->getContentEvent(timeMs), &script->getContentEvents()[index]) << timeMs;
    }
    // Before the first event of a kind starts there is none, and the same goes for a kind without
    // events, such as the branding here.
    EXPECT_FALSE(script->getScriptEvent(999).audioEvent);
    EXPECT_TRUE(script->getScriptEvent(1000).audioEvent);
    EXPECT_FALSE(script->getScriptEvent(1000).brandingEvent);
    // There are no selections, so even index 0 is out of range and gives an empty id.
    EXPECT_EQ(script->getMediaItemContentSelectionId(0), "");
}

TEST_F(Scripts, aTrimIsTakenOffEveryPositionButNeverBelowZero) {
    const auto video = Video(9000);
    video->trimmedOffsetMs = 600;
    const ScriptSegment segment{.mediaItems = {video}, .mediaStartOffsetMs = 1000};
    const auto script = Script::CreateScript({}, {}, {}, {},
                                             {ContentEvent::CreateSegmentEventAtTime(0, segment, 1),
                                              ContentEvent::CreateTransitionEventAtTime(1, "Fade", segment, segment, 1),
                                              ContentEvent::CreateEndEventAtTime(2)},
                                             {video}, {{video, 1000, 1}});

    const auto& events = script->getContentEvents();
    // Each call takes the trim of 600 off again: 1000 becomes 400, and then 0. Plain unsigned
    // subtraction would make 4294967096 of the second step.
    for (const uint32_t expectedMs : {400, 0}) {
        script->updateForTrimmedMedia();
        // The same offset is held in four places: the segment, both sides of the transition and
        // the selection. One left out would show a different part of the video.
        EXPECT_THAT((std::array{events[0].segment.mediaStartOffsetMs, events[1].from.mediaStartOffsetMs,
                                events[1].to.mediaStartOffsetMs, script->getMediaItemContentSelectionStartMs(0)}),
                    testing::Each(expectedMs));
    }
}

// Compares the whole text, because scripts stored earlier must stay readable. A changed key or
// enumerator number fails here.
TEST_F(Scripts, theStoredFormStaysAsItIs) {
    const auto video = Video(9000, "v");
    const auto music = std::make_shared<test::MusicItem>(1);
    // The times and lengths from here on are the numbers 1 to 19, each used once, so two members
    // that were swapped would show up in the text.
    const ScriptSegment segment{1, "A", {video}, 2, 3, 4, VideoPlaybackMode::FULL};
    const HighlightInfo info{
        .mediaVolumePercentage = 0.5f, .title = "T", .musicItem = music, .theme = FindTheme(kDrift)};
    const auto script = Script::CreateScript(
        info, {AudioEvent::CreateBackgroundMusicEventAtTime(5, 6, 7, music)},
        {BrandingEvent::CreateEndPlateEventAtTime(8, 9)}, {{GlobalMotionEvent::EventType::MOTION, 10, 11, 12}},
        {ContentEvent::CreateSegmentEventAtTime(13, segment, 14),
         ContentEvent::CreateTransitionEventAtTime(15, "Fade", segment, segment, 16),
         ContentEvent::CreateEndEventAtTime(17)},
        {video}, {{video, 18, 19}});

    // Expected three times: as the segment and as both sides of the transition. FULL is written as
    // 2.
    const std::string segmentText =
        R"({"globalStartTimeMs":1,"mediaDurationMs":3,"mediaItemClientIds":["id:v"],"mediaStartOffsetMs":2,)"
        R"("segmentDurationMs":4,"segmentName":"A","videoMode":2})";
    // The script length of 17 is the start of the END event. The engine version is spelled out, so
    // it has to agree with what GetMorvikVersion returns.
    EXPECT_EQ(
        script->serialize(),
        R"({"audioEvents":[{"eventType":1,"fadeDurationMs":7,"lengthMs":6,"musicItemId":"own music","startTimeMs":5}],)"
        R"("brandingEvents":[{"eventType":0,"lengthMs":9,"startTimeMs":8}],)"
        R"("contentEvents":[{"eventType":0,"fadeDurationMs":0,"lengthMs":14,"segmentEvent":)" +
            segmentText + R"(,"startTimeMs":13},{"eventType":1,"from":)" + segmentText +
            R"(,"lengthMs":16,"startTimeMs":15,"to":)" + segmentText +
            R"(,"transitionEventName":"Fade"},{"eventType":2,"lengthMs":0,"startTimeMs":17}],)"
            R"("engineVersion":"01.2213.01",)"
            R"("globalMotionEvents":[{"endTimeMs":11,"eventType":1,"motionLayerResumeTimeMs":12,"startTimeMs":10}],)"
            R"("highlightInfo":{"mediaVolumeIsUserSpecified":false,"mediaVolumePercentage":0.5,)"
            R"("musicItemClientId":"own music","theme":{"marker":4294967295,"root":"","uri":"brevan:theme:drift"},)"
            R"("title":"T","useEndplate":false},)"
            R"("mediaItemContentSelections":[{"itemId":"id:v","selectionDurationMs":19,"selectionStartMs":18}],)"
            R"("mediaItemIds":["id:v"],"scriptLengthMs":17,"scriptVersion":"1.0"})"
            "\n");
}

TEST_F(Scripts, surviveTheirTextWithEmojiInTitlesAndPaths) {
    // The quotation marks in the first path have to be escaped in the text, and the emoji take
    // several bytes each.
    const auto generator = MakeGenerator({Photo("/🏖/\"a\".jpg"), Video(9000, "/🎞/b.mp4"), Video(900)});
    generator->setTitle("Sommer ☀️ 👨‍👩‍👧");
    // With the first and the last kept, the one item between them has no other place to go, so the
    // order stays comparable below.
    generator->shuffleMedia(/*keepFirst=*/true, /*keepLast=*/true);
    const std::string text = Render(*generator)->serialize();

    const auto read = ReadScript(text);
    ASSERT_TRUE(read);
    // Writing the script that was read gives the same text, so reading loses nothing that is
    // stored.
    EXPECT_EQ(read->serialize(), text);
    EXPECT_EQ(read->getTitle(), "Sommer ☀️ 👨‍👩‍👧");
    EXPECT_EQ(read->getMediaItems(), application->media);
    EXPECT_TRUE(read->getThemeRoot() && read->getEndPlateScene());
    EXPECT_FALSE(read->getHighlightInfo().usingCustomMusic);
}

TEST_F(Scripts, whatCouldNotBePlayedIsRefusedWithATrace) {
    struct Case {
        const char* path;
        Json::Value value;
    };
    const Json::Value stored = StoredScript();
    Json::Value withoutEnd = stored["contentEvents"];
    // The END is the last event, so this leaves a list that is in order but never ends.
    withoutEnd.resize(withoutEnd.size() - 1);
    // Each number for an event type is one above the highest of its enumeration, 3 for content
    // events and 2 for the others. The start of 99'999'999 puts the first event behind the later
    // ones, and the length of -1 fails as an unsigned number.
    for (const auto& [path, value] :
         std::initializer_list<Case>{{"highlightInfo.theme.uri", "unknown"},
                                     {"highlightInfo.musicItemClientId", "unknown"},
                                     {"highlightInfo.mediaVolumePercentage", "loud"},
                                     {"contentEvents", Json::arrayValue},
                                     {"contentEvents", withoutEnd},
                                     {"contentEvents[0].eventType", 3},
                                     {"contentEvents[0].startTimeMs", 99'999'999},
                                     {"contentEvents[0].lengthMs", -1},
                                     {"contentEvents[0].segmentEvent.videoMode", -1},
                                     {"contentEvents[1].to.mediaItemClientIds[0]", "unknown"},
                                     {"audioEvents", 7},
                                     {"audioEvents[0].eventType", 2},
                                     {"brandingEvents[0].eventType", 2},
                                     {"globalMotionEvents[0].eventType", 2},
                                     {"mediaItemIds[0]", "unknown"},
                                     {"mediaItemContentSelections[0].itemId", "unknown"}}) {
        SCOPED_TRACE(path);
        // A fresh copy for each case, so that a refusal can only come from the one value that was
        // replaced.
        Json::Value json = stored;
        // make() creates what the path does not find. A misspelt path would add an unused member,
        // the script would be read, and the case would fail.
        Json::Path(path).make(json) = value;
        // Without this, the trace of an earlier case would satisfy the check below.
        traces.Clear();
        EXPECT_FALSE(ReadScript(WriteJsonText(json)));
        EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Script::CreateScript()"));
    }
    // Text that is not even JSON has to give an empty result as well.
    EXPECT_FALSE(ReadScript("{"));
}

TEST_F(Scripts, openNoSceneThatTheirThemeDoesNotList) {
    Json::Value json = StoredScript();
    json["highlightInfo"]["theme"]["root"] = "../zero/root.tln";
    const auto script = ReadScript(WriteJsonText(json));
    // The script as such is still read; only its scene is missing.
    ASSERT_TRUE(script);
    EXPECT_FALSE(script->getThemeRoot());
}

// Under these rules a stream writes 0.25 as 0,25 and 1000000 as 1.000.000, neither of which is the
// JSON number that was meant.
struct GermanNumbers final : std::numpunct<char> {
    char do_decimal_point() const override { return ','; }
    char do_thousands_sep() const override { return '.'; }
    std::string do_grouping() const override { return "\3"; }
};

TEST(JsonText, isTheSameUnderAnyLocale) {
    const std::string text = R"([0.25,-15.0,1000000,{"\"0.5":"1.5"}])"
                             "\n";
    // The locale takes over the facet and deletes it. The former one is put back at the end, so
    // the checks between must not leave the test early, as an ASSERT would.
    const std::locale former = std::locale::global(std::locale(std::locale(), new GermanNumbers));
    // The same values written differently: 25e-2 is 0.25 and -1.5E+1 is -15.0. The comments
    // disappear, while the digits and points inside strings have to stay as they are.
    const std::string spacious = R"(/* 1.5 */ [25e-2, -1.5E+1, 1000000, // 1.5"
                                    {"\"0.5": "1.5"}])";
    for (const std::string& stored : {text, spacious}) {
        Json::Value json;
        std::string errors;
        EXPECT_TRUE(ParseJsonText(stored, json, errors)) << errors;
        EXPECT_EQ(WriteJsonText(json), text);
    }
    std::locale::global(former);
}

TEST(ThumbnailIds, keepTheirTwoPartsApartWhateverTheVideoIsCalled) {
    using Helpers = InsertThumbnailHelpers;
    const std::string path = Helpers::generateThumbnailPath("/t", "/v/a|b.mp4");
    const std::string id = Helpers::generateThumbnailId("album|7", path);

    // The file name's own | has become _ in the path, so the last | in the id is the one between
    // the two parts, even though the video's id contains one too.
    EXPECT_EQ(id, "GeneratedThumbnail:album|7|/t/a_b.mp4.jpg");
    EXPECT_EQ(Helpers::getOriginalId(id), "album|7");
    EXPECT_EQ(Helpers::getThumbnailFilename(id), path);
    EXPECT_TRUE(Helpers::isThumbnailPathOf(path, "/v/a|b.mp4"));
    // The prefix counts only at the very start of an id.
    EXPECT_FALSE(Helpers::isGeneratedThumbnail("my" + id));
    EXPECT_EQ(Helpers::generateThumbnailPath("/t", "bare.mp4"), "/t/bare.mp4.jpg");
}

}
}
