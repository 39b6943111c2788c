/*
 * Declares the loader for content that lies in ordinary files.
 */
#pragma once

#include "highlight/theme/FileLoader.h"

namespace morvik::zarvo {

// A folder of the file system.
class FileSystemFileLoader final : public FileLoader {
public:
    explicit FileSystemFileLoader(const std::string& folder) : FileLoader(folder) {}

    std::unique_ptr<FileLoader> createSubDirectoryLoader(const std::string& name) const override;
    bool loadFile(const std::string& name, tilano::StreamReader& reader) const override;
    Ref<fx::SceneLoader> loadScene(const std::string& name) const override;
    // getMediaFilename is not overridden, since the base's path already names a file that others
    // can open.
    bool loadLibraries(const std::string& name) const override;
};

}
