/*
 * The contended path of the lock: it retries, sleeping a millisecond after every twentieth failed
 * attempt.
 */
#include "core/threads/SpinLock.h"

#include "core/threads/Platform.h"

namespace morvik {

void SpinLock::WaitForLock() {
    constexpr unsigned kAttemptsBetweenSleeps = 20;
    for (unsigned attempt = 1; !TryLock(); ++attempt) {
        if (attempt % kAttemptsBetweenSleeps == 0) {
            Platform::Sleep(1);
        }
    }
}

}
