#pragma once

#include "core/math/Size.h"
#include "core/memory/Ref.h"
#include "graphics/DeviceModes.h"
#include "graphics/WindowHandle.h"

#include <algorithm>

namespace morvik::fx {

// Where a view is drawn. Sizes are in pixels.
struct ViewSurface {
    Ref<tilano::WindowHandle> window;  // null while there is none
    tilano::DeviceFormat format = tilano::DeviceFormat::Invalid;
    SizeI viewportSize;  // the area that is drawn
    SizeI viewSize;      // that of the Java view, in which touches are reported

    bool HasArea() const {
        return std::min({viewportSize.width, viewportSize.height, viewSize.width, viewSize.height}) > 0;
    }
    // Whether there is anything to draw on.
    bool IsUsable() const { return window && window->IsValid() && HasArea(); }
    // Whether that goes anywhere.
    bool IsSeen() const { return IsUsable() && window->HasTarget(); }
};

}
