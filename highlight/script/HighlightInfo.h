#pragma once

#include "highlight/api/IMarshallingCallbacks.h"
#include "view/FxScene.h"

#include <json/forwards.h>

namespace morvik::zarvo {

class Theme;
class ThemeManager;
class ThemeRoot;

// The settings of one highlight, as its generator and its script both keep them.
struct HighlightInfo {
    static constexpr float DEFAULT_MEDIA_VOLUME_PERCENTAGE = 1.0f;

    Json::Value serialize() const;
    // Loads the theme root and the end plate anew, and goes without those that do not load. False when the music or
    // the theme is not known; throws std::exception for a member of the wrong type.
    bool deserialize(const Json::Value& json, const ThemeManager& themeManager,
                     const zarvoapi::IMarshallingCallbacks& callbacks);

    // A new scene, or none when it does not load.
    void LoadEndPlate(const ThemeManager& themeManager);

    void TraceDump() const;

    float mediaVolumePercentage = DEFAULT_MEDIA_VOLUME_PERCENTAGE;  // of the videos' own sound, from 0 to 1
    std::string title;
    std::shared_ptr<const zarvoapi::IMusicItem> musicItem;
    std::shared_ptr<Theme> theme;
    std::shared_ptr<ThemeRoot> themeRoot;
    Ref<fx::FxScene> endPlateScene;
    std::shared_ptr<const ThemeManager> endPlateSource;
    bool useEndPlate = false;
    bool usingCustomMusic = false;  // the music is not the theme's choice
    bool mediaVolumeIsUserSpecified = false;
};

}
