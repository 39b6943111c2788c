/*
 * Gathers photos for a film, runs the program that makes it and reports what the run cost.
 * RunFilmProgram measures any such program; MakeFilm puts the command line together, calls it, and
 * reads the frame count from the finished film. The photos lie in one temporary folder that all
 * calls in the process share.
 */
#include "benchmarks/Films.h"

#include "benchmarks/Ratio.h"
#include "platform/codecs/X264Settings.h"
#include "testing/BuildPaths.h"
#include "testing/DeviceRoot.h"
#include "testing/Program.h"
#include "testing/engine/Clips.h"

#include <algorithm>
#include <chrono>

namespace morvik::bench {

std::string EncodingOptions() {
    return std::string("-c:v libx264 -preset ") + platform::kX264Preset + " -x264-params " + platform::kX264Params +
           " -b:v 3M -g 60";
}

Paths NaturePhotos(size_t count) {
    Paths all(std::filesystem::directory_iterator("/usr/share/backgrounds/mate/nature"), {});
    std::ranges::sort(all);

    // A film takes its photos in the order of their names.
    static const test::TemporaryFolder folder;
    // Four digits from the start keep the order of names equal to that of the photos: 1009.jpg
    // sorts before 1010.jpg, where 9.jpg would come after 10.jpg.
    constexpr size_t kFirstName = 1000;
    Paths photos;
    for (size_t i = 0; i < count; ++i) {
        photos.push_back(folder / (std::to_string(kFirstName + i) + ".jpg"));
        // Of twelve photos, the thirteenth name takes all[0] again. The folder outlives the call,
        // so a later call meets names that exist already, and copying over them without this
        // option would throw.
        copy_file(all[i % all.size()], photos.back(), std::filesystem::copy_options::skip_existing);
    }
    return photos;
}

FilmRun RunFilmProgram(std::vector<std::string> words) {
    constexpr std::chrono::minutes kPatience(20);
    constexpr double kKibibytesPerMebibyte = 1024;
    // Copied before the words are moved away, since the error message still needs it.
    const std::string program = words[0];
    test::ProgramEnding ending;
    const double seconds = SecondsOfOneCall([&] { ending = test::RunProgram(std::move(words), kPatience); });
    if (ending.exitCode != 0) {
        throw std::runtime_error(program + " failed: " + ending.output);
    }
    return {.seconds = seconds,
            .processorSeconds = ending.processorSeconds,
            .peakMebibytes = static_cast<double>(ending.peakKibibytes) / kKibibytesPerMebibyte};
}

FilmRun MakeFilm(const Paths& photos, const std::string& theme) {
    const auto film = test::DeviceRoot() / "film.mp4";
    std::vector<std::string> words{FILM_SCRIPT, "--theme", theme, "-o", film};
    words.insert(words.end(), photos.begin(), photos.end());
    setenv("MORVIK_BUILD", test::BuildFolder().c_str(), /*replace=*/true);
    FilmRun run = RunFilmProgram(std::move(words));
    run.frames = std::stoi(test::Probe(film, "stream=nb_frames"));
    return run;
}

}
