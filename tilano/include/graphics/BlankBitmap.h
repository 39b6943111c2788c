#pragma once

#include "graphics/AndroidClasses.h"
#include "graphics/TextureFormat.h"

namespace morvik::tilano {

// A new Java bitmap for pixels of that format. Empty for a size that Java refuses or has no memory for.
JavaBitmap CreateBlankBitmap(int width, int height, TextureFormat format);

}
