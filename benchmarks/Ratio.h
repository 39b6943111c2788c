#pragma once

#include <functional>
#include <string_view>

namespace morvik::bench {

using Work = std::function<void()>;

double SecondsOfOneCall(const Work& work);

// Measures again and again, for two seconds at least.
double MedianOf(const std::function<double()>& measure);

// What one call of `work` takes, as a median.
double SecondsOf(const Work& work);

// Times the two in short turns, so that both meet the same machine, and reports the median of work / yardstick.
void CompareWithYardstick(std::string_view what, double goal, const Work& work, const Work& yardstick);

// Prints one line with the figure beside its goal, which is an upper limit. A miss is told, not failed.
void Report(std::string_view what, double figure, double goal);

// Ends the program with a failure unless it holds. Work that fails is fast, and would meet any goal.
void Require(bool holds, const char* what);

}
