#pragma once

#include "android/asset_manager.h"
#include "core/text/StringEncoded.h"
#include "jni/JavaClasses.h"

#include <memory>

namespace morvik::tilano {

// Either may hold nothing.
using AssetManagerObject = jni::Object<jni::android::content::res::AssetManager>;
using ContextObject = jni::Object<jni::android::content::Context>;

struct AssetCloser {
    void operator()(AAsset* asset) const { AAsset_close(asset); }
};
using OwnedAsset = std::unique_ptr<AAsset, AssetCloser>;

// An asset of the manager's package, which the caller closes; null when there is none. Any thread may ask.
AAsset* OpenAssetFile(const AssetManagerObject& assetManager, const String& path);

}
