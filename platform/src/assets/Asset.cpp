/*
 * Maps a whole file read-only and serves its bytes through the C asset calls. Buffer, length and
 * reads all go through one span over the shared storage, and only AAsset_read moves the position,
 * which starts at 0. The asset belongs to whoever receives it until AAsset_close deletes it.
 */
#include "assets/Asset.h"

#include <sys/mman.h>

#include <algorithm>
#include <climits>

std::unique_ptr<AAsset> AAsset::Map(const morvik::platform::RegularFile& file) {
    const auto size = static_cast<size_t>(file.Size());
    const size_t mappedSize = std::max<size_t>(size, 1);  // an empty file has an address too
    void* mapping = mmap(nullptr, mappedSize, PROT_READ, MAP_PRIVATE, file.Descriptor(), 0);
    if (mapping == MAP_FAILED) {
        return nullptr;
    }
    auto asset = std::make_unique<AAsset>();
    // The deleter keeps the mapped size: an empty file unmaps 1 byte although its span has length
    // 0.
    asset->storage.reset(static_cast<const std::byte*>(mapping), [=](auto) { munmap(mapping, mappedSize); });
    asset->bytes = {asset->storage.get(), size};
    return asset;
}

void AAsset::Misalign() {
    std::shared_ptr<std::byte[]> copy(new std::byte[bytes.size() + 1]);
    std::ranges::copy(bytes, copy.get() + 1);
    bytes = {copy.get() + 1, bytes.size()};
    // Drops the old bytes, so this comes after the copy, and pointers handed out earlier end here.
    storage = copy;
}

const void* AAsset_getBuffer(AAsset* asset) {
    return asset->bytes.data();
}

off_t AAsset_getLength(AAsset* asset) {
    return static_cast<off_t>(asset->bytes.size());
}

int AAsset_read(AAsset* asset, void* destination, size_t count) {
    const auto left = asset->bytes.subspan(asset->position);
    // With 10 bytes, position 8 and count 5 this takes 2, and at the end 0. INT_MAX keeps the
    // result within the return type.
    const auto taken = left.first(std::min<size_t>({count, left.size(), INT_MAX}));
    std::ranges::copy(taken, static_cast<std::byte*>(destination));
    asset->position += taken.size();
    return static_cast<int>(taken.size());
}

void AAsset_close(AAsset* asset) {
    delete asset;
}
