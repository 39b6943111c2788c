#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

namespace morvik::test {

struct ProgramEnding {
    std::optional<int> exitCode;  // 128 + n after signal n; none when the time ran out and the child was killed
    std::string output;           // standard output and standard error together
    double processorSeconds = 0;  // of all its threads
    long peakKibibytes = 0;       // resident
};

// Runs the program that the first word names, without a shell, and waits for its end.
ProgramEnding RunProgram(std::vector<std::string> words,
                         std::chrono::milliseconds timeLimit = std::chrono::seconds(60));

}
