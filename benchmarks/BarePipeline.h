#pragma once

#include <filesystem>
#include <vector>

namespace morvik::bench {

// The yardstick for whole films: the least that makes one of zooming, cross-fading JPEG photos at 720p, with nothing of
// ours in it. Two textured quads on a pbuffer are read back, and converted and encoded on another thread with the
// exporter's settings, into a bare H.264 stream without sound. Throws when anything fails.
void RunBarePipeline(const std::vector<std::filesystem::path>& photos, int frames, const std::filesystem::path& output);

}
