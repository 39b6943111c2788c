#pragma once

#include <functional>
#include <string_view>

namespace morvik::bench {

// Seconds that one call of `work` takes: the best of several rounds, each long enough to time.
double SecondsOf(const std::function<void()>& work);

// Times the two in turns, so that both meet the same machine, and reports work / yardstick.
double CompareWithYardstick(std::string_view what, double goal, const std::function<void()>& work,
                            const std::function<void()>& yardstick);

// Prints one line with the figure beside its goal, which is an upper limit. A miss is told, not failed.
void Report(std::string_view what, double figure, double goal);

}
