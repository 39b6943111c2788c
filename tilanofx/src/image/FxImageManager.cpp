/*
 * Turns bitmaps, drawables, textures and paths into images that equal pictures share. The first
 * three are hashed before an image is built, a drawable by way of its bitmap, so an image alive
 * under that hash is returned at once. A path goes to the cache as it is, since its hash is known
 * only after decoding.
 */
#include "image/FxImageManager.h"

#include "core/diagnostics/Trace.h"

namespace morvik::fx {

using namespace tilano;

namespace {

template <class Source>
FxImageManager::ImageList CreateEach(FxImageManager& manager, const List<Source>& sources) {
    FxImageManager::ImageList images;
    for (const Source& source : sources) {
        // A source that gives null keeps its place, so that indices match those of the sources.
        images.push_back(manager.CreateImage(source));
    }
    return images;
}

}

template <class Source>
Ref<FxImage> FxImageManager::Share(uint64_t hash, const Source& source) {
    // The hash is passed twice: as the key, and as the last constructor argument of a new image.
    return hash == FxImage::kNoHash ? nullptr : m_cache.CreateItem(hash, source, hash);
}

Ref<FxImage> FxImageManager::CreateImage(const JavaBitmap& bitmap) {
    return Share(FxImage::EvaluateHashValue(bitmap), bitmap);
}

Ref<FxImage> FxImageManager::CreateImage(const JavaDrawable& drawable) {
    return drawable.IsSet() ? CreateImage(Texture::GetBitmapFromDrawable(drawable)) : nullptr;
}

Ref<FxImage> FxImageManager::CreateImage(const Ref<Texture>& texture) {
    if (!texture || texture->Pixels.Value().IsEmpty()) {
        Debug::Trace(TraceLevel::Error, "texture source is illegal.\n");
        return nullptr;
    }
    return Share(FxImage::EvaluateHashValue(*texture), texture);
}

Ref<FxImage> FxImageManager::CreateImage(const String& path) {
    return path.IsNull() ? nullptr : m_cache.CreateItem(path);
}

FxImageManager::ImageList FxImageManager::CreateImageFromBitmaps(const List<JavaBitmap>& bitmaps) {
    return CreateEach(*this, bitmaps);
}

FxImageManager::ImageList FxImageManager::CreateImageFromDrawables(const List<JavaDrawable>& drawables) {
    return CreateEach(*this, drawables);
}

FxImageManager::ImageList FxImageManager::CreateImageFromPaths(const List<String>& paths) {
    return CreateEach(*this, paths);
}

}
