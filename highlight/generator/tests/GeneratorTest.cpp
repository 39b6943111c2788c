/*
 * Tests a generator through its public interface: rendering, storing and restoring its state,
 * going on from a stored script, shuffling, and the stills put in front of videos. MakeGenerator
 * sets up a generator whose media the tests find again in application->media, and that application
 * is also what stored states and scripts are read back with. Asynchronous renders are queued, so
 * their results may be looked at only after session.Settle(). The Stills fixture adds real clips
 * and a folder, and tells the pictures apart by their width.
 */
#include "highlight/generator/Shuffle.h"
#include "highlight/script/InsertThumbnailHelpers.h"
#include "highlight/theme/BuiltInThemes.h"
#include "host/HostCalls.h"
#include "jni/VM.h"
#include "testing/engine/Clips.h"
#include "testing/highlight/ContentRootTest.h"
#include "testing/java/Jvm.h"

#include <gmock/gmock.h>

#include <set>

namespace morvik::zarvo {
namespace {

using test::Photo;
using test::Video;
using testing::ElementsAre;
using zarvoapi::IGenerator;

// Puts success and failure into one list, so a test sees a second call, or both kinds for one
// render, as an extra entry.
struct Listener final : zarvoapi::IScriptRenderListener {
    void onRenderComplete(std::shared_ptr<zarvoapi::IScript>) override { heard.push_back("complete"); }
    void onError(const std::string& message) override { heard.push_back(message); }

    std::vector<std::string> heard;
};

// Fails as soon as its type is asked for, which lets a render end in an exception.
struct ThrowingItem final : zarvoapi::IMediaItem {
    korvi::MediaItemType::Enum getMediaItemType() const override { throw std::runtime_error("gone"); }
    zarvoapi::MediaItemFormat::Enum getMediaItemFormat() const override { return {}; }
    std::string getFilename() const override { return ""; }
    uint32_t getDurationMs() const override { return 0; }
    std::string getId() const override { return ""; }
    uint32_t getTrimmedOffsetMs() const override { return 0; }
};

class Generator : public test::ContentRootTest {
protected:
    // The listener is shared with the generator, and its list is read only once the queued work
    // has run.
    std::vector<std::string> RenderAsync(IGenerator& generator) {
        const auto listener = std::make_shared<Listener>();
        generator.renderToScriptAsync(listener);
        session.Settle();
        return listener->heard;
    }

    // Starts from the same seed each time, so the same count draws the same sequence.
    static zarvoapi::MediaList SomeMedia(size_t count) {
        std::mt19937 random(1);
        return test::RandomMedia(count, random);
    }
};

TEST_F(Generator, theSameStateGivesTheSameScriptAndEachRenderAnother) {
    const auto generator = MakeGenerator(SomeMedia(40));
    application->music = {std::make_shared<test::MusicItem>(30000)};
    generator->setMusic(application->music[0]);
    // A character beyond the 16-bit range, which the stored text has to bring back unchanged.
    generator->setTitle("🎂");
    // 0.3 has no exact binary form, so the text needs enough digits to give the same float again.
    generator->setMediaVolumePercentage(0.3f);
    generator->shuffleMedia(/*keepFirst=*/false, /*keepLast=*/false);

    // The state has to be taken before the first render, because rendering draws random numbers
    // and moves the sequence on.
    const std::string state = generator->serialize();
    const auto restored = IGenerator::RestoreGenerator(state, application, themes);
    ASSERT_TRUE(restored);
    EXPECT_EQ(restored->serialize(), state);
    EXPECT_THAT(traces.Texts(TraceLevel::Warning), testing::IsEmpty());

    const std::string script = Render(*generator)->serialize();
    EXPECT_EQ(Render(*restored)->serialize(), script);
    // The restored generator has rendered once by now, so its next script comes from later draws.
    EXPECT_NE(Render(*restored)->serialize(), script);
}

// Each case spoils one part of a good state: the version, a media id, the theme, the random
// numbers, the flags, and last the closing braces, which leaves the text cut short.
TEST_F(Generator, aStateThatCannotBeReadGivesNoGenerator) {
    const std::string state = MakeGenerator({Photo()})->serialize();
    for (const auto& [good, bad] : {std::pair{R"("1.0")", R"("1.1")"},
                                    {"id:photo.jpg", "unknown"},
                                    {"theme:drift", "unknown"},
                                    {R"("randomNumberGenerator":")", R"("randomNumberGenerator":"x)"},
                                    {R"({"randomizeVideoStart":false})", "7"},
                                    {"}}\n", ""}}) {
        SCOPED_TRACE(good);
        // A pattern that no longer occurs in the state makes replace throw, so an outdated case
        // fails instead of passing unnoticed.
        const std::string text = std::string(state).replace(state.find(good), std::strlen(good), bad);
        EXPECT_FALSE(IGenerator::RestoreGenerator(text, application, themes));
    }
    EXPECT_FALSE(IGenerator::RestoreGenerator(state, nullptr, themes));
}

TEST_F(Generator, goesOnFromAStoredScript) {
    const auto original = MakeGenerator(SomeMedia(3));
    original->setMusic(themes->getMusic("extra"));
    const auto generator = IGenerator::New(themes);
    ASSERT_TRUE(generator->initializeFromScript(Render(*original)->serialize(), application));

    // The theme is changed before the render, so the media and music found below must come from
    // the stored script and not from the theme.
    generator->useTheme(themes->getTheme(0));
    const auto script = Render(*generator);
    EXPECT_EQ(script->getMediaItems(), application->media);
    EXPECT_EQ(script->getAudioEvents()[0].musicItem, themes->getMusic("extra"));
}

TEST_F(Generator, theThemeSetsMusicAndVolumeUntilThePersonDoes) {
    const auto generator = MakeGenerator({Photo()}, "zero");
    // Renders anew on each call, so it reports the settings of that moment. Silence is an audio
    // event without music too, which is why there is an event at 0 to look at.
    const auto sound = [&] {
        const auto script = Render(*generator);
        const auto music = script->getAudioEvents().at(0).musicItem;
        return std::pair(music ? music->getId() : "none", script->getMediaVolumePercentage());
    };
    EXPECT_THAT(sound(), testing::Pair("none", 1));

    generator->setMusic(themes->getMusic("extra"));
    generator->setMediaVolumePercentage(0.5f);
    generator->useTheme(themes->findTheme(kDrift));
    // Both values were set by hand and outlast the change of theme, although drift brings its own
    // music and a volume of 0.
    EXPECT_THAT(sound(), testing::Pair("extra", 0.5f));

    // One call gives up both, the chosen music and the chosen volume.
    generator->restoreDefaultThemeMusic();
    EXPECT_THAT(sound(), testing::Pair("drift:music", 0));
}

TEST_F(Generator, theEndPlateAddsWhatItRunsAfterTheMedia) {
    struct Case {
        const char* what;
        std::optional<int> mediaEndFrame;
        uint32_t lengthMs;
    };
    const auto generator = MakeGenerator({Photo()});
    // The photo lasts 1800 ms and the plate 4000. A marker at frame 30 lets the plate begin one
    // second before the media end: 1800 + 4000 - 1000 = 4800. Without a marker it follows the
    // media, 5800 in all, and a marker beyond its last frame leaves nothing to add.
    for (const auto& [what, mediaEndFrame, lengthMs] : std::initializer_list<Case>{
             {"a second over the media", 30, 4800}, {"no marker", {}, 5800}, {"a marker past its end", 200, 1800}}) {
        SCOPED_TRACE(what);
        // The files change under one and the same generator, so each render has to read the plate
        // again.
        test::WriteEndPlate(folder, mediaEndFrame);
        EXPECT_EQ(Render(*generator)->getPlaybackTimeMs(), lengthMs);
    }

    // A missing plate does not fail the render; the film just ends with its media.
    std::filesystem::remove_all(folder / "endplates");
    const auto script = Render(*generator);
    EXPECT_FALSE(script->useEndPlate());
    EXPECT_EQ(script->getPlaybackTimeMs(), 1800u);
    EXPECT_EQ(script->getContentEvents()[0].segment.mediaItems.size(), 2u) << "one for each slot";
}

TEST_F(Generator, aListenerHearsOnceHowTheRenderEnded) {
    EXPECT_THAT(RenderAsync(*MakeGenerator({Photo()})), ElementsAre("complete"));
    EXPECT_THAT(RenderAsync(*MakeGenerator({})), ElementsAre("No media"));
    EXPECT_THAT(RenderAsync(*MakeGenerator({Photo()}, "unknown")), ElementsAre("Failed to load theme"));
    // An exception in the render reaches the listener as an error with the text of the exception.
    EXPECT_THAT(RenderAsync(*MakeGenerator({std::make_shared<ThrowingItem>()})), ElementsAre("gone"));
    // The direct render has no listener and tells of the failure by returning no script.
    EXPECT_FALSE(Render(*MakeGenerator({})));
}

TEST_F(Generator, takesItsPendingRenderWithIt) {
    auto generator = MakeGenerator({Photo()});
    const auto listener = std::make_shared<Listener>();

    // The render is queued behind this work, which then ends the generator.
    ManualResetEvent queued;
    // The work holds back until the render has been queued. Without the wait it could destroy the
    // generator while renderToScriptAsync is still being called on it.
    fx::PostLater(fx::Rule::HostLock, [&] {
        queued.Wait();
        generator.reset();
    });
    generator->renderToScriptAsync(listener);
    queued.Signal();
    // Has to run before the locals go, as the queued work refers to them.
    session.Settle();
    EXPECT_THAT(listener->heard, testing::IsEmpty());
}

TEST_F(Generator, takesAHundredItemsAndNoMore) {
    const auto generator = MakeGenerator(SomeMedia(100));
    EXPECT_THROW(generator->setMediaList(SomeMedia(101)), std::invalid_argument);
    EXPECT_THROW(generator->setMediaList({nullptr}), std::invalid_argument);
    // The refused lists have left the earlier one in place, and an index past its end gives null.
    EXPECT_EQ(generator->getMediaItem(99), application->media[99]);
    EXPECT_FALSE(generator->getMediaItem(100));
}

TEST_F(Generator, shufflesTheMediaBetweenTheEndsThatAreKept) {
    const auto generator = MakeGenerator(SomeMedia(30));
    generator->shuffleMedia(/*keepFirst=*/true, /*keepLast=*/true);

    zarvoapi::MediaList shuffled;
    generator->getMediaList(shuffled);
    EXPECT_THAT(shuffled, testing::UnorderedElementsAreArray(application->media));
    zarvoapi::MediaList unseeded = application->media;  // as every process would have it
    unsigned short state[3] = {};
    // The order that the same shuffle gives with an all-zero state, the same on each run. The
    // generator must not arrive at it, which shows that its own random numbers are seeded. The
    // span leaves out the first and last of the 30 items, as the generator was told to.
    Shuffle(std::span(unseeded).subspan(1, 28), [&](size_t count) { return nrand48(state) % count; });
    EXPECT_NE(shuffled, unseeded);
    EXPECT_EQ(shuffled.front(), application->media.front());
    EXPECT_EQ(shuffled.back(), application->media.back());
}

TEST_F(Generator, shufflesThroughAllThemesButThePlainOne) {
    const auto generator = MakeGenerator({});
    // The theme in use and the plain one count as seen from the start, so either of them coming up
    // makes the insertion fail.
    std::set<std::string> seen{kDrift, Theme::kZeroThemeUri};
    while (seen.size() < kBuiltInThemeFolders.size()) {
        // The assertion also ends the loop: a theme that came twice would otherwise keep the set
        // from ever filling.
        ASSERT_TRUE(seen.insert(generator->shuffleTheme()).second);
    }
    // After a full round the order begins again with the theme it set out from.
    EXPECT_EQ(generator->shuffleTheme(), kDrift);

    // With no themes at all, both calls still return, and the shuffle gives an empty name.
    const auto withoutThemes = IGenerator::New(zarvoapi::IThemeManager::New("/no/such/folder"));
    withoutThemes->restoreDefaultThemeMusic();
    EXPECT_EQ(withoutThemes->shuffleTheme(), "");
}

TEST_F(Generator, shufflesFromTheThemeOfAStoredScriptOrStateToAnother) {
    // Goes through all themes, since a generator that had forgotten its theme could still give a
    // different one by luck for some of them.
    for (const auto& theme : themes->getThemes()) {
        const auto generator = MakeGenerator({Photo()});
        generator->useTheme(theme);
        const auto taken = IGenerator::New(themes);
        ASSERT_TRUE(taken->initializeFromScript(Render(*generator)->serialize(), application));
        EXPECT_NE(taken->shuffleTheme(), theme->getUri());
        const auto restored = IGenerator::RestoreGenerator(generator->serialize(), application, themes);
        EXPECT_NE(restored->shuffleTheme(), theme->getUri());
    }
}

// Two real videos of one name, after a third.
class Stills : public Generator {
protected:
    Stills() {
        jni::VM::Set(test::StartJvm());
        // The first video follows no video and gets no still. The script thus holds six items: the
        // first video, the still of a, a, the still of b, b and the photo.
        script = RenderWithStills({Video(9000), MakeVideo("a", 64), MakeVideo("b", 96), Photo()});
    }

    std::shared_ptr<Script> RenderWithStills(const zarvoapi::MediaList& media) {
        const auto generator = MakeGenerator(media);
        generator->setEnableInsertVideoThumbnails(true, stills.Path());
        return Render(*generator);
    }

    std::shared_ptr<test::MediaItem> MakeVideo(const std::string& album, int width) {
        std::filesystem::create_directory(folder / album);
        // The clip really has two frames, while its item claims 9000 ms and so gets a full window.
        // Both albums use the same file name, with a character that has to be replaced in the name
        // of the still.
        return Video(9000, test::ClipRecipe{.frames = 2, .width = width}.Make(folder / album / "clip|1.mp4"));
    }

    // The probe's output may go on after the number, so callers compare only its beginning.
    std::string WidthOf(const char* still) const { return test::Probe(stills / still, "stream=width"); }

    test::TemporaryFolder stills;
    std::shared_ptr<Script> script;
};

TEST_F(Stills, announceEachVideoThatFollowsAVideoAndAreWrittenAgainWhenGone) {
    ASSERT_EQ(script->getMediaItems().size(), 6u);
    // The second still would have the same name as the first and gets a number instead.
    EXPECT_EQ(script->getMediaItems()[1]->getFilename(), stills / "clip_1.mp4.jpg");
    EXPECT_EQ(script->getMediaItems()[3]->getFilename(), stills / "clip_1.mp4.2.jpg");

    // Reading the stored script has to make the pictures again under their old names, each from
    // its own video.
    std::filesystem::remove_all(stills.Path());
    const auto read = ReadScript(script->serialize());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->serialize(), script->serialize());
    EXPECT_THAT(WidthOf("clip_1.mp4.jpg"), testing::StartsWith("64"));
    EXPECT_THAT(WidthOf("clip_1.mp4.2.jpg"), testing::StartsWith("96"));
}

TEST_F(Stills, needAFolder) {
    // Without a folder to write to, the switch has no effect and the script holds just the media.
    const auto generator = MakeGenerator(application->media);
    generator->setEnableInsertVideoThumbnails(true, "");
    EXPECT_EQ(Render(*generator)->getMediaItems(), application->media);
}

TEST_F(Stills, stayWithTheirVideosInWhicheverOrderThoseAreRenderedLater) {
    const zarvoapi::MediaList& media = application->media;
    // The same items with a and b swapped, so b now comes first and would be the first to ask for
    // the plain name.
    const zarvoapi::MediaList changed{media[0], media[2], media[1], media[3]};
    const std::string stored = script->serialize();
    RenderWithStills(changed);
    // The file already there belongs to a, and rendering b first must not overwrite it.
    EXPECT_THAT(WidthOf("clip_1.mp4.jpg"), testing::StartsWith("64"));

    std::filesystem::remove_all(stills.Path());
    RenderWithStills(changed);
    // With the folder gone, b is first to take the plain name. The stored script still means a by
    // it, and this clash is what the rest of the test needs.
    ASSERT_THAT(WidthOf("clip_1.mp4.jpg"), testing::StartsWith("96"));
    const auto read = ReadScript(stored);
    ASSERT_TRUE(read);
    // The still at 1 must show a and the one at 3 must show b, whatever path each of them has now.
    for (const auto& [still, width] : {std::pair(1, "64"), {3, "96"}}) {
        EXPECT_THAT(test::Probe(read->getMediaItems()[still]->getFilename(), "stream=width"),
                    testing::StartsWith(width));
    }
}

TEST_F(Stills, ofAVideoThatCannotBeReadShowNoOther) {
    std::filesystem::remove_all(stills.Path());
    std::filesystem::remove(application->media[1]->getFilename());
    const auto again = RenderWithStills(application->media);
    // The item stays in the script although no picture could be made. Its path must not be the one
    // given to b, or a would be announced by the wrong video.
    EXPECT_FALSE(std::filesystem::exists(again->getMediaItems()[1]->getFilename()));
    EXPECT_TRUE(std::filesystem::exists(again->getMediaItems()[3]->getFilename()));
}

TEST_F(Stills, aStoredTextCannotHaveOneWrittenWhereItLikes) {
    // Has to exist, as the path through "inner/.." could not be resolved without it, and the third
    // case would then prove nothing.
    std::filesystem::create_directory(stills / "inner");
    for (const char* name : {"profile.jpg", "clip_1.mp4.sh", "inner/../clip_1.mp4.9.jpg"}) {
        SCOPED_TRACE(name);
        const std::string list = R"("mediaItemIds":[)";
        const std::string id =
            InsertThumbnailHelpers::generateThumbnailId(application->media[1]->getId(), stills / name);
        std::string text = script->serialize();
        text.insert(text.find(list) + list.size(), '"' + id + "\",");

        // The script as a whole is still read; just the picture is not written.
        EXPECT_TRUE(ReadScript(text));
        EXPECT_FALSE(std::filesystem::exists(stills / name));
    }
}

}
}
