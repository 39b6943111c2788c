#pragma once

#include "platform/Pixels.h"

// Single pixels of any format, and what is built from them.
namespace morvik::platform {

// Premultiplied, in the order of RGBA 8888.
struct Rgba {
    uint8_t red, green, blue, alpha;
};

// To and from Java's colours: 0xAARRGGBB, not premultiplied.
Rgba FromColor(uint32_t color);
uint32_t ToColor(Rgba pixel);

Rgba Load(const Pixels& pixels, int x, int y);
void Store(Pixels& pixels, int x, int y, Rgba pixel);

void Fill(Pixels& pixels, Rgba pixel);

// Lays `source` over `target`, with its corner at (left, top). What sticks out is cut off.
void Blend(Pixels& target, const Pixels& source, int left, int top);

// A copy in that format; null when memory is out.
std::unique_ptr<Pixels> Convert(const Pixels& source, AndroidBitmapFormat format);

// Fills RGBA 8888 pixels from unpadded rows of 1 (grey), 3 (B, G, R) or 4 (A, B, G, R, not premultiplied) channels.
void StoreInterleaved(Pixels& pixels, const uint8_t* samples, int channels);

}
