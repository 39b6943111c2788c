#pragma once

#include "core/callables/function.h"

namespace morvik {
class Dispatcher;
}

namespace morvik::tilano {

// GL objects are made, changed and deleted only on the host's render thread. This is how other threads get there.
// The GLES2 device derives from it, so these are its functions as well. Any thread.
class RenderThreadRule {
public:
    static bool HasRenderThread();
    static bool InRenderThread();
    // Drained on the render thread after a frame; null without a host.
    static Dispatcher* GetDispatcher();

    // Does the work now on the render thread; from elsewhere queues it, asks for a frame and does not wait.
    // False, with nothing done, when there is no render thread.
    static bool RunOnRenderThread(function<void()> work);
};

}
