#pragma once

#include "android/asset_manager.h"
#include "assets/RegularFile.h"

#include <cstddef>
#include <memory>
#include <span>

// The bytes of a file, mapped into memory. It keeps no descriptor, so any number of assets can be open.
struct AAsset {
    std::shared_ptr<const std::byte[]> storage;
    std::span<const std::byte> bytes;
    size_t position = 0;

    // Null when the file can't be mapped.
    static std::unique_ptr<AAsset> Map(const morvik::platform::RegularFile& file);

    // Moves the bytes to an odd address.
    void Misalign();
};
