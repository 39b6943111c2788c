/*
 * Reads themes and music from one content root during construction and then answers lookups from
 * memory. The public constructors wrap their path in a file loader and delegate to the third,
 * which reads the themes first and the music folder second; that order decides whose track wins a
 * shared id. Both catalogues are held twice, in a vector for the order and the index and in a map
 * for the URI or id, and the two are filled together so that they agree. Lookups answer an unknown
 * key or index with null.
 */
#include "highlight/theme/ThemeManager.h"

#include "content/LibraryManager.h"
#include "content/PlatformContext.h"
#include "core/diagnostics/Trace.h"
#include "highlight/theme/AndroidAssetFileLoader.h"
#include "highlight/theme/BuiltInThemes.h"
#include "highlight/theme/FileSystemFileLoader.h"
#include "highlight/theme/JsonText.h"
#include "host/HostLock.h"
#include "jni/JObject.h"

namespace zarvoapi {

std::shared_ptr<IThemeManager> IThemeManager::New(const std::string& path) {
    return std::make_shared<morvik::zarvo::ThemeManager>(path);
}

std::shared_ptr<IThemeManager> IThemeManager::New(jobject assetManager, const std::string& path) {
    return std::make_shared<morvik::zarvo::ThemeManager>(morvik::tilano::AssetManagerObject(assetManager), path);
}

}

namespace morvik::zarvo {

namespace {

// Loads the libraries that scenes share from one folder.
class SharedFolderContext final : public tilano::PlatformContext {
public:
    // Owns its loader, since RegisterContext() hands the context over to the library manager and
    // nothing ties it to the ThemeManager afterwards.
    explicit SharedFolderContext(std::unique_ptr<FileLoader> loader) : m_loader(std::move(loader)) {}

    Payload LoadSharedAsset(const String& name) override { return m_loader->loadLibraries(name.ToStdString()); }

private:
    const std::unique_ptr<FileLoader> m_loader;
};

}

ThemeManager::ThemeManager(const std::string& path) : ThemeManager(std::make_unique<FileSystemFileLoader>(path)) {}

ThemeManager::ThemeManager(const tilano::AssetManagerObject& assetManager, const std::string& path)
    : ThemeManager(std::make_unique<AndroidAssetFileLoader>(assetManager, path)) {}

// The two steps are independent: when the second theme is broken, the first stays in the catalogue
// and the music folder is still read.
ThemeManager::ThemeManager(std::unique_ptr<FileLoader> rootLoader) : m_rootLoader(std::move(rootLoader)) {
    if (!loadThemes()) {
        Debug::Trace(TraceLevel::Error, "Problem loading themes\n");
    }
    if (!loadMusic()) {
        Debug::Trace(TraceLevel::Error, "Problem loading music\n");
    }
}

// The context is built before the lock is taken, so the render thread is held up just for the
// exchange.
void ThemeManager::RegisterContext() const {
    auto context = std::make_unique<SharedFolderContext>(m_rootLoader->createSubDirectoryLoader("shared"));
    const fx::AutoHostLock lock;  // the render thread may be loading a scene through the context that this ends
    tilano::LibraryManager::Instance().RegisterPlatform(std::move(context));
}

// Registers the context first, so shared assets resolve to this content root even when a theme
// fails and the loop ends early.
bool ThemeManager::loadThemes() {
    RegisterContext();
    const auto themes = m_rootLoader->createSubDirectoryLoader("themes");
    for (const char* folder : kBuiltInThemeFolders) {
        if (!loadTheme(themes->createSubDirectoryLoader(folder))) {
            Debug::Trace(TraceLevel::Error, "ThemeManager::loadThemes(): Failed to load theme '%s'\n", folder);
            return false;
        }
    }
    return true;
}

bool ThemeManager::loadTheme(std::unique_ptr<FileLoader> loader) {
    const std::shared_ptr<Theme> theme = Theme::CreateThemeFromFileLoader(std::move(loader));
    if (!theme) {
        Debug::Trace(TraceLevel::Error, "Failed to load theme\n");
        return false;
    }
    // A theme whose URI is taken counts as a failed load, and so ends the loop in loadThemes()
    // too.
    return registerTheme(theme);
}

bool ThemeManager::registerTheme(const std::shared_ptr<Theme>& theme) {
    // Returning before the push_back keeps a rejected theme out of the vector, and its music out
    // of the track list.
    if (!m_themesByUri.emplace(theme->getUri(), theme).second) {
        return false;
    }
    m_themes.push_back(theme);
    registerThemeMusic(theme->getMusicItems());
    return true;
}

bool ThemeManager::loadMusic() {
    const auto folder = m_rootLoader->createSubDirectoryLoader("music");
    const std::string path = folder->getFilename(kManifestFile);

    Json::Value file;
    if (!folder->parseJson(kManifestFile, file)) {
        Debug::Trace(TraceLevel::Error, "ThemeManager::loadMusic(): Failed to load music manifest! %s\n", path);
        return false;
    }
    try {
        // The const operator[] gives a null value for a missing member instead of inserting one. A
        // missing version thus reads as an empty string and is refused below.
        const Json::Value& manifest = std::as_const(file)["musicManifest"];
        if (const std::string version = manifest["manifestVersion"].asString(); version != "1.0") {
            Debug::Trace(TraceLevel::Error, "ThemeManager::loadMusic(): Invalid music manifest version (%s)! %s\n",
                         version, path);
            return false;
        }
        // The whole list is built before its first track is registered. One malformed entry
        // throws, and then no track of the folder is added.
        registerThemeMusic(ThemeMusicItem::CreateThemeMusicFromJson(manifest["musicList"], *folder));
        return true;
    } catch (const std::exception& error) {
        folder->traceJsonError(kManifestFile, error.what());
        return false;
    }
}

// The first track of an id stays.
void ThemeManager::registerThemeMusic(const zarvoapi::MusicList& items) {
    for (const auto& item : items) {
        // The map decides: if a theme brought "extra", the folder's "extra" is dropped from the
        // vector as well, and the indices have no gap.
        if (m_musicById.emplace(item->getId(), item).second) {
            m_music.push_back(item);
        }
    }
}

std::shared_ptr<zarvoapi::ITheme> ThemeManager::findTheme(const std::string& uri) const {
    const auto found = m_themesByUri.find(uri);
    return found == m_themesByUri.end() ? nullptr : found->second;
}

// Valid indices run from 0 to getThemeCount() - 1; the count itself already gives null.
std::shared_ptr<zarvoapi::ITheme> ThemeManager::getTheme(unsigned index) const {
    return index < m_themes.size() ? m_themes[index] : nullptr;
}

std::shared_ptr<const zarvoapi::IMusicItem> ThemeManager::getMusic(unsigned index) const {
    if (index >= m_music.size()) {
        Debug::Trace(TraceLevel::Warning, "ThemeManager::getThemeMusic(%d): index out of bounds!\n", index);
        return nullptr;
    }
    return m_music[index];
}

std::shared_ptr<const zarvoapi::IMusicItem> ThemeManager::getMusic(const std::string& id) const {
    const auto found = m_musicById.find(id);
    if (found == m_musicById.end()) {
        Debug::Trace(TraceLevel::Warning, "ThemeManager::loadMusicItem(): ID \"%s\" not found!\n", id);
        return nullptr;
    }
    return found->second;
}

// Nothing is cached, so the file is looked up again with each call.
Ref<fx::SceneLoader> ThemeManager::loadDefaultEndplate() const {
    return m_rootLoader->createSubDirectoryLoader("endplates")->loadScene("endplate.tln");
}

Ref<fx::FxScene> ThemeManager::loadDefaultEndplateScene() const {
    const Ref<fx::SceneLoader> loader = loadDefaultEndplate();
    return loader ? fx::FxScene::Create(loader, /*visible=*/false) : nullptr;
}

}
