#pragma once

#include <cstdint>

// What a segment accepts. Scene files hold these numbers.
namespace morvik::zarvo {

struct SupportedMediaType {
    enum Enum : int32_t { Photo = 1, Video, Either };  // a frozen video counts as a photo
};

struct SupportedMediaFormat {
    enum Enum : int32_t { Portrait = 1, Landscape, Either };
};

}
