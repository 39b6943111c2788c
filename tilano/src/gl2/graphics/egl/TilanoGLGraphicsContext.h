#pragma once

#include "core/math/RealFloat.h"
#include "core/memory/Ref.h"
#include "graphics/DeviceModes.h"
#include "graphics/WindowHandle.h"

#include <string>

namespace morvik::tilano {

class GraphicsDeviceGL2;

// A GL context and the surface that it draws on, as the window system gives them. The device owns it. Render thread.
class TilanoGLGraphicsContext {
public:
    virtual ~TilanoGLGraphicsContext() = default;

    // True when the context is current on the window.
    virtual bool Initialize(DeviceFormat format, const Ref<WindowHandle>& window, GraphicsDeviceGL2* device) = 0;
    // Without a window, and after a failure, the context is current on a surface that nobody sees.
    virtual bool ResetWindow(const Ref<WindowHandle>& window, DeviceFormat format) = 0;
    // `frameTime` is the time since the last frame, in seconds.
    virtual bool SwapDisplaySurface(RealFloat frameTime) = 0;

    // Once the device knows its GPU.
    virtual void RegisterExtensions() = 0;
    // Those of the window system.
    virtual std::string GenerateExtensionString() const = 0;
};

}
