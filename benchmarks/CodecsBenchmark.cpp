// Our reader and writer against the ffmpeg program, which stands on the same libraries and does the same work.
// Its times include the start of its process.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "platform/codecs/ClipReader.h"
#include "platform/codecs/FilmWriter.h"
#include "platform/codecs/Still.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/Clips.h"

using namespace morvik;
using namespace morvik::platform;

namespace {

// Three measures, of reading, of reading HDR and of writing, each make their clips with ffmpeg
// before the clock runs, then give CompareWithYardstick our work and ffmpeg's. ReadPictures and
// WriteFilm are our side. They check that the work was done in full, so that lost pictures cannot
// pass for speed. MeasureWriting uses ReadPictures also to get its input, outside the measured
// time.
constexpr int kFrames = 120;
constexpr FilmSettings kFilm{.width = bench::kFilmWidth,
                             .height = bench::kFilmHeight,
                             .fps = bench::kFilmFps,
                             .videoBitrate = 3'000'000,
                             .audioBitrate = 256'000};

// A moving test pattern, with a key frame every two seconds.
std::string MakeClip(const std::filesystem::path& path, const std::string& size) {
    test::RunFfmpeg({"-f", "lavfi", "-i", "testsrc2=rate=30:size=" + size},
                    "-frames " + std::to_string(kFrames) + " -g 60 -preset veryfast", path);
    return path;
}

// Hands the pixels of each picture to `use`, from the clip's start until Read has no more. The
// clip must come from MakeClip, or at least have kFrames pictures.
template <class Use>
void ReadPictures(const std::string& clip, Use use) {
    const auto reader = ClipReader::Open({clip}, {});
    reader->Start(0);
    int count = 0;
    while (const auto picture = reader->Video()->Read()) {
        use(picture->pixels);
        ++count;
    }
    bench::Require(count == kFrames, "all pictures of the clip");
}

void WriteFilm(const std::string& path, const std::vector<std::shared_ptr<Pixels>>& pictures) {
    const auto writer = FilmWriter::Open(path, kFilm);
    for (int64_t i = 0; i < std::ssize(pictures); ++i) {
        // The time is in nanoseconds. Multiplying before dividing keeps rounding errors from
        // adding up: at 30 fps picture 1 is at 33,333,333 and picture 3 at exactly 100,000,000.
        writer->Consume({pictures[i], i * 1'000'000'000 / kFilm.fps});
    }
    bench::Require(writer->Finish(), "a finished film");
}

void MeasureReading(const test::TemporaryFolder& folder) {
    const std::string clip = MakeClip(folder / "1080p.mp4", "1920x1080");
    // At 2.5 s the picture lies about 15 after the key frame at 2 s, so decoding forward from a
    // key frame counts as well as the seek. ffmpeg's -ss stands before -i, which makes it seek in
    // the input too instead of decoding from the start.
    bench::CompareWithYardstick(
        "1080p: open, seek and one picture / ffmpeg", 1,
        [&] { bench::Require(CaptureStill(clip, 2.5) != nullptr, "a still"); },
        [&] { test::RunFfmpeg({"-ss", "2.5", "-i", clip}, "-frames 1 -pix_fmt rgba -f null", "-"); });
    bench::CompareWithYardstick(
        "1080p: every picture as RGBA / ffmpeg", 1, [&] { ReadPictures(clip, [](const auto&) {}); },
        [&] { test::RunFfmpeg({"-i", clip}, "-pix_fmt rgba -f null", "-"); });
}

void MeasureHdr(const test::TemporaryFolder& folder) {
    const std::string clip = folder / "hdr.mp4";
    // Turns the BT.709 test pattern into 10-bit HLG in BT.2020 with SDR white at 203 nits. The
    // -color options tag the stream accordingly, so that readers can tell it is HDR.
    test::RunFfmpeg({"-i", MakeClip(folder / "sdr.mp4", "1920x1080")},
                    "-vf zscale=pin=bt709:tin=bt709:min=bt709:p=bt2020:t=arib-std-b67:m=bt2020nc:npl=203 "
                    "-pix_fmt yuv420p10 -color_primaries bt2020 -color_trc arib-std-b67 -colorspace bt2020nc "
                    "-preset veryfast",
                    clip);
    bench::CompareWithYardstick(
        "1080p HDR: every picture as RGBA / ffmpeg", 1, [&] { ReadPictures(clip, [](const auto&) {}); },
        [&] {
            // ffmpeg has to tone-map as well to end in SDR: to linear light in floats, to BT.709
            // primaries, through the Hable curve and back to the BT.709 transfer.
            test::RunFfmpeg({"-i", clip},
                            "-vf zscale=t=linear:npl=203,format=gbrpf32,zscale=p=bt709,tonemap=hable,zscale=t=bt709 "
                            "-pix_fmt rgba -f null",
                            "-");
        });
}

void MeasureWriting(const test::TemporaryFolder& folder) {
    const std::string clip = MakeClip(folder / "720p.mp4", "1280x720");
    std::vector<std::shared_ptr<Pixels>> pictures;
    ReadPictures(clip, [&](const auto& pixels) { pictures.push_back(pixels); });
    // Y4M is uncompressed, so the yardstick spends next to no time on decoding its input.
    const std::string yuv = folder / "720p.y4m";
    test::RunFfmpeg({"-i", clip}, "", yuv);

    // The yardstick has no conversion and no sound: what we take beyond it is what does not overlap.
    bench::CompareWithYardstick(
        "720p: a film from RGBA / x264 alone", 1.2, [&] { WriteFilm(folder / "ours.mp4", pictures); },
        [&] { test::RunFfmpeg({"-i", yuv}, bench::EncodingOptions(), folder / "theirs.mp4"); });
}

}

int main() {
    const test::TemporaryFolder folder;
    MeasureReading(folder);
    MeasureHdr(folder);
    MeasureWriting(folder);
}
