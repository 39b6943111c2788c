#pragma once

#include "highlight/theme/FileLoader.h"
#include "jni/WeakRef.h"

namespace morvik::zarvo {

// A folder of the application's package. It does not keep the asset manager alive, and loads nothing once that is gone.
class AndroidAssetFileLoader final : public FileLoader {
public:
    AndroidAssetFileLoader(const tilano::AssetManagerObject& assetManager, const std::string& folder);

    std::unique_ptr<FileLoader> createSubDirectoryLoader(const std::string& name) const override;
    bool loadFile(const std::string& name, tilano::StreamReader& reader) const override;
    Ref<fx::SceneLoader> loadScene(const std::string& name) const override;
    bool loadLibraries(const std::string& name) const override;
    std::string getMediaFilename(const std::string& name) const override;

private:
    const jni::WeakRef<tilano::AssetManagerObject> m_assetManager;
};

}
