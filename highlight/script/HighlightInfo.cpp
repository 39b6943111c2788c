/*
 * Writes the settings of a highlight to JSON and reads them back. Music, theme and theme root are
 * stored only by id, uri, or scene file and marker, and deserialize looks them up again through
 * the callbacks and the theme manager. The theme has to be found before the custom music flag and
 * the root, as both are asked of it. When deserialize returns false, the fields read up to then
 * stay changed.
 */
#include "highlight/script/HighlightInfo.h"

#include "core/diagnostics/Trace.h"
#include "highlight/theme/ThemeManager.h"
#include "highlight/theme/ThemeRoot.h"

#include <json/value.h>

namespace morvik::zarvo {

Json::Value HighlightInfo::serialize() const {
    // A generator has no root: each of its runs picks its own.
    const ThemeRootData root = themeRoot ? themeRoot->getThemeRootData() : ThemeRootData();

    Json::Value json;
    json["mediaVolumePercentage"] = mediaVolumePercentage;
    json["title"] = title;
    // Without music the key is left out, which deserialize accepts; an id that is there but finds
    // no music makes it fail.
    if (musicItem) {
        json["musicItemClientId"] = musicItem->getId();
    }
    json["theme"]["uri"] = theme ? theme->getUri() : "";
    json["theme"]["root"] = root.sceneFile;
    // A negative marker survives the round trip: -1 is written as 4294967295, and the cast in
    // deserialize makes it -1 again.
    json["theme"]["marker"] = static_cast<uint32_t>(root.markerIndex);
    json["useEndplate"] = useEndPlate;
    json["mediaVolumeIsUserSpecified"] = mediaVolumeIsUserSpecified;
    return json;
}

bool HighlightInfo::deserialize(const Json::Value& json, const ThemeManager& themeManager,
                                const zarvoapi::IMarshallingCallbacks& callbacks) {
    mediaVolumePercentage = json["mediaVolumePercentage"].asFloat();
    title = json["title"].asString();

    if (const Json::Value& musicId = json["musicItemClientId"]; !musicId.isNull()) {
        musicItem = callbacks.loadMusicItem(musicId.asString());
        if (!musicItem) {
            Debug::Trace(TraceLevel::Error, "HighlightInfo::deserialize(): no music \"%s\"\n", musicId.asString());
            return false;
        }
    }

    const Json::Value& themeJson = json["theme"];
    const std::string uri = themeJson["uri"].asString();
    theme = std::static_pointer_cast<Theme>(themeManager.findTheme(uri));
    if (!theme) {
        Debug::Trace(TraceLevel::Error, "HighlightInfo::deserialize(): no theme \"%s\"\n", uri);
        return false;
    }
    // Not stored but worked out anew, and false when there is no music.
    usingCustomMusic = musicItem && !theme->hasMusicItem(musicItem);

    const ThemeRootData root{themeJson["root"].asString(), static_cast<int32_t>(themeJson["marker"].asUInt())};
    themeRoot = root.sceneFile.empty() ? nullptr : theme->loadThemeRoot(root);

    useEndPlate = json["useEndplate"].asBool();
    mediaVolumeIsUserSpecified = json["mediaVolumeIsUserSpecified"].asBool();
    // Cleared first, so that no earlier scene stays when the end plate is off.
    endPlateScene = nullptr;
    if (useEndPlate) {
        LoadEndPlate(themeManager);
    }
    return true;
}

void HighlightInfo::LoadEndPlate(const ThemeManager& themeManager) {
    endPlateScene = themeManager.loadDefaultEndplateScene();
    // Kept so that Script::CopyWithOwnScenes can load the scene again later. It is null when no
    // shared pointer owns the manager.
    endPlateSource = themeManager.weak_from_this().lock();
}

void HighlightInfo::TraceDump() const {
    Debug::Trace(TraceLevel::Debug,
                 "HighlightInfo::TraceDump: this(%p), volume=%f, title=%s, musicItem=%d, theme=%d, themeRoot=%d, "
                 "endPlateScene=%d, useEndPlate=%d, title=%s, usingCustomMusic=%d, mediaVolumeIsUserSpecified=%d\n",
                 this, mediaVolumePercentage, title, musicItem != nullptr, theme != nullptr, themeRoot != nullptr,
                 endPlateScene != nullptr, useEndPlate, theme ? theme->getTitle() : "", usingCustomMusic,
                 mediaVolumeIsUserSpecified);
}

}
