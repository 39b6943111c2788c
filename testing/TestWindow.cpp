/*
 * Reads pixels from the newest frame of the window's screen. Its rows are counted from the top, so
 * Newest turns them round for Picture, which takes the bottom row first.
 */
#include "testing/TestWindow.h"

#include <stdexcept>

namespace morvik::test {

uint32_t TestWindow::PixelAt(int x, int y) const {
    // Asks for the frame once, so that the bounds checked and the bytes read belong to the same
    // one.
    const auto pixels = m_screen->Newest().pixels;
    if (!pixels || x < 0 || y < 0 || x >= pixels->Width() || y >= pixels->Height()) {
        throw std::out_of_range("The window shows no such pixel");
    }
    const uint8_t* pixel = pixels->At(x, y);
    return uint32_t{pixel[0]} << 24 | pixel[1] << 16 | pixel[2] << 8 | pixel[3];
}

Picture TestWindow::Newest() const {
    const auto pixels = m_screen->Newest().pixels;
    if (!pixels) {
        throw std::out_of_range("The window shows no frame");
    }
    std::vector<uint8_t> rows;
    for (int y = pixels->Height() - 1; y >= 0; --y) {
        rows.insert(rows.end(), pixels->At(0, y), pixels->At(0, y) + pixels->Width() * sizeof(uint32_t));
    }
    return {pixels->Width(), pixels->Height(), std::move(rows)};
}

}
