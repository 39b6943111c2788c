#pragma once

#include "graphics/WindowHandle.h"

struct ANativeWindow;

namespace morvik::tilano {

// The native window of a Java surface. Without one the handle is still valid, and what is drawn goes nowhere.
class SurfaceWindow : public WindowHandle {
public:
    // An owned window is released with the handle.
    explicit SurfaceWindow(ANativeWindow* window, bool ownsWindow = true)
        : SurfaceWindow(Kind::Surface, window, ownsWindow) {}
    ~SurfaceWindow() override;

    ANativeWindow* GetNativeWindow() const { return m_window; }

    bool HasTarget() const override { return m_window; }
    bool IsEqual(const WindowHandle* other) const override;

protected:
    SurfaceWindow(Kind kind, ANativeWindow* window, bool ownsWindow)
        : WindowHandle(kind), m_window(window), m_ownsWindow(ownsWindow) {}

private:
    ANativeWindow* const m_window;
    const bool m_ownsWindow;
};

}
