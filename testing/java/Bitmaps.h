#pragma once

#include "graphics/AndroidClasses.h"
#include "graphics/TextureFormat.h"

#include <cstdint>
#include <string>
#include <vector>

// Java bitmaps and photos for tests that run in the JVM.
namespace morvik::test {

using Bytes = std::vector<uint8_t>;

// A bitmap whose rows, the top one first and none padded, are these bytes.
tilano::JavaBitmap MakeBitmap(int width, int height, tilano::TextureFormat format, const Bytes& rows);
Bytes BytesOf(const tilano::JavaBitmap& bitmap);
// Makes it a nine-patch, which stretches its columns and rows 1 and 2.
void CutNinePatch(const tilano::JavaBitmap& bitmap);

// Writes a JPEG with that EXIF orientation. As stored, its top quarters are red and green, its bottom ones blue
// and white.
void WritePhoto(const std::string& path, int width, int height, int orientation);

}
