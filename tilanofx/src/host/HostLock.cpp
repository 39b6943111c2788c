/*
 * Ties the scoped lock and the ownership test to the one mutex that FxHost hands out.
 */
#include "host/HostLock.h"

#include "host/FxHost.h"

namespace morvik::fx {

AutoHostLock::AutoHostLock() : AutoLock(FxHost::GetHostLock()) {}

bool HoldingHostLock() {
    return FxHost::GetHostLock()->IsHeldByCurrentThread();
}

}
