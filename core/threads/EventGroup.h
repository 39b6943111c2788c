#pragma once

#include "core/containers/List.h"
#include "core/memory/Referenced.h"
#include "core/threads/Event.h"

#include <initializer_list>

namespace morvik {

// Waits for any of several events. Member i is bit i of the mask; only the first 32 have one.
// The mask follows the members' changes from construction on: one that is signalled already does not show.
class EventGroup : public Referenced {
public:
    explicit EventGroup(const List<Event*>& events);
    explicit EventGroup(std::initializer_list<Event*> events);
    ~EventGroup() override;

    // The mask of the signalled members, 0 on time-out. It resets none of them.
    uint32_t Wait(uint32_t timeoutMs = kWaitForever) const;

private:
    friend class Event;

    void WatchMembers();
    uint32_t BitOf_Locked(const Event& event) const;

    void OnEventSignaled(const Event& event, bool signalled);
    void OnEventPulsed(const Event& event);
    void OnEventDestroyed(Event& event);

    mutable std::mutex m_mutex;
    mutable std::condition_variable m_changed;
    std::vector<Event*> m_members;  // null for one that was destroyed too early
    uint32_t m_mask = 0;
    uint64_t m_pulseCount = 0;
};

}
