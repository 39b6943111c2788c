#pragma once

#include "core/callables/MulticastEvent.h"
#include "core/threads/Mutex.h"

namespace morvik::fx::controls {

// The state of a control, of an enumeration whose first state is 0. Transitions run one at a time, on any thread.
template <class State>
class StateMachine {
public:
    virtual ~StateMachine() = default;

    State GetState() const {
        const AutoLock lock(m_stateMutex);
        return m_state;
    }

    // Raised after every step with the old state and the new, while other threads' transitions wait.
    event<void(State, State)> m_onStateChanged;

protected:
    // Enters the state, even if it is the present one, and then each that HandleStateChanged leads on to.
    void SetState(State next) {
        const AutoLock lock(m_stateMutex);
        do {
            const State previous = std::exchange(m_state, next);
            next = HandleStateChanged(previous, m_state);
            m_onStateChanged(previous, m_state);
        } while (next != m_state);
    }

    // Returns the state to go on to; `state` itself stays there.
    virtual State HandleStateChanged(State /*previous*/, State state) { return state; }

    mutable Mutex m_stateMutex;

private:
    State m_state{};
};

}
