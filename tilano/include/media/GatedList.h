#pragma once

#include "core/containers/LinkedList.h"
#include "core/memory/Referenced.h"
#include "core/threads/Event.h"
#include "core/threads/Mutex.h"

namespace morvik::tilano {

// A queue between two threads. It never refuses an element: the producer waits at the space gate while it is full.
template <class T>
class GatedList : public Referenced {
public:
    static constexpr uint32_t kUnbounded = 0;

    explicit GatedList(uint32_t capacity) : m_capacity(capacity) { m_spaceGate.Signal(); }

    virtual bool Push(const T& element) {
        AutoLock lock(m_mutex);
        m_items.push_back(element);
        CloseGateIfFull();
        m_pushed.Signal();
        return true;
    }

    // Both give an empty element when there is none.
    virtual T Peek() const {
        AutoLock lock(m_mutex);
        return m_items.empty() ? T() : m_items.front();
    }

    virtual T Pop() {
        AutoLock lock(m_mutex);
        if (m_items.empty()) {
            return T();
        }
        T element = std::move(m_items.front());
        m_items.pop_front();
        m_spaceGate.Signal();
        return element;
    }

    virtual void Clear() {
        AutoLock lock(m_mutex);
        m_items.clear();
        m_spaceGate.Signal();
    }

    virtual uint32_t GetCount() const {
        AutoLock lock(m_mutex);
        return static_cast<uint32_t>(m_items.size());
    }

    virtual bool IsFull() const { return m_capacity != kUnbounded && GetCount() >= m_capacity; }

    // Tells whether it was full.
    bool CloseGateIfFull() {
        AutoLock lock(m_mutex);
        const bool full = IsFull();
        if (full) {
            m_spaceGate.Reset();
        }
        return full;
    }

    Event& GetSpaceGate() { return m_spaceGate; }

    // For the consumer. A push since its last wait counts too, so it must look at the count again.
    void WaitForPush(uint32_t timeoutMs) const { m_pushed.Wait(timeoutMs); }

protected:
    mutable Mutex m_mutex;

private:
    const uint32_t m_capacity;
    LinkedList<T> m_items;  // oldest first
    ManualResetEvent m_spaceGate;
    Event m_pushed;
};

}
