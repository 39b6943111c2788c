/*
 * Wraps a native window and releases it on destruction only if it owns it.
 */
#include "graphics/SurfaceWindow.h"

#include <android/native_window.h>

namespace morvik::tilano {

SurfaceWindow::~SurfaceWindow() {
    if (m_ownsWindow && m_window) {
        ANativeWindow_release(m_window);
    }
}

bool SurfaceWindow::IsEqual(const WindowHandle* other) const {
    // The kind is compared first, because the cast is valid only for another SurfaceWindow.
    return other && other->GetKind() == GetKind() && static_cast<const SurfaceWindow*>(other)->m_window == m_window;
}

}
