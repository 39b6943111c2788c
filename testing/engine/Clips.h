#pragma once

// Small clips to play, and what is in a film. Both go through the ffmpeg programs, so that our codecs are checked
// against something other than themselves. A program that fails, fails the test.

#include "testing/Picture.h"

#include <filesystem>
#include <string>
#include <vector>

namespace morvik::test {

// The words before the options, which have spaces between them, name the inputs.
void RunFfmpeg(const std::vector<std::string>& inputs, const std::string& options, const std::filesystem::path& output);

// Colours that tell a frame's number, below 216, also after lossy coding. 0xRRGGBBAA.
uint32_t FrameColor(int number);
// That of the nearest such colour.
int FrameNumberOf(uint32_t color);

// Frame n is filled with FrameColor(n), but for a white mark over the top left quarter of its width and height.
//     const auto clip = ClipRecipe{.frames = 60, .sound = Tone(440, 2)}.Make(folder / "clip.mp4");
//     const auto song = ClipRecipe{.frames = 0, .sound = Clicks({0.5, 1}, 2)}.Make(folder / "song.mp3");
struct ClipRecipe {
    int frames = 30;
    int fps = 30;
    int width = 64;
    int height = 48;
    int rotation = 0;          // the degrees by which a player is to turn it clockwise; MP4 and MOV only
    std::vector<float> sound;  // one channel at 44100 Hz; none leaves out the track
    std::string options;       // for ffmpeg's output, with spaces between; the ending of the name picks the rest

    // Returns the path.
    std::filesystem::path Make(const std::filesystem::path& path) const;
};

// Sound at 44100 Hz.
std::vector<float> Tone(double hertz, double seconds, float level = 0.5f);
// Silence, but for a short beep that starts at each of the times.
std::vector<float> Clicks(const std::vector<double>& times, double seconds);
// The times at which the sound rises above the level after a quiet spell.
std::vector<double> FindClicks(const std::vector<float>& sound, float level = 0.2f);
// The largest magnitude between two times.
float PeakOf(const std::vector<float>& sound, double from, double to);

// Every frame of a film, or the one of a photo, upright and scaled to that size.
std::vector<Picture> ReadFrames(const std::filesystem::path& film, int width, int height);
// The FrameNumberOf the middle of each.
std::vector<int> ReadFrameNumbers(const std::filesystem::path& film);
// Its left channel at 44100 Hz.
std::vector<float> ReadSound(const std::filesystem::path& film);
// What ffprobe tells of the entries, such as "stream=codec_name,width": a line for each stream, commas between values.
std::string Probe(const std::filesystem::path& film, const std::string& entries);

}
