#pragma once

#include "content/scenes/Canvas.h"
#include "content/scenes/ThemeDesign.h"

namespace morvik::content {

inline constexpr SizeI kIconSize{192, 192};

// A little landscape under a sky of the theme's accent, in its grade and its frame.
Canvas PaintIcon(const ThemeDesign& theme);

}
