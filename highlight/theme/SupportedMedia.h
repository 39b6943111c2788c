#pragma once

#include "highlight/theme/AuthoredChoice.h"

#include <cstdint>

// What a segment accepts. Scene files hold these numbers.
namespace morvik::zarvo {

struct SupportedMediaType : AuthoredChoice<SupportedMediaType> {
    enum Enum : int32_t { Photo = 1, Video, Either };  // a frozen video counts as a photo

    static constexpr const char* kLabel = "Supported Media";
    static constexpr const char* kOptions[] = {"Photo", "Video", "Either"};
};

struct SupportedMediaFormat : AuthoredChoice<SupportedMediaFormat> {
    enum Enum : int32_t { Portrait = 1, Landscape, Either };

    static constexpr const char* kLabel = "Media Format";
    static constexpr const char* kOptions[] = {"Portrait", "Landscape", "Either"};
};

}
