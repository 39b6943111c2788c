#pragma once

#include <filesystem>

namespace morvik::content {

// Writes "themes", "shared" and, last, "endplates" below the root. It runs the engine in tool mode meanwhile.
void WriteSceneFolders(const std::filesystem::path& root);

}
