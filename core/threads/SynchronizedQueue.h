#pragma once

#include "core/threads/Event.h"
#include "core/threads/Mutex.h"

#include <algorithm>
#include <deque>
#include <iterator>

namespace morvik {

// A first-in first-out queue under its owner's mutex, which threads can wait for.
template <class T>
class SynchronizedQueue {
public:
    explicit SynchronizedQueue(Mutex& mutex) : m_mutex(mutex) {}

    void Push(const T& item) {
        AutoLock lock(m_mutex);
        m_items.push_back(item);
        m_hasItems.Signal();  // first, or whoever wakes at "not empty" spins until it may take the item
        m_notEmpty.Signal();
    }

    // Lets one taker pass at a time; its Pop wakes the next.
    bool WaitForItems(uint32_t timeoutMs) { return m_hasItems.Wait(timeoutMs); }

    // False when the queue is empty.
    bool Pop(T& item) {
        AutoLock lock(m_mutex);
        if (m_items.empty()) {
            return false;
        }
        item = std::move(m_items.front());
        m_items.pop_front();
        if (m_items.empty()) {
            m_notEmpty.Reset();
        } else {
            m_hasItems.Signal();
        }
        return true;
    }

    // Moves all items to the end of `target`. False when none came in time.
    bool DequeueAll(std::deque<T>& target, uint32_t timeoutMs) {
        if (!WaitForItems(timeoutMs)) {
            return false;
        }
        AutoLock lock(m_mutex);
        std::ranges::move(m_items, std::back_inserter(target));
        m_items.clear();
        m_notEmpty.Reset();
        return true;
    }

    const std::deque<T>& Items_Locked() const { return m_items; }
    ManualResetEvent& GetNotEmptyEvent() { return m_notEmpty; }

private:
    Mutex& m_mutex;
    std::deque<T> m_items;
    Event m_hasItems;
    ManualResetEvent m_notEmpty;
};

}
