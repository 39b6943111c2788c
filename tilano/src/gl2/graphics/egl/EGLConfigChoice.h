#pragma once

#include "graphics/DeviceModes.h"
#include "graphics/WindowHandle.h"
#include "platform/Egl.h"

namespace morvik::tilano {

struct GpuInfo;

// The config for a window of that format and kind, with the depth, stencil and multisample buffers that the device's
// switches ask for: one of just those sizes, or else the first that EGL offers. Where none has so many samples, fewer
// do. Null, with a trace, when there is none at all.
EGLConfig ChooseEGLConfig(EGLDisplay display, DeviceFormat format, WindowHandle::Kind window, const GpuInfo& gpu);

}
