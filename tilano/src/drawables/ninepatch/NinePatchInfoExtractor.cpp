/*
 * Reads the nine-patch description that Android keeps in a bitmap and turns it into a
 * NinePatchInfo. GetNinePatchChunk copies the bytes out of the Java object, and
 * ParseNinePatchChunk converts a copy of its own. An empty byte vector stands for failure in the
 * first step and becomes a null result in the second.
 */
#include "drawables/ninepatch/NinePatchInfoExtractor.h"

#include "drawables/ninepatch/Res_png_9patch.h"

#include "graphics/Texture.h"
#include "jni/JObject.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

namespace {

// Turns pairs of start and end into start and length: {10, 30, 50, 60} becomes {10, 20} and {50,
// 10}. An odd value at the end has no partner and is dropped.
List<Vector2I> ToSpans(const std::vector<int32_t>& divisions) {
    List<Vector2I> spans;
    for (size_t index = 0; index + 1 < divisions.size(); index += 2) {
        // Widened first, since the difference of two 32-bit values can overflow an int.
        const int64_t length = int64_t{divisions[index + 1]} - divisions[index];
        spans.push_back({divisions[index], static_cast<int>(length)});
    }
    return spans;
}

}

bool NinePatchInfoExtractor::IsNinePatchFileName(const String& name) {
    return name.EndsWithCaseless(u".9.png");
}

// Such a name also passes IsNinePatchFileName, so to tell the two apart, ask this first.
bool NinePatchInfoExtractor::IsNineTileFileName(const String& name) {
    return name.EndsWithCaseless(u".r.9.png");
}

Ref<NinePatchInfo> NinePatchInfoExtractor::ExtractNinePatchInfo(const JavaBitmap& bitmap) {
    return ParseNinePatchChunk(GetNinePatchChunk(bitmap));
}

Ref<NinePatchInfo> NinePatchInfoExtractor::ExtractNinePatchInfo(const JavaDrawable& drawable) {
    return drawable.IsSet() ? ExtractNinePatchInfo(Texture::GetBitmapFromDrawable(drawable)) : nullptr;
}

std::vector<std::byte> NinePatchInfoExtractor::GetNinePatchChunk(const JavaBitmap& bitmap) {
    if (!bitmap.IsSet()) {
        return {};
    }
    const jni::FlagExceptionHandler handler;
    const auto array = bitmap.GetField<jni::Array<uint8_t>>("mNinePatchChunk").Get();
    if (!array.IsSet()) {
        return {};
    }
    std::vector<std::byte> bytes(array.Length());
    const bool read = array.Read(0, {reinterpret_cast<uint8_t*>(bytes.data()), bytes.size()});
    // In this order deserialize, which writes into the header, runs only after a read that worked.
    if (!read || handler.ExceptionOccurred() || !Res_png_9patch::deserialize(bytes)) {
        return {};
    }
    return bytes;
}

Ref<NinePatchInfo> NinePatchInfoExtractor::ParseNinePatchChunk(std::vector<std::byte> bytes) {
    const auto chunk = Res_png_9patch::deserialize(bytes);
    if (!chunk) {
        return nullptr;
    }
    if (chunk->numXDivs() < 1 || chunk->numYDivs() < 1) {
        // Only a warning: without divisions ToSpans gives an empty list, and the padding is still
        // used.
        Debug::Trace(TraceLevel::Warning, "Invalid ninepatch info, numXDivs = %d, numYDivs = %d\n", chunk->numXDivs(),
                     chunk->numYDivs());
    }
    const auto info = MakeRef<NinePatchInfo>();
    const auto [left, top, right, bottom] = chunk->padding();
    info->ContentMargin = {RealFloat(left), RealFloat(top), RealFloat(right), RealFloat(bottom)};
    info->NinePatchPairX = ToSpans(chunk->xDivs());
    info->NinePatchPairY = ToSpans(chunk->yDivs());
    return info;
}

}
