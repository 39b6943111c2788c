#pragma once

#include <array>

namespace morvik::zarvo {

// The folders below "themes" of a content root, in the order of the catalogue. The first is the plain theme's.
inline constexpr std::array kBuiltInThemeFolders{
    "zero",     "drift", "breeze",  "gallery", "noir",   "golden",   "pulse",
    "postcard", "frost", "vintage", "neon",    "cinema", "confetti",
};

}
