#pragma once

#include <string>

#include "android/asset_manager.h"

namespace morvik::platform {

// The manager of the assets in a folder, which may be a device path; null when there is no such folder.
MORVIK_PLATFORM_API AAssetManager* OpenPackage(const std::string& folder);

// From now on the manager's assets lie at odd addresses, as those of a badly packed package do on a phone.
MORVIK_PLATFORM_API void MisalignAssets(AAssetManager* manager);

}
