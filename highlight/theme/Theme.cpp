/*
 * Builds a theme from its folder's manifest and answers questions from the lists read there.
 * CreateThemeFromFileLoader parses the file and lets readManifest fill the new object, which is
 * handed out only if all of it could be read. After that the methods only read, and loading a root
 * goes back to the loader for the scene.
 */
#include "highlight/theme/Theme.h"

#include "core/diagnostics/Trace.h"
#include "core/io/Path.h"
#include "highlight/theme/JsonText.h"
#include "highlight/theme/ThemeRoot.h"

#include <algorithm>
#include <stdexcept>

namespace morvik::zarvo {

std::shared_ptr<Theme> Theme::CreateThemeFromFileLoader(std::unique_ptr<FileLoader> loader) {
    // The constructor is private, so make_shared cannot be used. The loader has moved into the
    // theme, hence the reference to it there.
    std::shared_ptr<Theme> theme(new Theme(std::move(loader)));
    const FileLoader& folder = *theme->m_loader;

    Json::Value file;
    if (!folder.parseJson(kManifestFile, file)) {
        Debug::Trace(TraceLevel::Error, "Failed to parse theme manifest: %s\n", folder.getFilename(kManifestFile));
        return nullptr;
    }
    try {
        // The const access gives null for a missing member, where the other would insert one. So a
        // file without "brevanTheme" still yields a theme, with an empty URI and empty lists.
        theme->readManifest(std::as_const(file)["brevanTheme"]);
        return theme;
    } catch (const std::exception& error) {
        folder.traceJsonError(kManifestFile, error.what());
        return nullptr;
    }
}

void Theme::readManifest(const Json::Value& manifest) {
    m_manifestVersion = manifest["manifestVersion"].asString();
    m_uri = manifest["themeUri"].asString();
    for (const Json::Value& title : ElementsOf(manifest["titles"])) {
        m_titles.push_back(ThemeMusicItem::ParseTitle(title));
    }
    for (const Json::Value& root : ElementsOf(manifest["themeRoots"])) {
        addThemeRoots(root);
    }
    m_music = ThemeMusicItem::CreateThemeMusicFromJson(manifest["music"], *m_loader);
    for (const Json::Value& icon : ElementsOf(manifest["icons"])) {
        const std::string file = m_loader->getFilename(icon["file"].asString());
        m_icons.push_back({file, icon["widthPixels"].asUInt(), icon["heightPixels"].asUInt()});
    }
    for (const Json::Value& endPlate : ElementsOf(manifest["endPlateOverrides"])) {
        m_endPlateOverrides.push_back({endPlate["file"].asString()});
    }
    for (const Json::Value& id : ElementsOf(manifest["recommendedMusic"])) {
        m_recommendedMusic.push_back(id.asString());
    }
}

// A scene counts once for each of its markers, and at least once.
void Theme::addThemeRoots(const Json::Value& entry) {
    constexpr uint32_t kMostMarkers = 1000;  // the count is only the file's claim, and each costs memory

    const std::string file = entry["file"].asString();
    // With 3 markers the file gets the roots 0, 1 and 2; with none or 0, just root 0.
    const uint32_t markers = std::max(entry["markers"].asUInt(), 1u);
    if (markers > kMostMarkers) {
        // Ends the reading, so the whole theme is given up and not only this entry. Exactly 1000
        // still passes.
        throw std::runtime_error("Too many markers for " + file);
    }
    for (int32_t marker = 0; std::cmp_less(marker, markers); ++marker) {
        m_themeRoots.push_back({file, marker});
    }
}

std::string Theme::getTitle() const {
    return m_titles.empty() ? "" : m_titles.front().title;
}

std::string Theme::getIconFilename() const {
    return m_icons.empty() ? "" : RelativeToAbsolute(m_icons.front().file).ToStdString();
}

// The theme's own music comes first, then the recommended ids in the manifest's order. An id in
// both lists appears twice.
std::vector<std::string> Theme::getRecommendedMusicUris() const {
    std::vector<std::string> uris;
    for (const auto& item : m_music) {
        uris.push_back(item->getId());
    }
    uris.insert(uris.end(), m_recommendedMusic.begin(), m_recommendedMusic.end());
    return uris;
}

std::shared_ptr<ThemeRoot> Theme::loadThemeRoot(const ThemeRootData& data) const {
    // The data may come from a stored script, which must not be able to open any file it likes.
    if (std::ranges::find(m_themeRoots, data) == m_themeRoots.end()) {
        Debug::Trace(TraceLevel::Error, "Theme::loadThemeRoot(): '%s' has no root '%s' with marker %d\n", m_uri,
                     data.sceneFile, data.markerIndex);
        return nullptr;
    }
    // The scene is null when a package's asset manager has gone.
    return ThemeRoot::Load(m_loader->loadScene(data.sceneFile), data);
}

std::shared_ptr<ThemeRoot> Theme::loadThemeRootByIndex(unsigned index) const {
    // An index past the count throws, while data that is not listed gives an empty pointer.
    return loadThemeRoot(getThemeRootData(index));
}

bool Theme::hasMusicItem(const std::shared_ptr<const zarvoapi::IMusicItem>& item) const {
    // Another object with the same id counts as the theme's item. The null check must come first,
    // as the id is read from the item.
    return item && std::ranges::find(m_music, item->getId(), &zarvoapi::IMusicItem::getId) != m_music.end();
}

std::string Theme::getEndPlateOverrideFilename() const {
    // Only the first override counts, and its name comes without the theme's folder, unlike an
    // icon's.
    return m_endPlateOverrides.empty() ? "" : m_endPlateOverrides.front().file;
}

}
