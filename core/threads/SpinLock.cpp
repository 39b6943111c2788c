#include "core/threads/SpinLock.h"

#include "core/threads/Platform.h"

namespace morvik {

void SpinLock::WaitForLock() {
    constexpr unsigned attemptsBetweenSleeps = 20;
    for (unsigned attempt = 1; !TryLock(); ++attempt) {
        if (attempt % attemptsBetweenSleeps == 0) {
            Platform::Sleep(1);
        }
    }
}

}
