/*
 * Keeps one flag for the whole process and calls the host only when it turns from clear to set,
 * until ClearDirty rearms it.
 */
#include "scene/Dirty.h"

#include "content/IHostInterface.h"

#include <atomic>

namespace morvik::tilano {

namespace {

constinit std::atomic<bool> s_dirty = false;

}

void Dirty::SetDirty() {
    if (s_dirty.exchange(true)) {
        return;
    }
    if (IHostInterface* host = GetHostInterface()) {
        host->OnDirty();
    }
}

void Dirty::ClearDirty() {
    s_dirty = false;
}

bool Dirty::IsDirty() {
    return s_dirty;
}

}
