/*
 * Makes clips by writing raw frames and samples to temporary files for ffmpeg to encode, and reads
 * films by having ffmpeg decode them to raw bytes. The programs go through Run, which fails the
 * test on a bad exit code but still returns. Frame numbers travel as colours: RawFrames paints
 * FrameColor, and ReadFrameNumbers turns a decoded pixel back with FrameNumberOf. Clicks and
 * FindClicks do the like for times in sound.
 */
#include "testing/engine/Clips.h"

#include "testing/Program.h"
#include "testing/TemporaryFolder.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <sstream>

namespace morvik::test {
namespace {

constexpr int kRate = 44100;
constexpr int kBytesPerPixel = 4;

// Each of red, green and blue is one digit of the number, in base 6.
constexpr int kLevels = 6;
// The levels are 20, 63, 106, 149, 192 and 235, so a channel may be off by up to 21 after coding
// and still be read as the right digit.
constexpr int kLowestLevel = 20;
constexpr int kLevelStep = 43;
constexpr int kChannelShifts[] = {24, 16, 8};

using Words = std::vector<std::string>;

// Splits at whitespace and knows no quotes, so a path that may hold a space has to be pushed as a
// word of its own, as AppendInput does.
void Append(Words& words, const std::string& options) {
    std::istringstream text(options);
    words.insert(words.end(), std::istream_iterator<std::string>(text), {});
}

void AppendInput(Words& words, const std::string& options, const std::filesystem::path& file) {
    Append(words, options + " -i");
    words.push_back(file);
}

std::string Run(const Words& words) {
    const ProgramEnding ending = RunProgram(words);
    // A program that ran out of time has no exit code, and an empty optional does not equal 0, so
    // that fails the test too.
    EXPECT_EQ(ending.exitCode, 0) << words[0] << ": " << ending.output;
    return ending.output;
}

std::string Decode(const std::filesystem::path& film, const std::string& options) {
    const TemporaryFolder folder;
    // The output's name has no ending from which ffmpeg could tell the format, so the options must
    // name it with -f.
    RunFfmpeg({"-i", film}, options, folder / "raw");
    return folder.Read("raw");
}

std::string RawFrames(const ClipRecipe& recipe) {
    std::string bytes;
    for (int frame = 0; frame < recipe.frames; ++frame) {
        for (int i = 0; i < recipe.width * recipe.height; ++i) {
            // At the default 64 by 48, the mark covers columns 0 to 15 and rows 0 to 11.
            const bool isMark = i % recipe.width < recipe.width / 4 && i / recipe.width < recipe.height / 4;
            const uint32_t color = isMark ? 0xffffffff : FrameColor(frame);
            for (const int shift : kChannelShifts) {
                bytes.push_back(static_cast<char>(color >> shift));
            }
        }
    }
    return bytes;
}

// Rounds to the nearest sample, so that a product just below a whole number does not lose one;
// 0.01 s is 441 samples.
size_t SampleAt(double seconds) {
    return static_cast<size_t>(std::llround(seconds * kRate));
}

}

void RunFfmpeg(const Words& inputs, const std::string& options, const std::filesystem::path& output) {
    // With -nostdin ffmpeg leaves the test program's input alone, and with -y it overwrites the
    // output without asking.
    Words words{"ffmpeg", "-v", "error", "-nostdin", "-y"};
    words.insert(words.end(), inputs.begin(), inputs.end());
    Append(words, options);
    words.push_back(output);
    Run(words);
}

uint32_t FrameColor(int number) {
    uint32_t color = 0xff;
    for (const int shift : kChannelShifts) {
        // Red holds the lowest digit. 100 is 4 + 4 * 6 + 2 * 36, which gives the levels 192, 192
        // and 106, so 0xc0c06aff. From 216 on the colours repeat.
        color |= static_cast<uint32_t>(kLowestLevel + number % kLevels * kLevelStep) << shift;
        number /= kLevels;
    }
    return color;
}

int FrameNumberOf(uint32_t color) {
    int number = 0;
    int weight = 1;
    for (const int shift : kChannelShifts) {
        const int level = static_cast<uint8_t>(color >> shift);
        // Half a step is added so that the division rounds to the nearest level: 180 gives (180 -
        // 20 + 21) / 43 = 4, the digit of 192.
        number += weight * std::min((level - kLowestLevel + kLevelStep / 2) / kLevelStep, kLevels - 1);
        weight *= kLevels;
    }
    return number;
}

std::filesystem::path ClipRecipe::Make(const std::filesystem::path& path) const {
    const TemporaryFolder folder;
    Words inputs;
    if (frames > 0) {
        const std::string size = std::to_string(width) + "x" + std::to_string(height);
        // Raw video has no header, so size, pixel format and rate must stand before the -i of
        // their file.
        AppendInput(inputs, "-f rawvideo -pix_fmt rgb24 -s " + size + " -r " + std::to_string(fps),
                    folder.Write("frames", RawFrames(*this)));
    }
    if (!sound.empty()) {
        const std::string_view bytes(reinterpret_cast<const char*>(sound.data()), sound.size() * sizeof(float));
        AppendInput(inputs, "-f f32le -ac 1 -ar " + std::to_string(kRate), folder.Write("sound", bytes));
    }
    // A clip to be turned is first encoded into the temporary folder. It keeps its file name,
    // since the ending picks the format, and the second run then writes it to path.
    const auto encoded = rotation == 0 ? path : folder / path.filename();
    RunFfmpeg(inputs, (frames > 0 ? "-pix_fmt yuv420p -g 10 " : "") + options, encoded);
    if (rotation != 0) {  // only a copied stream takes one, and counts it anticlockwise
        RunFfmpeg({"-i", encoded}, "-c copy -metadata:s:v rotate=" + std::to_string(-rotation), path);
    }
    return path;
}

std::vector<float> Tone(double hertz, double seconds, float level) {
    std::vector<float> sound(SampleAt(seconds));
    for (size_t i = 0; i < sound.size(); ++i) {
        sound[i] = level * static_cast<float>(std::sin(2 * std::numbers::pi * hertz * static_cast<double>(i) / kRate));
    }
    return sound;
}

std::vector<float> Clicks(const std::vector<double>& times, double seconds) {
    const std::vector<float> beep = Tone(2000, 0.01, 0.8f);
    // The extra length lets a beep that starts at the very end be copied whole; the resize below
    // cuts off what runs over.
    std::vector<float> sound(SampleAt(seconds) + beep.size());
    for (const double time : times) {
        std::ranges::copy(beep, &sound.at(SampleAt(time)));
    }
    sound.resize(SampleAt(seconds));
    return sound;
}

std::vector<double> FindClicks(const std::vector<float>& sound, float level) {
    const size_t quietSpell = SampleAt(0.05);
    std::vector<double> times;
    // Begins as if a quiet spell had just passed, so that a click on the first sample counts.
    size_t quiet = quietSpell;
    for (size_t i = 0; i < sound.size(); ++i) {
        const bool isLoud = std::abs(sound[i]) > level;
        // The spell is 2205 samples. A 2000 Hz beep passes through zero for only a few samples at
        // a time, so it gives one time, that of its first loud sample. Clicks with less silence
        // than that between them count as one.
        if (isLoud && quiet >= quietSpell) {
            times.push_back(static_cast<double>(i) / kRate);
        }
        quiet = isLoud ? 0 : quiet + 1;
    }
    return times;
}

float PeakOf(const std::vector<float>& sound, double from, double to) {
    float peak = 0;
    // Takes from up to but not including to, cut off at the end of the sound; an empty range gives
    // 0.
    for (size_t i = SampleAt(from); i < std::min(SampleAt(to), sound.size()); ++i) {
        peak = std::max(peak, std::abs(sound[i]));
    }
    return peak;
}

std::vector<Picture> ReadFrames(const std::filesystem::path& film, int width, int height) {
    const std::string scale = "scale=" + std::to_string(width) + ":" + std::to_string(height);
    // Passthrough keeps ffmpeg from doubling or dropping frames to even out the rate, and vflip
    // puts the bottom row first, as Picture's constructor takes it.
    const std::string bytes = Decode(film, "-an -fps_mode passthrough -f rawvideo -pix_fmt rgba -vf " + scale +
                                               ":flags=area+accurate_rnd+full_chroma_int,vflip");
    const size_t frameSize = static_cast<size_t>(width) * height * kBytesPerPixel;
    std::vector<Picture> frames;
    for (size_t at = 0; at + frameSize <= bytes.size(); at += frameSize) {
        frames.emplace_back(width, height, std::vector<uint8_t>(&bytes[at], &bytes[at] + frameSize));
    }
    return frames;
}

std::vector<int> ReadFrameNumbers(const std::filesystem::path& film) {
    constexpr int side = 16;
    std::vector<int> numbers;
    for (const Picture& frame : ReadFrames(film, side, side)) {
        // The middle is clear of the white mark, which reaches over only 4 of the 16 columns and
        // rows.
        numbers.push_back(FrameNumberOf(frame.At(side / 2, side / 2)));
    }
    return numbers;
}

std::vector<float> ReadSound(const std::filesystem::path& film) {
    // The pan filter takes the first channel as it is, where -ac 1 would mix them all. No shell is
    // involved, so the bar needs no quoting.
    const std::string bytes = Decode(film, "-vn -af pan=mono|c0=c0 -f f32le -ar " + std::to_string(kRate));
    std::vector<float> sound(bytes.size() / sizeof(float));
    // Copied as bytes, since the string's buffer holds chars and not floats.
    std::copy_n(bytes.data(), sound.size() * sizeof(float), reinterpret_cast<char*>(sound.data()));
    return sound;
}

std::string Probe(const std::filesystem::path& film, const std::string& entries) {
    return Run({"ffprobe", "-v", "error", "-show_entries", entries, "-of", "csv=p=0", film});
}

}
