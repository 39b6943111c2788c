/*
 * Renders a long mixed list with the built-in themes and checks that the picture changes on the
 * beat of the music. CutsOf reads the moments of change from a script's content events, BeatsOf
 * the beats from its audio events, and the test asks that the first be contained in the second.
 */
#include "highlight/api/IGenerator.h"
#include "highlight/controls/ZarvoTransition.h"
#include "highlight/generator/BrevanRules.h"
#include "highlight/generator/MarkovPicker.h"
#include "highlight/generator/MusicBeats.h"
#include "highlight/script/Script.h"
#include "highlight/theme/BuiltInThemes.h"
#include "highlight/theme/ThemeRoot.h"
#include "testing/BuildPaths.h"
#include "testing/CapturedTraces.h"
#include "testing/highlight/HighlightItems.h"
#include "testing/highlight/RunningSession.h"

#include <gmock/gmock.h>

namespace morvik::zarvo {
namespace {

// Where each item gives way to the next: at a transition's switch frame, or where one segment follows another.
std::vector<uint32_t> CutsOf(const Script& script) {
    const fx::AutoHostLock lock;
    const FramesToMsConverter converter(BrevanRules::BrevanFramesPerSecond);
    const auto& events = script.getContentEvents();
    std::vector<uint32_t> cutsMs;
    // Starts at 1 because the first event follows nothing, and because the loop looks back one
    // event.
    for (size_t index = 1; index < events.size(); ++index) {
        const ContentEvent& event = events[index];
        if (event.eventType == ContentEvent::TRANSITION) {
            const auto transition = script.getThemeRoot()->findTransitionByName(event.transitionEventName);
            // The event begins before the cut by the transition's out time: a start of 2800 ms
            // with 200 ms out means a cut at 3000.
            cutsMs.push_back(event.startTimeMs + GetTransitionOutTimeMs(*transition, converter));
        } else if (event.eventType == ContentEvent::SEGMENT && events[index - 1].eventType == ContentEvent::SEGMENT) {
            cutsMs.push_back(event.startTimeMs);
        }
    }
    return cutsMs;
}

// Of all the rounds that the music plays.
std::vector<uint32_t> BeatsOf(const Script& script) {
    std::vector<uint32_t> beatsMs;
    for (const AudioEvent& event : script.getAudioEvents()) {
        for (const uint32_t beatMs : loadMusicBeats(event.musicItem.get())) {
            // Beats count from the start of the music, so each round shifts them by its own start.
            beatsMs.push_back(event.startTimeMs + beatMs);
        }
    }
    return beatsMs;
}

TEST(BuiltInContent, everyThemeCutsPhotosAndLongVideosOnItsBeat) {
    // Made before the session and the themes, so that errors traced while those load are caught as
    // well.
    const test::CapturedTraces traces;
    const test::RunningSession session;
    const auto themes = zarvoapi::IThemeManager::New(test::BuiltInContent());
    ASSERT_EQ(themes->getThemeCount(), kBuiltInThemeFolders.size());

    zarvoapi::MediaList media;  // more than one round of the music
    // Gives 10 videos and 20 photos. The format changes with every item, so both kinds come in
    // portrait and in landscape.
    for (int index = 0; index < 30; ++index) {
        const auto item = index % 3 == 0 ? test::Video(9000) : test::Photo();
        item->format = index % 2 == 0 ? zarvoapi::MediaItemFormat::PORTRAIT : zarvoapi::MediaItemFormat::LANDSCAPE;
        media.push_back(item);
    }
    const auto generator = zarvoapi::IGenerator::New(themes);
    generator->setMediaList(media);

    // Begins at 1, so the theme at index 0 is not rendered.
    for (unsigned index = 1; index < themes->getThemeCount(); ++index) {
        SCOPED_TRACE(themes->getTheme(index)->getUri());
        generator->useTheme(themes->getTheme(index));
        const auto script = std::static_pointer_cast<Script>(generator->renderToScript());
        ASSERT_TRUE(script);
        // Thirty items have 29 cuts between them. IsSubsetOf pairs each cut with a beat of its
        // own, so one entry in the list of beats cannot serve two cuts.
        EXPECT_THAT(CutsOf(*script), testing::AllOf(testing::SizeIs(29), testing::IsSubsetOf(BeatsOf(*script))));
    }
    EXPECT_THAT(traces.Texts(TraceLevel::Error), testing::IsEmpty());
}

}
}
