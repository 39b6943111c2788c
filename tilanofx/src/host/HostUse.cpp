#include "host/HostUse.h"

#include "host/FxHost.h"

namespace morvik::fx {

namespace {

std::shared_mutex& UseMutex() {
    static auto& mutex = *new std::shared_mutex;
    return mutex;
}

}

// The engine is taken down under the host lock, so its holder is safe already, and must not wait for the shutdown.
HostUse::HostUse() : m_lock(UseMutex(), std::defer_lock) {
    if (!HoldingHostLock()) {
        m_lock.lock();
    }
    m_started = FxHost::GetHost() != nullptr;
}

std::unique_lock<std::shared_mutex> HostUse::Exclude() {
    return std::unique_lock(UseMutex());
}

}
