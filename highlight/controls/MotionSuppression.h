#pragma once

#include "highlight/theme/AuthoredChoice.h"

#include <cstdint>

// The settings by which a segment or a transition asks for the theme's moving layer to be held.
namespace morvik::zarvo {

// For which content. Scene files hold these numbers.
struct ContentMediaType : AuthoredChoice<ContentMediaType> {
    enum Enum : int32_t { Video = 1, Photos, Both, None };

    static constexpr const char* kLabel = "Suppress Global Motion";
    static constexpr const char* kOptions[] = {"On Video", "On Photos", "On Both", "None"};

    static constexpr Enum Union(Enum a, Enum b) {
        if (a == None || a == b) {
            return b;
        }
        return b == None ? a : Both;
    }
};

// Which layer.
struct SuppressGlobalMotionScene {
    static constexpr const char* kLabel = "Suppress Layer Name";

    static StringUTF8 GetAfterFxParameterLabel() { return kLabel; }
};

}
