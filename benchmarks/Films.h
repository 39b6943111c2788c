#pragma once

// The format of a film, and what the benchmarks of whole films share.

#include <filesystem>
#include <string>
#include <vector>

namespace morvik::bench {

inline constexpr int kFilmWidth = 1280;
inline constexpr int kFilmHeight = 720;
inline constexpr int kFilmFps = 30;

// The exporter's, for the ffmpeg program.
std::string EncodingOptions();

using Paths = std::vector<std::filesystem::path>;

// That many of the nature photos, of one to four megapixels, which come round again after twelve.
Paths NaturePhotos(size_t count);

// One run of a program that makes a film, from the start of its process to the end.
struct FilmRun {
    int frames = 0;  // 0 when they were not counted
    double seconds = 0;
    double processorSeconds = 0;
    double peakMebibytes = 0;
};

// Throws when the program that the first word names fails.
FilmRun RunFilmProgram(std::vector<std::string> words);

// Has scripts/film make a film. Throws when there is none.
FilmRun MakeFilm(const Paths& photos, const std::string& theme);

}
