#include "media/MediaFrameCapture.h"

#include "graphics/Image.h"
#include "media/android/MediaClasses.h"

namespace morvik::tilano {

Ref<Texture> CaptureMediaFrame(const String& path, RealFloat time) {
    const auto bitmap = mediaReaderClass.CallStatic<JavaBitmap>("captureFrame", path, time);
    return bitmap.IsSet() ? MakeRef<Image>(bitmap)->GetTexture() : nullptr;
}

bool SaveMediaFrame(const String& path, RealFloat time, const String& outputPath) {
    return mediaReaderClass.CallStatic<bool>("saveFrame", path, time, outputPath);
}

}
