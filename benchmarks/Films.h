#pragma once

// The format of a film, and what the benchmarks of whole films share.

#include <filesystem>
#include <string>
#include <vector>

namespace morvik::bench {

inline constexpr int kFilmWidth = 1280;
inline constexpr int kFilmHeight = 720;
inline constexpr int kFilmFps = 30;

using Paths = std::vector<std::filesystem::path>;

// That many of the nature photos, of one to four megapixels, which come round again after twelve.
Paths NaturePhotos(size_t count);

// One run of scripts/film, from the start of its process to the end.
struct FilmRun {
    int frames = 0;
    double seconds = 0;
    double processorSeconds = 0;
    double peakMebibytes = 0;
};

// Throws when there is no film.
FilmRun MakeFilm(const Paths& photos, const std::string& theme);

}
