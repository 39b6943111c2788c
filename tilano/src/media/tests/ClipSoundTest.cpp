/*
 * Checks that a sound holds one device line however often it is sought while its track is still
 * starting. The track blocks in Start until the test signals it, each device counts its line into
 * a counter that the test owns, and the test reads that counter after each seek.
 */
#include "media/ClipSound.h"

#include "media/tests/Fakes.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

// Starts when the test lets it.
struct SlowTrack : FakeTrack {
    using FakeTrack::FakeTrack;

    bool Start(RealFloat) override { return mayStart.Wait(); }

    ManualResetEvent mayStart;
};

// Has a line until it is cleared.
struct FakeDevice : IAudioDevice {
    explicit FakeDevice(std::atomic<int>& lines) : IAudioDevice(kUnbounded, 0, 0), m_lines(lines) { ++m_lines; }
    ~FakeDevice() override { Clear(); }

    // The exchange yields true once, so a second Clear, such as the destructor's, subtracts 0 and
    // the line is counted out once.
    void Clear() override { m_lines -= m_hasLine.exchange(false); }
    bool Open(const Ref<IMediaReaderTrack>&) override { return true; }
    bool Play() override { return true; }
    bool Pause() override { return true; }
    void SetVolume(RealFloat) override {}
    RealFloat GetCurrentPosition() const override { return 0; }
    MediaStatus GetStatus() const override { return MediaStatus::Active; }
    void Skip(RealFloat) override {}

private:
    std::atomic<int>& m_lines;
    std::atomic<bool> m_hasLine = true;
};

TEST(ClipSound, thatIsSoughtWhileItStartsKeepsNoLineForThePlacesOnTheWay) {
    const auto track = MakeRef<SlowTrack>(MediaTrackType::Audio);
    std::atomic<int> lines = 0;
    ClipSound sound(track, [&lines] { return MakeRef<FakeDevice>(lines); });
    for (const RealFloat time : {10, 20, 30}) {
        sound.Follow({.now = time, .hasLeapt = true});
        EXPECT_EQ(lines, 1) << time;
    }
    // Without this, a thread that is waiting in Start would never return.
    track->mayStart.Signal();
}

}
}
