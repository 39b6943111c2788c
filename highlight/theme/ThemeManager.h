#pragma once

#include "content/AssetFile.h"
#include "highlight/api/IThemeManager.h"
#include "highlight/theme/Theme.h"
#include "view/FxScene.h"

#include <map>

namespace morvik::zarvo {

// Reads a content root: the built-in themes below "themes", then the tracks of "music". It also finds the end plate in
// "endplates", and has the engine take shared assets from "shared". It never changes, and any thread may use it.
class ThemeManager final : public zarvoapi::IThemeManager, public std::enable_shared_from_this<ThemeManager> {
public:
    // What cannot be read is traced and left out, and so are the themes after a broken one.
    explicit ThemeManager(const std::string& path);
    ThemeManager(const tilano::AssetManagerObject& assetManager, const std::string& path);
    explicit ThemeManager(std::unique_ptr<FileLoader> rootLoader);

    std::shared_ptr<zarvoapi::ITheme> findTheme(const std::string& uri) const override;
    unsigned getThemeCount() const override { return m_themes.size(); }
    std::shared_ptr<zarvoapi::ITheme> getTheme(unsigned index) const override;
    unsigned getMusicCount() const override { return m_music.size(); }
    std::shared_ptr<const zarvoapi::IMusicItem> getMusic(unsigned index) const override;
    std::shared_ptr<const zarvoapi::IMusicItem> getMusic(const std::string& id) const override;
    bool hasMusic(const std::string& id) const override { return m_musicById.contains(id); }

    const std::vector<std::shared_ptr<Theme>>& getThemes() const { return m_themes; }
    Ref<fx::SceneLoader> loadDefaultEndplate() const;
    // A new scene from that loader, or null. Waits for the render thread.
    Ref<fx::FxScene> loadDefaultEndplateScene() const;
    // Shared assets come from the content root that called this last.
    void RegisterContext() const;

private:
    bool loadThemes();
    bool loadTheme(std::unique_ptr<FileLoader> loader);
    bool registerTheme(const std::shared_ptr<Theme>& theme);
    bool loadMusic();
    void registerThemeMusic(const zarvoapi::MusicList& items);

    const std::shared_ptr<ZarvoSession> m_session = ZarvoSession::GetSession();
    const std::unique_ptr<FileLoader> m_rootLoader;
    std::map<std::string, std::shared_ptr<Theme>> m_themesByUri;
    std::vector<std::shared_ptr<Theme>> m_themes;
    std::map<std::string, std::shared_ptr<const zarvoapi::IMusicItem>> m_musicById;
    zarvoapi::MusicList m_music;
};

}
