/*
 * Gives free heap memory back to the system on a detached thread, so that the caller need not
 * wait.
 */
#include "platform/TrimHeaps.h"

#include <malloc.h>
#include <pthread.h>

#include <atomic>

namespace morvik::platform {

void TrimHeaps() {
    static std::atomic<bool> isDue = false;  // one trimming serves all that asked before it
    if (isDue.exchange(true)) {
        return;
    }
    const auto trim = [](void*) -> void* {
        // Cleared before the trimming: a request that comes during it starts another.
        isDue = false;
        malloc_trim(0);
        return nullptr;
    };
    pthread_t thread{};
    if (pthread_create(&thread, nullptr, trim, nullptr) == 0) {
        pthread_detach(thread);
    } else {
        isDue = false;
    }
}

}
