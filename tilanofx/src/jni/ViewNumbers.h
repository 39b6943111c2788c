#pragma once

#include <jni.h>

// The numbers by which FxViewObject.java names what the view has other words for.
namespace morvik::fx::java {

enum PixelFormat : jint { RGBA8888 = 1, RGBX8888, RGB888, RGB565 };

enum TouchAction : jint { Down, Up, Move, Cancel, Outside, PointerDown, PointerUp };

inline constexpr jint kAllSensors = -1;

}
