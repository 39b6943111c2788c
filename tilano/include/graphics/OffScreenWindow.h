#pragma once

#include "graphics/WindowHandle.h"

namespace morvik::tilano {

// A surface that nobody sees. Two of one size are still two windows.
class OffScreenWindow : public WindowHandle {
public:
    OffScreenWindow(int width, int height) : WindowHandle(Kind::OffScreen), m_width(width), m_height(height) {}

    int GetWidth() const { return m_width; }
    int GetHeight() const { return m_height; }

private:
    const int m_width;
    const int m_height;
};

}
