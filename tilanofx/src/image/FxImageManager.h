#pragma once

#include "image/FxImage.h"
#include "image/RCCache.h"

namespace morvik::fx {

// Makes images, so that equal pictures share one for as long as anybody holds it. The host has the one that all use
// (FxHost::GetFxImageManager); images may outlive it.
//
// Any thread may call it, and does the work itself. What cannot be read gives null.
class FxImageManager : public Referenced {
public:
    using ImageList = List<Ref<FxImage>>;

    Ref<FxImage> CreateImage(const tilano::JavaBitmap& bitmap);
    Ref<FxImage> CreateImage(const tilano::JavaDrawable& drawable);
    // Its pixels must be in memory, and stay as they are during the call.
    Ref<FxImage> CreateImage(const Ref<tilano::Texture>& texture);
    // While the image lives, the file is not read again.
    Ref<FxImage> CreateImage(const String& path);

    // One entry for each source.
    ImageList CreateImageFromBitmaps(const List<tilano::JavaBitmap>& bitmaps);
    ImageList CreateImageFromDrawables(const List<tilano::JavaDrawable>& drawables);
    ImageList CreateImageFromPaths(const List<String>& paths);

    // How many of its images are alive.
    int GetHashSize() const { return static_cast<int>(m_cache.Size()); }

private:
    template <class Source>
    Ref<FxImage> Share(uint64_t hash, const Source& source);

    RCKeyedCache<FxImage, uint64_t, String> m_cache;
};

}
