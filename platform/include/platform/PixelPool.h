#pragma once

#include <memory>

#include "platform/Pixels.h"

namespace morvik::platform {

// Hands out the same few RGBA buffers again and again: fresh memory for each frame costs more than filling it.
// Any thread may use it, and buffers may outlive it.
class MORVIK_PLATFORM_API PixelPool {
public:
    PixelPool();

    // With whatever an earlier user left in it; null as for Pixels::Create. It returns with its last holder.
    std::shared_ptr<Pixels> Acquire(int width, int height);

private:
    struct Shelf;

    std::shared_ptr<Shelf> m_shelf;
};

}
