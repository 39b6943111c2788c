#pragma once

#include "core/callables/MulticastEvent.h"

#include <atomic>

namespace morvik::fx::controls {

// The state of a control, of an enumeration whose first state is 0. Transitions run under the host lock alone, so that
// their listeners may wait for any thread that does not need it; the state can be asked for on any thread.
template <class State>
class StateMachine {
public:
    virtual ~StateMachine() = default;

    State GetState() const { return m_state; }

    // Raised after every step with the old state and the new.
    event<void(State, State)> m_onStateChanged;

protected:
    // Enters the state, even if it is the present one, and then each that HandleStateChanged leads on to.
    void SetState(State next) {
        do {
            const State previous = m_state.exchange(next);
            next = HandleStateChanged(previous, m_state);
            m_onStateChanged(previous, m_state);
        } while (next != m_state);
    }

    // Returns the state to go on to; `state` itself stays there.
    virtual State HandleStateChanged(State /*previous*/, State state) { return state; }

private:
    std::atomic<State> m_state{};
};

}
