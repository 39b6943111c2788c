#pragma once

#include <cstdint>
#include <memory>

#include "android/native_window.h"
#include "platform/Pixels.h"

namespace morvik::platform {

// One picture on its way to a consumer. Whoever keeps it keeps its buffer from being used again.
struct Frame {
    std::shared_ptr<const Pixels> pixels;  // RGBA 8888
    int64_t timeNs = 0;
};

// Where a window's frames go: a screen, a surface texture or an encoder.
class MORVIK_PLATFORM_API WindowConsumer {
public:
    virtual ~WindowConsumer() = default;

    // Called for every frame, in order, on the thread that swaps: a consumer that waits here slows the producer
    // down. False when it takes no more frames, which fails the swap.
    virtual bool Consume(Frame frame) = 0;

    // Without, a frame's alpha may be anything.
    virtual bool NeedsAlpha() const { return true; }
};

// A window with one count, which the caller must release. It keeps its consumer alive.
MORVIK_PLATFORM_API ANativeWindow* CreateWindow(int width, int height, std::shared_ptr<WindowConsumer> consumer);

// A local reference to a new android.view.Surface, which takes a count of its own. Null with a Java exception.
MORVIK_PLATFORM_API jobject NewSurface(JNIEnv* env, ANativeWindow* window);

}
