/*
 * Creates an Android bitmap through a static JNI call to createBitmap, with the texture format
 * translated to a bitmap config.
 */
#include "graphics/BlankBitmap.h"

#include "graphics/Texture.h"
#include "jni/JObject.h"

namespace morvik::tilano {

JavaBitmap CreateBlankBitmap(int width, int height, TextureFormat format) {
    // Must be in scope during the call, as createBitmap throws for a width or height below 1.
    jni::FlagExceptionHandler tolerateFailure;
    return jni::android::graphics::Bitmap.CallStatic<JavaBitmap>("createBitmap", width, height,
                                                                 Texture::TextureFormatToBitmapConfig(format));
}

}
