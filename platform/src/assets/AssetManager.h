#pragma once

#include "android/asset_manager.h"

#include <atomic>
#include <filesystem>
#include <memory>
#include <string>

struct AAssetManager {
    std::filesystem::path folder;  // canonical
    std::atomic<bool> misalignsAssets = false;

    // The one manager of that folder; null when there is no such folder.
    static std::shared_ptr<AAssetManager> Of(const std::string& folder);

    // Where the asset of that UTF-8 name would lie; empty for a name that points outside the package.
    std::filesystem::path PathOf(const std::string& name) const;
};
