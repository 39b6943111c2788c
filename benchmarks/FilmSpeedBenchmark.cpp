// scripts/film on 20 photos in the theme "drift" against a bare pipeline that makes as many frames of the same photos,
// both from the start of the process to its exit.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "testing/BuildPaths.h"
#include "testing/TemporaryFolder.h"

#include <algorithm>
#include <cstdio>

using namespace morvik;

namespace {

// Runs both programs in turns for three rounds and compares the fastest run of each. Our film
// comes first in a round, because its number of frames is what MakeBareFilm passes to
// BarePipeline. With equal counts the plain ratio of the seconds is a ratio frame for frame.
bench::FilmRun MakeBareFilm(const bench::Paths& photos, int frames) {
    const test::TemporaryFolder folder;
    std::vector<std::string> words{test::BuildFolder() / "bin" / "BarePipeline", std::to_string(frames),
                                   folder / "bare.h264"};
    words.insert(words.end(), photos.begin(), photos.end());
    bench::FilmRun run = bench::RunFilmProgram(std::move(words));
    run.frames = frames;
    return run;
}

// Other load on the machine can only lengthen a run, so the shortest tells most about the program.
// `runs` must not be empty.
bench::FilmRun TellFastest(const char* what, const std::vector<bench::FilmRun>& runs) {
    const bench::FilmRun run = std::ranges::min(runs, {}, &bench::FilmRun::seconds);
    std::printf("  %s: %d frames in %.1f s, with %.1f s of processor time\n", what, run.frames, run.seconds,
                run.processorSeconds);
    return run;
}

}

int main() {
    constexpr double kGoal = 1.05;
    constexpr int kRounds = 3;
    const bench::Paths photos = bench::NaturePhotos(20);
    std::vector<bench::FilmRun> ours;
    std::vector<bench::FilmRun> bare;
    // Taking turns spreads a slow change of the machine, such as its warming up, over both sides.
    for (int round = 0; round < kRounds; ++round) {
        ours.push_back(bench::MakeFilm(photos, "drift"));
        bare.push_back(MakeBareFilm(photos, ours.back().frames));
    }
    const bench::FilmRun film = TellFastest("scripts/film", ours);
    const bench::FilmRun yardstick = TellFastest("bare pipeline", bare);
    bench::Report("a film of 20 photos / the bare pipeline, frame for frame", film.seconds / yardstick.seconds, kGoal);
}
