#pragma once

#include "core/callables/EventLocks.h"
#include "core/callables/function.h"
#include "core/containers/List.h"
#include "core/memory/Ref.h"

#include <algorithm>
#include <array>
#include <mutex>
#include <span>

namespace morvik {

template <class Signature, class Locks = event_Locks>
class event;

// Calls its subscribers in the order they connected. With event_Locks they run under the event's recursive mutex:
// once disconnect returns, no other thread is inside that subscriber, and no subscriber may wait for a thread that
// uses the same event. Subscribers may connect and disconnect during a call; new ones wait for the next.
template <class... Args, class Locks>
class event<void(Args...), Locks> final : public detail::callable<void(Args...)>, public Locks {
public:
    using Function = function<void(Args...)>;
    using Callable = detail::callable<void(Args...)>;

    event() = default;

    event(const event& other) : Callable(), Locks() {
        std::lock_guard lock(other);
        for (const auto& subscriber : other.m_subscribers) {
            m_subscribers.push_back(MakeRef<Subscriber>(subscriber->target->Clone()));
        }
    }

    event& operator=(const event&) = delete;
    ~event() override { m_subscribers.pop_back(m_subscribers.size()); }

    // Owns the callable if it returns true. False when an equal one is connected already.
    bool connect(Callable* target) {
        std::lock_guard lock(*this);
        if (!target || IndexOf(*target) >= 0 || !m_subscribers.reserve(m_subscribers.size() + 1)) {
            return false;
        }
        return m_subscribers.push_back(MakeRef<Subscriber>(target));
    }

    // To disconnect a lambda later, keep it in a Function and pass that to both.
    bool connect(Function target) {
        auto owned = std::make_unique<Function>(std::move(target));
        return *owned && connect(owned.get()) && owned.release();
    }

    // The object is a plain pointer, which must disconnect before it dies, or a Ref, which the event keeps.
    template <class Object, class Method>
    bool connect(Object object, Method method) {
        return connect(Function(std::move(object), method));
    }

    // Does nothing when no subscriber equals the argument.
    void disconnect(const Callable& target) {
        Ref<Subscriber> removed;  // dies after the lock is given up
        std::lock_guard lock(*this);
        if (const int index = IndexOf(target); index >= 0) {
            removed = m_subscribers[index];
            removed->connected = false;
            m_subscribers.erase(index);
        }
    }

    void disconnect(void (*target)(Args...)) { disconnect(Function(target)); }

    template <class Object, class Method>
    void disconnect(const Object& object, Method method) {
        disconnect(Function(std::to_address(object), method));
    }

    void clear() {
        List<Ref<Subscriber>> removed;
        std::lock_guard lock(*this);
        removed.swap(m_subscribers);
        for (const auto& subscriber : removed) {
            subscriber->connected = false;
        }
    }

    size_t size() const {
        std::lock_guard lock(*this);
        return m_subscribers.size();
    }

    bool empty() const { return size() == 0; }

    void operator()(Args... args) const override {
        // A copy of the subscribers keeps alive whoever is disconnected meanwhile.
        // Events are raised for every node in every frame, so that of a few takes nothing from the heap.
        std::array<Ref<Subscriber>, 4> few;
        List<Ref<Subscriber>> many;
        std::lock_guard lock(*this);
        std::span<const Ref<Subscriber>> subscribers;
        if (m_subscribers.size() <= few.size()) {
            subscribers = {few.begin(), std::ranges::copy(m_subscribers, few.begin()).out};
        } else {
            many = m_subscribers;
            subscribers = many;
        }
        for (const auto& subscriber : subscribers) {
            if (subscriber->connected) {
                (*subscriber->target)(args...);
            }
        }
    }

    event* Clone() const override { return new event(*this); }
    int GetType() const override { return CallableType::Event; }
    bool Equals(const Callable& other) const override { return &other.Target() == this; }

private:
    struct Subscriber final : NonVirtualReferenced {
        explicit Subscriber(Callable* owned) : target(owned) {}

        ScopedPointer<Callable> target;
        bool connected = true;
    };

    int IndexOf(const Callable& target) const {
        for (size_t index = 0; index < m_subscribers.size(); ++index) {
            if (m_subscribers[index]->target->Equals(target.Target())) {
                return static_cast<int>(index);
            }
        }
        return -1;
    }

    List<Ref<Subscriber>> m_subscribers;
};

}
