#pragma once

#include "content/scenes/ThemeDesign.h"

namespace morvik::content {

// Adds segments for photos and videos, lying and upright.
void AddSegments(tilano::Timeline& root, const ThemeDesign& theme);

}
