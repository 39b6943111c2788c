/*
 * Keeps one manager per package folder and opens assets by name beneath it. A folder is resolved
 * to its canonical path, which is the key of a process-wide map guarded by a mutex. Opening turns
 * a name into a path, maps that file and, if the manager says so, moves the bytes before anyone
 * sees them.
 */
#include "assets/AssetManager.h"

#include "assets/Asset.h"
#include "jni/JavaText.h"
#include "jni/NativeObjects.h"
#include "platform/DevicePath.h"
#include "platform/Package.h"

#include <map>
#include <mutex>

namespace fs = std::filesystem;
using namespace morvik::platform;

std::shared_ptr<AAssetManager> AAssetManager::Of(const std::string& folder) {
    std::error_code error;
    const fs::path canonical = fs::canonical(DevicePath(folder), error);
    if (error || !fs::is_directory(canonical, error)) {
        return nullptr;
    }

    // Never emptied: callers of AAssetManager_fromJava keep a plain pointer.
    static auto& managers = *new std::map<fs::path, std::shared_ptr<AAssetManager>>;
    static auto& mutex = *new std::mutex;
    std::lock_guard lock(mutex);
    // A folder seen for the first time gets a null entry here, which is filled below under the
    // same lock, so two threads can't make two managers.
    auto& manager = managers[canonical];
    if (!manager) {
        manager = std::make_shared<AAssetManager>();
        manager->folder = canonical;
    }
    return manager;
}

fs::path AAssetManager::PathOf(const std::string& name) const {
    const fs::path relative = fs::path(name).lexically_normal();
    // Normalising comes first: "a/../b" becomes "b" and passes, while "a/../../b" becomes "../b"
    // and is refused.
    if (relative.empty() || relative.is_absolute() || *relative.begin() == "..") {
        return {};
    }
    return folder / relative;
}

AAssetManager* AAssetManager_fromJava(JNIEnv* env, jobject assetManager) {
    return native_objects::Find<AAssetManager>(env, assetManager).get();
}

AAsset* AAssetManager_open(AAssetManager* manager, const char* name, int /*mode*/) {
    if (!manager || !name) {
        return nullptr;
    }
    const auto file = RegularFile::Open(manager->PathOf(FromModifiedUtf8(name)));
    auto asset = file ? AAsset::Map(*file) : nullptr;
    if (asset && manager->misalignsAssets) {
        asset->Misalign();
    }
    // Gives up ownership: the caller must end it with AAsset_close. A failure arrives here as
    // null.
    return asset.release();
}

namespace morvik::platform {

AAssetManager* OpenPackage(const std::string& folder) {
    return AAssetManager::Of(folder).get();
}

// Acts on assets opened from now on, for everyone who uses this folder, since they share the
// manager.
void MisalignAssets(AAssetManager* manager) {
    manager->misalignsAssets = true;
}

}
