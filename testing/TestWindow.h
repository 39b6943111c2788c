#pragma once

#include "platform/Screen.h"
#include "testing/Picture.h"

#include <cstdint>
#include <memory>

namespace morvik::test {

// A native window that shows on a screen of its own, without Java.
class TestWindow {
public:
    TestWindow(int width, int height) : m_window(platform::CreateWindow(width, height, m_screen)) {}
    ~TestWindow() { ANativeWindow_release(m_window); }
    TestWindow(const TestWindow&) = delete;
    TestWindow& operator=(const TestWindow&) = delete;

    // Borrowed: ANativeWindow_acquire it for a holder that will release it.
    ANativeWindow* Window() const { return m_window; }

    platform::Screen& Screen() const { return *m_screen; }

    // A pixel of the newest frame as 0xRRGGBBAA, counted from the top left. Throws when no frame has come.
    uint32_t PixelAt(int x, int y) const;
    // All of that frame.
    Picture Newest() const;

private:
    const std::shared_ptr<platform::Screen> m_screen = std::make_shared<platform::Screen>();
    ANativeWindow* const m_window;
};

}
