/*
 * Serves a theme's files from the application's assets through a weak reference to the asset
 * manager. Each load first takes a strong object from it and gives false or null if there is none;
 * the base class supplies the paths.
 */
#include "highlight/theme/AndroidAssetFileLoader.h"

#include "content/Loading.h"
#include "core/io/Path.h"
#include "jni/JObject.h"

namespace morvik::zarvo {

AndroidAssetFileLoader::AndroidAssetFileLoader(const tilano::AssetManagerObject& assetManager,
                                               const std::string& folder)
    : FileLoader(folder), m_assetManager(assetManager) {}

std::unique_ptr<FileLoader> AndroidAssetFileLoader::createSubDirectoryLoader(const std::string& name) const {
    // A copy takes the weak reference along, so this works even when the manager is gone. Only the
    // copy's folder is changed.
    auto loader = std::make_unique<AndroidAssetFileLoader>(*this);
    loader->pushDirectory(name);
    return loader;
}

bool AndroidAssetFileLoader::loadFile(const std::string& name, tilano::StreamReader& reader) const {
    const tilano::AssetManagerObject assets = m_assetManager.Get();
    return assets.IsSet() && reader.ReadFromAsset(assets, getCandidates(name));
}

Ref<fx::SceneLoader> AndroidAssetFileLoader::loadScene(const std::string& name) const {
    const tilano::AssetManagerObject assets = m_assetManager.Get();
    return assets.IsSet() ? fx::SceneLoader::CreateInstance(assets, getContentPath(name)) : nullptr;
}

bool AndroidAssetFileLoader::loadLibraries(const std::string& name) const {
    const tilano::AssetManagerObject assets = m_assetManager.Get();
    return assets.IsSet() && tilano::LoadLibraries(getContentPath(name), assets, /*prepare=*/true);
}

// A package is a folder.
std::string AndroidAssetFileLoader::getMediaFilename(const std::string& name) const {
    // Puts the manager's own folder in front of the path within the package. Without a manager,
    // only the path within the package is left.
    const tilano::AssetManagerObject assets = m_assetManager.Get();
    return assets.IsSet() ? ConcatenatePaths(assets.Call<String>("getFolder"), concatDirectory(name)).ToStdString()
                          : getFilename(name);
}

}
