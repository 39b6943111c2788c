#pragma once

#include "content/StreamReader.h"
#include "view/SceneLoader.h"

#include <json/forwards.h>

#include <memory>
#include <string>

namespace morvik::zarvo {

// What describes a theme's folder, and the music folder.
inline constexpr char kManifestFile[] = "manifest.json";

// "root", "root.tln" and the names of its other variants all give "root.android.tln".
std::string getPlatformNormalizedTlnFilename(std::string name);

// One folder of a content root, in the file system or in the application's package. Names are relative to it.
class FileLoader {
public:
    virtual ~FileLoader() = default;

    virtual std::unique_ptr<FileLoader> createSubDirectoryLoader(const std::string& name) const = 0;
    virtual bool loadFile(const std::string& name, tilano::StreamReader& reader) const = 0;
    // These two read the platform's variant of the file. A missing scene shows only when it is loaded.
    virtual Ref<fx::SceneLoader> loadScene(const std::string& name) const = 0;
    virtual bool loadLibraries(const std::string& name) const = 0;

    // The whole path; in a package, from its root.
    std::string getFilename(const std::string& name) const;
    // The same for those who can open only files of the file system.
    virtual std::string getMediaFilename(const std::string& name) const { return getFilename(name); }
    // Traces why it fails.
    bool parseJson(const std::string& name, Json::Value& value) const;
    void traceJsonError(const std::string& name, const std::string& error) const;

protected:
    explicit FileLoader(const std::string& folder) : m_folder(folder) {}

    String concatDirectory(const std::string& name) const;
    String getContentPath(const std::string& name) const;
    tilano::DefaultFilenameGenerator getCandidates(const std::string& name) const;
    void pushDirectory(const std::string& name) { m_folder = concatDirectory(name); }

private:
    String m_folder;
};

}
