/*
 * Turns the track entries of a manifest into music items, reading a beat map for each from the
 * same loader's folder. CreateThemeMusicFromJson() builds one item per entry, and the constructor
 * does the parsing, with loadBeats() and ParseGenre() as helpers. A bad beat map or an unknown
 * genre is tolerated, while a JSON value of the wrong type throws through to the caller.
 */
#include "highlight/theme/ThemeMusicItem.h"

#include "core/diagnostics/Trace.h"
#include "highlight/theme/FileLoader.h"
#include "highlight/theme/JsonText.h"

namespace morvik::zarvo {

using zarvoapi::MusicGenre;
using Beat = zarvoapi::IMusicItem::Beat;

bool loadBeats(const Json::Value& beatMapFile, std::vector<Beat>& beats) {
    const Json::Value& beatMap = beatMapFile["beatMap"];
    if (const std::string version = beatMap["beatMapVersion"].asString(); version != "1.0") {
        Debug::Trace(TraceLevel::Error, "Invalid beat map version: %s\n", version);
        return false;
    }
    for (const Json::Value& beat : ElementsOf(beatMap["beats"])) {
        const int32_t type = beat["type"].asInt();
        if (type != Beat::kMain && type != Beat::kMinor) {
            Debug::Trace(TraceLevel::Error, "Invalid beat type in json: %i\n", type);
            return false;
        }
        // Beats go straight into the caller's vector, so those before a bad one remain: types 0,
        // 1, 2, 0 leave the first two.
        beats.push_back({type, static_cast<uint32_t>(beat["time"].asInt())});
    }
    return true;
}

zarvoapi::MusicList ThemeMusicItem::CreateThemeMusicFromJson(const Json::Value& list, const FileLoader& loader) {
    zarvoapi::MusicList items;
    // An entry that throws discards the items built before it.
    for (const Json::Value& json : ElementsOf(list)) {
        items.push_back(std::make_shared<ThemeMusicItem>(json, loader));
    }
    return items;
}

ThemeMusicItem::ThemeMusicItem(const Json::Value& json, const FileLoader& loader)
    : m_id(json["uri"].asString()),
      m_filename(loader.getMediaFilename(json["file"].asString())),
      m_durationMs(json["durationMs"].asUInt()) {
    if (Json::Value beatMap; loader.parseJson(json["beatMapFile"].asString(), beatMap)) {
        // The result is ignored on purpose of keeping the track: it stays usable with the beats
        // read so far, or with none.
        loadBeats(beatMap, m_beats);
    }
    for (const Json::Value& title : ElementsOf(json["titles"])) {
        m_titles.push_back(ParseTitle(title));
    }
    for (const Json::Value& genre : ElementsOf(json["genres"])) {
        m_genres.push_back(ParseGenre(genre.asString()));
    }
}

ThemeMusicItem::MusicTitle ThemeMusicItem::ParseTitle(const Json::Value& json) {
    return {json["lang"].asString(), json["title"].asString()};
}

MusicGenre::Enum ThemeMusicItem::ParseGenre(const std::string& keyword) {
    constexpr std::pair<std::string_view, MusicGenre::Enum> kGenres[] = {
        {"electronic", MusicGenre::ELECTRONIC}, {"energy", MusicGenre::ENERGY}, {"family", MusicGenre::FAMILY},
        {"relax", MusicGenre::RELAX},           {"rock", MusicGenre::ROCK},
    };
    for (const auto& [name, genre] : kGenres) {
        // The match is case-sensitive, so "rock" is found but "Rock" falls through to the default.
        if (keyword == name) {
            return genre;
        }
    }
    Debug::Trace(TraceLevel::Warning, "ThemeMusic::ParseGenre(): Cannot parse genre \"%s\"!\n", keyword);
    return MusicGenre::ELECTRONIC;
}

}
