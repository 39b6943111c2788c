/*
 * Times work on a steady clock and prints each figure beside its limit. A turn finds the time of
 * one call from a batch, and MedianOf repeats a measurement and takes the middle one. A comparison
 * divides two neighbouring turns within each sample, so a slow spell of the machine tends to weigh
 * on both.
 */
#include "benchmarks/Ratio.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <vector>

namespace morvik::bench {
namespace {

using Clock = std::chrono::steady_clock;

// Calls in ever larger batches until one is long enough to time. Those before it warm the caches.
double SecondsInOneTurn(const Work& work) {
    constexpr std::chrono::milliseconds kShortestBatch(5);
    for (long calls = 1;; calls *= 2) {
        const auto start = Clock::now();
        for (long call = 0; call < calls; ++call) {
            work();
        }
        // Work of 1 ms is called 1, 2, 4 and then 8 times; only the last batch reaches 5 ms, and
        // its time is divided by 8.
        if (const std::chrono::duration<double> taken = Clock::now() - start; taken >= kShortestBatch) {
            return taken.count() / static_cast<double>(calls);
        }
    }
}

}

double SecondsOfOneCall(const Work& work) {
    const auto start = Clock::now();
    work();
    return std::chrono::duration<double>(Clock::now() - start).count();
}

double MedianOf(const std::function<double()>& measure) {
    constexpr size_t kFewestSamples = 9;
    constexpr std::chrono::seconds kShortestTime(2);
    std::vector<double> samples;
    // Both limits have to be met, so slow work still gets nine samples.
    for (const auto start = Clock::now(); samples.size() < kFewestSamples || Clock::now() - start < kShortestTime;) {
        samples.push_back(measure());
    }
    std::ranges::sort(samples);
    return samples[samples.size() / 2];
}

double SecondsOf(const Work& work) {
    return MedianOf([&] { return SecondsInOneTurn(work); });
}

void CompareWithYardstick(std::string_view what, double goal, const Work& work, const Work& yardstick) {
    Report(what, MedianOf([&] { return SecondsInOneTurn(work) / SecondsInOneTurn(yardstick); }), goal);
}

void Report(std::string_view what, double figure, double goal) {
    // The text need not end in a null, so its length is passed as the precision.
    std::printf("%-72.*s %8.2f   goal %5.2f%s\n", static_cast<int>(what.size()), what.data(), figure, goal,
                figure <= goal ? "" : "   MISSED");
    std::fflush(stdout);
}

void Require(bool holds, const char* what) {
    if (!holds) {
        std::fprintf(stderr, "no figure without %s\n", what);
        // Ends at once, without destructors or exit handlers.
        std::_Exit(EXIT_FAILURE);
    }
}

}
