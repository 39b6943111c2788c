/*
 * Checks the finished content rather than the code that makes it. The themes are loaded once from
 * a folder and once from a package, and ExpectWhole asks the same of both. The last test reads
 * each track's samples through Recording, and compares sums of energy around the seam of the loop
 * and around the beats.
 */
#include "highlight/theme/BuiltInThemes.h"
#include "highlight/theme/Theme.h"
#include "highlight/theme/ThemeManager.h"
#include "testing/BuildPaths.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Clips.h"
#include "testing/highlight/RunningSession.h"
#include "testing/java/JavaPackage.h"

#include <gmock/gmock.h>

#include <fstream>
#include <numeric>
#include <set>
#include <span>

namespace morvik::content {
namespace {

namespace fs = std::filesystem;
using ::testing::IsEmpty;

// The 16-bit levels of a track, left and right in turn.
class Recording {
public:
    // Takes all that follows the first 44 bytes for sound, so the file must have a header of just
    // that size and nothing after the samples.
    explicit Recording(const fs::path& file) : m_levels((fs::file_size(file) - kHeaderBytes) / sizeof(int16_t)) {
        std::ifstream(file, std::ios::binary)
            .seekg(kHeaderBytes)
            .read(reinterpret_cast<char*>(m_levels.data()), m_levels.size() * sizeof(int16_t));
    }

    const std::vector<int16_t>& Levels() const { return m_levels; }

    double Energy(uint32_t fromMs, uint32_t lengthMs) const {
        // The stretch must lie within the recording, as subspan does not check it.
        const auto levels = std::span(m_levels).subspan(fromMs * kLevelsPerMs, lengthMs * kLevelsPerMs);
        // The 0.0 makes the sum a double; an integer would soon overflow. A single product still
        // fits an int.
        return std::inner_product(levels.begin(), levels.end(), levels.begin(), 0.0);
    }

    // Of the steps from sample to sample, which an attack has more of than a held note.
    double EdgeEnergy(uint32_t fromMs, uint32_t lengthMs) const {
        double energy = 0;
        for (size_t index = fromMs * kLevelsPerMs; index < (fromMs + lengthMs) * kLevelsPerMs; ++index) {
            // Two levels on is the next sample of the same channel. The stretch must therefore end
            // at least one sample before the recording does.
            const double step = m_levels[index + 2] - m_levels[index];
            energy += step * step;
        }
        return energy;
    }

private:
    static constexpr int kHeaderBytes = 44;
    // Two channels at 48 samples per millisecond, so 20 ms are 1920 levels.
    static constexpr size_t kLevelsPerMs = 2 * 48;

    std::vector<int16_t> m_levels;
};

class Catalogue : public ::testing::Test {
protected:
    void ExpectWhole(const zarvoapi::IThemeManager& themes) {
        // A failure here leaves only this function; the calling test goes on.
        ASSERT_EQ(themes.getThemeCount(), zarvo::kBuiltInThemeFolders.size());
        std::set<std::string> titles;
        for (unsigned index = 0; index < themes.getThemeCount(); ++index) {
            const auto theme = std::static_pointer_cast<zarvo::Theme>(themes.getTheme(index));
            SCOPED_TRACE(theme->getUri());
            // The insertion fails for a title that an earlier theme already has.
            EXPECT_TRUE(titles.insert(theme->getTitle()).second);
            EXPECT_TRUE(theme->loadThemeRootByIndex(0));
            // The zero theme must be without music, and every other theme must have some.
            EXPECT_EQ(theme->getMusicItems().empty(), theme->isZeroTheme());
            for (const auto& music : theme->getMusicItems()) {
                EXPECT_FALSE(music->getBeats().empty());
            }
        }
        // Stands at the end so that errors traced while the roots were loaded count as well.
        EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty());
    }

    // Declared before the session, so it is made first and outlives it.
    test::CapturedTraces traces;
    test::RunningSession session;
};

TEST_F(Catalogue, loadsFromAFolderWithItsIcons) {
    const auto themes = zarvoapi::IThemeManager::New(test::BuiltInContent());
    ExpectWhole(*themes);
    EXPECT_EQ(test::Probe(themes->getTheme(0)->getIconFilename(), "stream=codec_name"), "png\n");
}

TEST_F(Catalogue, loadsFromAPackage) {
    const test::JavaPackage package;
    fs::copy(test::BuiltInContent(), package / "content", fs::copy_options::recursive);
    ExpectWhole(*zarvoapi::IThemeManager::New(package.assets.Get(), "content"));
}

TEST_F(Catalogue, everyTrackIsLoudUnclippedOnItsBeatsAndFollowsItself) {
    const auto themes = zarvoapi::IThemeManager::New(test::BuiltInContent());
    // Without this, an empty catalogue would pass, as the loop would check nothing.
    ASSERT_GE(themes->getMusicCount(), 3u);
    for (unsigned index = 0; index < themes->getMusicCount(); ++index) {
        const auto music = themes->getMusic(index);
        SCOPED_TRACE(music->getId());
        // The seam checks below count back from the stated end, which has to be the file's own.
        EXPECT_DOUBLE_EQ(std::stod(test::Probe(music->getFilename(), "stream=duration")),
                         music->getEndTimeMs() / 1000.0);

        const Recording recording(music->getFilename());
        const auto [lowest, highest] = std::ranges::minmax(recording.Levels());
        // The minus turns the level into an int first, so even -32768 has a positive counterpart.
        EXPECT_THAT(std::max<int>(-lowest, highest), ::testing::AllOf(::testing::Gt(12000), ::testing::Lt(30000)));

        // Neither a click nor a hole where it starts again.
        constexpr uint32_t kSeamMs = 200;
        constexpr uint32_t kInstantMs = 10;
        const uint32_t endMs = music->getEndTimeMs();
        const std::vector<int16_t>& levels = recording.Levels();
        // Continues the line through the last two samples: after 100 and 110 it expects 120.
        // Levels alternate between the channels, so the left one's last are second and fourth from
        // the end.
        const int expected = 2 * levels.end()[-2] - levels.end()[-4];  // of the left channel, straight on
        EXPECT_NEAR(levels.front(), expected, 300);
        // Compares the last 10 ms with the 10 ms that began 30 ms before the end; a track that
        // breaks off into silence fails.
        EXPECT_GT(recording.Energy(endMs - kInstantMs, kInstantMs),
                  recording.Energy(endMs - 3 * kInstantMs, kInstantMs) / 4);
        EXPECT_GT(recording.Energy(endMs - kSeamMs, kSeamMs), recording.Energy(0, kSeamMs) / 10);

        constexpr uint32_t kWindowMs = 20;
        double before = 0;
        double after = 0;
        for (const auto& beat : music->getBeats()) {
            // A beat at 0 has nothing before it. Any other main beat must come at 20 ms or later,
            // or the unsigned subtraction would wrap.
            if (beat.type == beat.kMain && beat.timeMs > 0) {
                before += recording.EdgeEnergy(beat.timeMs - kWindowMs, kWindowMs);
                after += recording.EdgeEnergy(beat.timeMs, kWindowMs);
            }
        }
        // Summed over the track, so one soft beat does no harm. A track with no main beat after 0
        // fails, since 0 is not greater than 0.
        EXPECT_GT(after, 1.5 * before);
    }
}

}
}
