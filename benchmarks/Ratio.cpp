#include "benchmarks/Ratio.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <limits>

namespace morvik::bench {
namespace {

constexpr int kRounds = 9;
constexpr double kNever = std::numeric_limits<double>::infinity();

// Calls in ever larger batches, so that reading the clock does not count against short work.
double SecondsInOneRound(const std::function<void()>& work) {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds shortestRound(40);
    const auto start = Clock::now();
    long calls = 0;
    for (long batch = 1; Clock::now() - start < shortestRound; batch += batch / 2 + 1) {
        for (long i = 0; i < batch; ++i) {
            work();
        }
        calls += batch;
    }
    return std::chrono::duration<double>(Clock::now() - start).count() / static_cast<double>(calls);
}

}

double SecondsOf(const std::function<void()>& work) {
    double best = kNever;
    for (int round = 0; round < kRounds; ++round) {
        best = std::min(best, SecondsInOneRound(work));
    }
    return best;
}

double CompareWithYardstick(std::string_view what, double goal, const std::function<void()>& work,
                            const std::function<void()>& yardstick) {
    double bestWork = kNever;
    double bestYardstick = kNever;
    for (int round = 0; round < kRounds; ++round) {
        bestWork = std::min(bestWork, SecondsInOneRound(work));
        bestYardstick = std::min(bestYardstick, SecondsInOneRound(yardstick));
    }
    const double ratio = bestWork / bestYardstick;
    Report(what, ratio, goal);
    return ratio;
}

void Report(std::string_view what, double figure, double goal) {
    std::printf("%-72.*s %8.2f   goal %5.2f%s\n", static_cast<int>(what.size()), what.data(), figure, goal,
                figure <= goal ? "" : "   MISSED");
    std::fflush(stdout);
}

}
