#pragma once

#include <memory>

#include "platform/Pixels.h"

namespace morvik::platform {

// A local reference to a new android.graphics.Bitmap around these very pixels. Null pixels stand for a failed
// allocation; that, like any other failure, gives null with a Java exception.
MORVIK_PLATFORM_API jobject NewBitmap(JNIEnv* env, std::shared_ptr<Pixels> pixels, bool hasAlpha);

}
