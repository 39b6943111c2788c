// scripts/film in every theme, from process start to exit, against the time that its film plays.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "highlight/theme/BuiltInThemes.h"

using namespace morvik;

int main() {
    const bench::Paths photos = bench::NaturePhotos(8);
    for (const std::string theme : zarvo::kBuiltInThemeFolders) {
        const bench::FilmRun run = bench::MakeFilm(photos, theme);
        bench::Report("export in \"" + theme + "\" / real time", run.seconds * bench::kFilmFps / run.frames, 1);
    }
}
