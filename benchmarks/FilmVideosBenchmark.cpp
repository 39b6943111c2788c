// scripts/film on eight videos in the theme "drift" against the ffmpeg program, which joins the same videos into as
// many frames with the exporter's settings. Both are timed from the start of their process to its exit.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "testing/Program.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/Clips.h"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <sstream>

using namespace morvik;

namespace {

// For each kind of video, Measure makes eight clips, then times our film and ffmpeg's join of them
// in turns. JoinWithFfmpeg gets the frame count of our film from the same round, so the two times
// compare directly. The clips are made before any timing. The best time of each side and our
// highest memory peak are reported.
constexpr int kVideoCount = 8;
// Equals the xfade duration of 0.5 s at 30 fps in JoinWithFfmpeg, so the two have to change
// together.
constexpr int kFadeFrames = 15;

struct VideoKind {
    // The size is written with a colon, as ffmpeg's scale filter takes it, and the coding is a
    // piece of its command line.
    std::string what;
    std::string size;
    std::string coding;
    bool isUpright = false;
};

const VideoKind kKinds[] = {
    {"1080p H.264", "1920:1080", "libx264 -pix_fmt yuv420p -preset veryfast -b:v 16M"},
    {"upright 1080p H.264", "1920:1080", "libx264 -pix_fmt yuv420p -preset veryfast -b:v 16M", true},
    {"4K HEVC", "3840:2160", "libx265 -pix_fmt yuv420p -preset ultrafast -x265-params log-level=none -b:v 40M"},
    {"4K HEVC of 10 bits", "3840:2160",
     "libx265 -pix_fmt yuv420p10 -preset ultrafast -x265-params log-level=none -b:v 40M"},
};

// No word may hold a space.
void RunFfmpeg(const std::string& arguments) {
    constexpr std::chrono::minutes kPatience(5);
    std::istringstream words("ffmpeg -v error -nostdin -y " + arguments);
    // Splits at white space and involves no shell, so quotes would be passed on as they are.
    const std::istream_iterator<std::string> word(words);
    if (const auto ending = test::RunProgram({word, {}}, kPatience); ending.exitCode != 0) {
        throw std::runtime_error("ffmpeg failed: " + ending.output);
    }
}

// A second's pan over a photo with a camera's grain, from one key frame to the next, again and again: coding 4K takes
// long. Each has a name of its own.
bench::Paths MakeVideos(const test::TemporaryFolder& folder, const VideoKind& kind) {
    const std::string original = folder / "original.mp4";
    // One photo is repeated as frames 1/30 s apart, and the crop moves 3 pixels a frame, to 87 at
    // frame 29. The noise changes with each frame. The 30 frames form one group behind a single
    // key frame, which lets the copies below be strung together without encoding.
    RunFfmpeg("-i " + bench::NaturePhotos(1).front().string() +
              " -frames:v 30 -vf scale=4800:-2,loop=-1:1,setpts=N/30/TB,crop=3840:2160:3*n,scale=" + kind.size +
              ",noise=alls=12:allf=t -r 30 -g 30 -c:v " + kind.coding + " " + original);
    bench::Paths videos;
    for (int i = 0; i < kVideoCount; ++i) {
        videos.push_back(folder / ("video" + std::to_string(i) + ".mp4"));
        // Nine repeats after the first pass make ten seconds. An upright video has the same coded
        // pictures and differs in its rotation tag alone.
        RunFfmpeg("-stream_loop 9 -i " + original + " -c copy" + (kind.isUpright ? " -metadata:s:v rotate=-90 " : " ") +
                  videos.back().string());
    }
    return videos;
}

void JoinWithFfmpeg(const bench::Paths& videos, const VideoKind& kind, int frames, const std::string& output) {
    // Seven fades of 15 frames overlap, so the videos need 105 frames more than the film has. For
    // 495 frames each gets (495 + 105) / 8 + 1 = 76, which makes 8 * 76 - 105 = 503, and -frames:v
    // cuts the rest.
    const int framesEach = (frames + (kVideoCount - 1) * kFadeFrames) / kVideoCount + 1;
    const std::string fit = kind.isUpright ? "scale=-2:720,pad=1280:720:-1" : "scale=1280:720";
    std::ostringstream inputs;
    std::ostringstream scaled;
    std::ostringstream joined;
    for (int i = 0; i < kVideoCount; ++i) {
        inputs << "-t " << static_cast<double>(framesEach) / bench::kFilmFps << " -i " << videos[i].string() << ' ';
        scaled << '[' << i << ']' << fit << ",format=yuv420p,fps=30[v" << i << "];";
        if (i > 0) {
            // The first fade joins [v0] and [v1], and each later one joins the [film] so far with
            // the next video. With 76 frames each, fade i starts at frame 61 * i, counted from the
            // start of the film.
            joined << (i > 1 ? ";[film][v" : "[v0][v") << i << "]xfade=duration=0.5:offset="
                   << static_cast<double>(i * (framesEach - kFadeFrames)) / bench::kFilmFps << "[film]";
        }
    }
    RunFfmpeg(inputs.str() + "-filter_complex " + scaled.str() + joined.str() + " -map [film] -frames:v " +
              std::to_string(frames) + " " + bench::EncodingOptions() + " " + output);
    // Had the inputs run out early, ffmpeg would still succeed with a shorter film, and its time
    // would not be comparable.
    bench::Require(std::stoi(test::Probe(output, "stream=nb_frames")) == frames, "as many frames");
}

void Measure(const VideoKind& kind) {
    constexpr int kRounds = 2;
    constexpr double kMostMebibytes = 1024;
    const test::TemporaryFolder folder;
    const bench::Paths videos = MakeVideos(folder, kind);
    // The minima start above any real time and the maximum at 0, so the first round replaces them.
    double ours = 1e9, theirs = 1e9, peak = 0;
    for (int round = 0; round < kRounds; ++round) {
        const bench::FilmRun film = bench::MakeFilm(videos, "drift");
        ours = std::min(ours, film.seconds);
        peak = std::max(peak, film.peakMebibytes);
        theirs = std::min(
            theirs, bench::SecondsOfOneCall([&] { JoinWithFfmpeg(videos, kind, film.frames, folder / "joined.mp4"); }));
    }
    bench::Report("a film of " + kind.what + " / ffmpeg, frame for frame", ours / theirs, 1);
    bench::Report("its peak memory, MiB", peak, kMostMebibytes);
}

}

int main() {
    for (const VideoKind& kind : kKinds) {
        Measure(kind);
    }
}
