#pragma once

#include "core/text/StringEncoded.h"

namespace morvik::zarvo {

// A setting that the authoring tool offers as a list, and writes into a scene file as a number from 1 up.
// `Setting` has a kLabel, which is also the key of the attribute, and its kOptions in the order of their numbers.
template <class Setting>
struct AuthoredChoice {
    static constexpr bool IsValid(int value) { return value >= 1 && value <= std::ssize(Setting::kOptions); }

    static StringUTF8 GetAfterFxParameterLabel() { return Setting::kLabel; }
    // Empty for a number that is no option.
    static StringUTF8 ToAfterFxString(int value) { return IsValid(value) ? Setting::kOptions[value - 1] : ""; }

    // All options, with "|" between them.
    static StringUTF8 GetAfterFxOptionsString() {
        std::string options;
        for (const char* option : Setting::kOptions) {
            options += options.empty() ? "" : "|";
            options += option;
        }
        return options;
    }
};

}
