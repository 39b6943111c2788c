/*
 * Takes a single picture out of a media file at a given time, without a reader or player object.
 * It either becomes a texture or is saved to a file entirely on the Java side.
 */
#include "media/MediaFrameCapture.h"

#include "graphics/Image.h"
#include "media/android/MediaClasses.h"

namespace morvik::tilano {

Ref<Texture> CaptureMediaFrame(const String& path, RealFloat time, const IMediaPlayer::ShownSize& shownSize) {
    const auto bitmap = mediaReaderClass.CallStatic<JavaBitmap>("captureFrame", path, time);
    if (!bitmap.IsSet()) {
        return nullptr;
    }
    Ref<const IImage> image = MakeRef<Image>(bitmap);
    // The function gets the bitmap's own size and returns the one wanted; without it the bitmap is
    // not rescaled.
    if (shownSize) {
        const auto [width, height] = image->GetPhysicalSize();
        const SizeI shown = shownSize({static_cast<int>(width), static_cast<int>(height)});
        const IImage::Size size{static_cast<unsigned>(shown.width), static_cast<unsigned>(shown.height)};
        image = image->Rescale(size, ScaleFilter::Linear)->Get();
    }
    return image ? image->GetTexture() : nullptr;
}

bool SaveMediaFrame(const String& path, RealFloat time, const String& outputPath) {
    return mediaReaderClass.CallStatic<bool>("saveFrame", path, time, outputPath);
}

}
