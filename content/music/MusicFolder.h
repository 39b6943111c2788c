#pragma once

#include <json/value.h>

#include <filesystem>
#include <string>

namespace morvik::content {

// Writes "music" below the root: every track with its beat map and, last, the manifest.
void WriteMusicFolder(const std::filesystem::path& root);

// An entry for the "music" of a theme's manifest. Themes share their tracks, so it points into the music folder.
Json::Value MusicItemForTheme(const std::string& trackName);

}
