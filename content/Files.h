#pragma once

#include <json/value.h>

#include <filesystem>
#include <string>
#include <string_view>

// What the folders of a content root have in common. All of this program throws when it fails.
namespace morvik::content {

inline constexpr char kFormatVersion[] = "1.0";

// Both make the folder if it is missing.
void WriteFile(const std::filesystem::path& path, std::string_view bytes);
void WriteJson(const std::filesystem::path& path, const Json::Value& root);

// The "titles" of a theme or a track.
Json::Value Titles(const std::string& englishTitle);

}
