#pragma once

#include "platform/Export.h"

namespace morvik::platform {

// Gives the system what is left free in the heaps of all threads, where the next one to need it would not look for it.
// It returns at once: trimming takes tens of milliseconds, and the render thread asks for it.
MORVIK_PLATFORM_API void TrimHeaps();

}
