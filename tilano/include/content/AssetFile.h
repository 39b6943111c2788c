#pragma once

#include "core/text/StringEncoded.h"

#include <memory>

struct AAsset;

namespace morvik::jni {
template <class JavaClass>
class Object;
class AssetManager;
}

namespace morvik::tilano {

// An android.content.res.AssetManager, or none.
using AssetManagerObject = jni::Object<jni::AssetManager>;

struct AssetCloser {
    void operator()(AAsset* asset) const;
};
using OwnedAsset = std::unique_ptr<AAsset, AssetCloser>;

// An asset of the manager's package, which the caller closes; null when there is none. Any thread may ask.
AAsset* OpenAssetFile(const AssetManagerObject& assetManager, const String& path);

}
