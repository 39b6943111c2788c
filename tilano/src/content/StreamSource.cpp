/*
 * Opens one packaged asset through the Android asset manager and loads it into a new Deserializer.
 * A missing manager, an asset that cannot be opened and content that is refused each leave a debug
 * trace and give null, so callers must test the result. apkName serves the traces alone.
 */
#include "content/StreamSource.h"

namespace morvik::tilano {

Ref<Deserializer> OpenStreamSourceAsset(const AssetManagerObject& assetManager, const String& apkName,
                                        const String& assetName) {
    if (!assetManager) {
        Debug::Trace(TraceLevel::Debug, "[StreamSource] LoadAPK, assetManager=NULL, ApkName=%s, AssetName=%s.\n",
                     apkName, assetName);
        return nullptr;
    }
    AAsset* asset = OpenAssetFile(assetManager, assetName);
    if (!asset) {
        Debug::Trace(TraceLevel::Debug,
                     "[StreamSource] LoadAPK, cannot open asset: asset=%p, ApkName=%s, AssetName=%s.\n", asset, apkName,
                     assetName);
        return nullptr;
    }
    auto reader = MakeRef<Deserializer>();
    if (!reader->Load(asset)) {
        Debug::Trace(TraceLevel::Debug,
                     "[StreamSource] LoadAPK, load asset failed: asset=%p, ApkName=%s, AssetName=%s.\n", asset, apkName,
                     assetName);
        return nullptr;
    }
    return reader;
}

}
