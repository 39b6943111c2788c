#pragma once

#include "core/threads/Mutex.h"

namespace morvik::fx {

// The host lock guards every object of the engine and the scene layer. The render thread holds it for each whole
// frame. It is recursive, and comes after the host's instance lock and before every other lock.
// Whoever holds it must not wait for the render thread.
class [[nodiscard]] AutoHostLock : public AutoLock<Mutex> {
public:
    AutoHostLock();
};

bool HoldingHostLock();

}
