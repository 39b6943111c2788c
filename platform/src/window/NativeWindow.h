#pragma once

#include "platform/PixelPool.h"
#include "platform/Window.h"

#include <atomic>
#include <memory>

struct ANativeWindow {
    const int width;
    const int height;
    const std::shared_ptr<morvik::platform::WindowConsumer> consumer;
    morvik::platform::PixelPool buffers;
    std::atomic<int> count = 1;
};

namespace morvik::platform {

// A holder of one more count of the window.
std::shared_ptr<ANativeWindow> Hold(ANativeWindow* window);

}
