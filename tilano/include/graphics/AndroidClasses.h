#pragma once

#include "jni/JavaClasses.h"

// The Java objects that pictures come from and go to.
namespace morvik::tilano {

using JavaBitmap = jni::Object<jni::android::graphics::Bitmap>;
using JavaBitmapConfig = jni::Object<jni::android::graphics::Bitmap_Config>;
using JavaDrawable = jni::Object<jni::android::graphics::drawable::Drawable>;
using JavaNinePatchDrawable = jni::Object<jni::android::graphics::drawable::NinePatchDrawable>;
using JavaSurfaceTexture = jni::Object<jni::android::graphics::SurfaceTexture>;

}
