/*
 * Reads a theme's files by path, with the names resolved by the base class. Failures come back
 * from the content library's own calls.
 */
#include "highlight/theme/FileSystemFileLoader.h"

#include "content/Loading.h"

namespace morvik::zarvo {

std::unique_ptr<FileLoader> FileSystemFileLoader::createSubDirectoryLoader(const std::string& name) const {
    // The joined path becomes the new loader's folder, so nested loaders add up.
    return std::make_unique<FileSystemFileLoader>(getFilename(name));
}

bool FileSystemFileLoader::loadFile(const std::string& name, tilano::StreamReader& reader) const {
    return reader.ReadFromFile(getCandidates(name));
}

Ref<fx::SceneLoader> FileSystemFileLoader::loadScene(const std::string& name) const {
    return fx::SceneLoader::CreateInstance(getContentPath(name));
}

bool FileSystemFileLoader::loadLibraries(const std::string& name) const {
    return tilano::LoadLibraries(getContentPath(name), {}, /*prepare=*/true);
}

}
