#pragma once

#include "highlight/api/IMusicItem.h"
#include "highlight/api/ITheme.h"
#include "highlight/session/ZarvoSession.h"
#include "highlight/theme/FileLoader.h"
#include "highlight/theme/ThemeMusicItem.h"
#include "highlight/theme/ThemeRootData.h"

namespace morvik::zarvo {

class ThemeRoot;

// A theme's folder, as its "manifest.json" describes it. It never changes, and any thread may use it.
class Theme final : public zarvoapi::ITheme {
public:
    // Of the plain theme, which shows the media as they are and with their own sound.
    static constexpr char kZeroThemeUri[] = "brevan:theme:zero";

    using Title = ThemeMusicItem::MusicTitle;

    struct Icon {
        std::string file;  // the whole path
        uint32_t widthPixels = 0;
        uint32_t heightPixels = 0;
    };

    struct EndPlateOverride {
        std::string file;  // as the manifest has it
    };

    // Empty, with a trace, when the manifest is missing or has a member of the wrong type.
    static std::shared_ptr<Theme> CreateThemeFromFileLoader(std::unique_ptr<FileLoader> loader);

    std::string getUri() const override { return m_uri; }
    std::string getTitle() const override;
    std::string getIconFilename() const override;
    std::vector<std::string> getRecommendedMusicUris() const override;

    unsigned getThemeRootDataCount() const { return m_themeRoots.size(); }
    // Throws std::out_of_range past the count.
    const ThemeRootData& getThemeRootData(unsigned index) const { return m_themeRoots.at(index); }
    // Waits for the render thread. Empty, with a trace, when it does not load or the manifest does not list it.
    std::shared_ptr<ThemeRoot> loadThemeRoot(const ThemeRootData& data) const;
    std::shared_ptr<ThemeRoot> loadThemeRootByIndex(unsigned index) const;

    // By its id.
    bool hasMusicItem(const std::shared_ptr<const zarvoapi::IMusicItem>& item) const;
    const zarvoapi::MusicList& getMusicItems() const { return m_music; }

    bool isZeroTheme() const { return m_uri == kZeroThemeUri; }
    // Empty when it has none.
    std::string getEndPlateOverrideFilename() const;

private:
    explicit Theme(std::unique_ptr<FileLoader> loader) : m_loader(std::move(loader)) {}

    void readManifest(const Json::Value& manifest);
    void addThemeRoots(const Json::Value& entry);

    const std::shared_ptr<ZarvoSession> m_session = ZarvoSession::GetSession();
    const std::unique_ptr<FileLoader> m_loader;
    std::string m_manifestVersion;
    std::string m_uri;
    std::vector<Title> m_titles;
    std::vector<ThemeRootData> m_themeRoots;
    zarvoapi::MusicList m_music;
    std::vector<Icon> m_icons;
    std::vector<EndPlateOverride> m_endPlateOverrides;
    std::vector<std::string> m_recommendedMusic;
};

}
