/*
 * Creates an event's mutex on first use and deletes it with the event.
 */
#include "core/callables/EventLocks.h"

#include "core/threads/Mutex.h"

#include <memory>

namespace morvik {

event_Locks::~event_Locks() {
    delete m_mutex.load();
}

Mutex& event_Locks::getMutex() const {
    Mutex* installed = m_mutex.load();
    if (installed) {
        return *installed;
    }
    auto fresh = std::make_unique<Mutex>();
    // If another thread installed one first, the failed exchange loads it into installed, and
    // fresh deletes the spare.
    return m_mutex.compare_exchange_strong(installed, fresh.get()) ? *fresh.release() : *installed;
}

void event_Locks::lock() const {
    getMutex().Lock();
}

void event_Locks::unlock() const {
    getMutex().Unlock();
}

}
