// The peak of scripts/film's resident memory must not grow with the number of photos.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/Clips.h"

using namespace morvik;

namespace {

constexpr size_t kFew = 10;
constexpr size_t kMany = 100;

// Of 12 megapixels, with a camera's grain. Each has a name of its own, so that none is taken for another.
bench::Paths MakeLargePhotos(const test::TemporaryFolder& folder) {
    const bench::Paths originals = bench::NaturePhotos(kMany);
    bench::Paths photos;
    for (size_t i = 0; i < kMany; ++i) {
        photos.push_back(folder / originals[i].filename());
        if (i < kFew) {
            test::RunFfmpeg({"-i", originals[i]}, "-vf scale=4000:3000,noise=alls=6 -q:v 3", photos[i]);
        } else {
            create_hard_link(photos[i % kFew], photos[i]);
        }
    }
    return photos;
}

}

int main() {
    constexpr double kMostMebibytes = 1024;
    const test::TemporaryFolder folder;
    const bench::Paths photos = MakeLargePhotos(folder);
    const double few = bench::MakeFilm({photos.begin(), photos.begin() + kFew}, "drift").peakMebibytes;
    const double many = bench::MakeFilm(photos, "drift").peakMebibytes;
    bench::Report("peak memory with 10 photos of 12 megapixels, MiB", few, kMostMebibytes);
    bench::Report("peak memory with 100 of them, MiB", many, kMostMebibytes);
    bench::Report("peak memory with 100 / with 10", many / few, 1.2);
}
