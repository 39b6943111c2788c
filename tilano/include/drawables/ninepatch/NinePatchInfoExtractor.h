#pragma once

#include "drawables/ninepatch/NinePatchInfo.h"
#include "graphics/AndroidClasses.h"

#include <vector>

namespace morvik::tilano {

// Finds how a Java bitmap that was decoded from a nine-patch file is cut. Any thread that can call Java.
class NinePatchInfoExtractor {
public:
    // Whatever the case, the name ends in ".9.png"; and in ".r.9.png", for a nine-patch that is tiled.
    static bool IsNinePatchFileName(const String& name);
    static bool IsNineTileFileName(const String& name);

    // Null for a picture that is no nine-patch. Ask the info whether it IsValid.
    static Ref<NinePatchInfo> ExtractNinePatchInfo(const JavaBitmap& bitmap);
    static Ref<NinePatchInfo> ExtractNinePatchInfo(const JavaDrawable& drawable);

    // The two steps of that. The bytes are a deserialized Res_png_9patch, or empty.
    static std::vector<std::byte> GetNinePatchChunk(const JavaBitmap& bitmap);
    static Ref<NinePatchInfo> ParseNinePatchChunk(std::vector<std::byte> bytes);
};

}
