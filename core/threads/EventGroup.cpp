/*
 * Mirrors the state of several events in a bit mask. The constructors register the group with its
 * members, which then call back from their own Signal, Reset or Pulse. Wait sleeps until a bit is
 * set or the pulse count moves.
 */
#include "core/threads/EventGroup.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>
#include <limits>

namespace morvik {

EventGroup::EventGroup(const List<Event*>& events) : m_members(events.begin(), events.end()) {
    WatchMembers();
}

EventGroup::EventGroup(std::initializer_list<Event*> events) : m_members(events) {
    WatchMembers();
}

EventGroup::~EventGroup() {
    for (Event* member : m_members) {
        if (member) {
            member->RemoveGroup(*this);
        }
    }
}

uint32_t EventGroup::Wait(uint32_t timeoutMs) const {
    std::unique_lock lock(m_mutex);
    const uint64_t pulsesBefore = m_pulseCount;
    WaitUntilReady(m_changed, lock, timeoutMs, [&] { return m_mask != 0 || m_pulseCount != pulsesBefore; });
    return m_mask;
}

void EventGroup::WatchMembers() {
    for (Event* member : m_members) {
        member->AddGroup(*this);
    }
}

uint32_t EventGroup::BitOf_Locked(const Event& event) const {
    const auto index = std::ranges::find(m_members, &event) - m_members.begin();
    // The member at index 2 gets 1u << 2, which is 4. From index 32 on the shift would be
    // undefined, so 0 leaves the mask as it is. An event listed twice reports at its first place.
    return index < std::numeric_limits<uint32_t>::digits ? 1u << index : 0;
}

void EventGroup::OnEventSignaled(const Event& event, bool signalled) {
    std::lock_guard lock(m_mutex);
    if (signalled) {
        m_mask |= BitOf_Locked(event);
        m_changed.notify_all();
    } else {
        m_mask &= ~BitOf_Locked(event);
    }
}

void EventGroup::OnEventPulsed(const Event& event) {
    std::lock_guard lock(m_mutex);
    if (const uint32_t bit = BitOf_Locked(event)) {
        m_mask |= bit;
        ++m_pulseCount;
        m_changed.notify_all();
    }
}

void EventGroup::OnEventDestroyed(Event& event) {
    Debug::Trace(TraceLevel::Error, "Don't destroy an event while an event group is watching it\n");
    std::lock_guard lock(m_mutex);
    // The slot is emptied, not erased, so that the members behind it keep their bits.
    std::ranges::replace(m_members, &event, nullptr);
}

}
