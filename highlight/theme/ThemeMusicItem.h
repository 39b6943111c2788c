#pragma once

#include "highlight/api/IMusicItem.h"

#include <json/forwards.h>

namespace morvik::zarvo {

class FileLoader;

// Appends the beats of a parsed beat map, up to the first bad one. False, with a trace, unless it is whole.
bool loadBeats(const Json::Value& beatMapFile, std::vector<zarvoapi::IMusicItem::Beat>& beats);

// A track of a theme's or of the music folder's, with its beat map. It never changes.
class ThemeMusicItem final : public zarvoapi::IMusicItem {
public:
    struct MusicTitle {
        std::string language;
        std::string title;
    };

    // From an array of a manifest in the loader's folder. A track whose beat map is bad is kept, without the beats.
    // Throws std::exception for a member of the wrong type.
    static zarvoapi::MusicList CreateThemeMusicFromJson(const Json::Value& list, const FileLoader& loader);
    static MusicTitle ParseTitle(const Json::Value& json);
    // A keyword that is not known gives the first genre, with a warning.
    static zarvoapi::MusicGenre::Enum ParseGenre(const std::string& keyword);

    ThemeMusicItem(const Json::Value& json, const FileLoader& loader);

    std::string getFilename() const override { return m_filename; }
    uint32_t getStartTimeMs() const override { return 0; }
    uint32_t getEndTimeMs() const override { return m_durationMs; }
    std::vector<Beat> getBeats() const override { return m_beats; }
    std::string getId() const override { return m_id; }
    std::string getTitle() const override { return m_titles.empty() ? "" : m_titles.front().title; }
    std::vector<zarvoapi::MusicGenre::Enum> getGenres() const override { return m_genres; }

private:
    std::string m_id;
    std::string m_filename;
    uint32_t m_durationMs = 0;
    std::vector<Beat> m_beats;
    std::vector<MusicTitle> m_titles;
    std::vector<zarvoapi::MusicGenre::Enum> m_genres;
};

}
