#pragma once

#include <utility>

namespace morvik {

// Runs an action when the scope ends, however it ends: `ScopeExit close([&] { ::close(file); });`
template <class Action>
class [[nodiscard]] ScopeExit {
public:
    explicit ScopeExit(Action action) : m_action(std::move(action)) {}
    ScopeExit(const ScopeExit&) = delete;
    ScopeExit& operator=(const ScopeExit&) = delete;

    ~ScopeExit() {
        if (m_armed) {
            m_action();
        }
    }

    // The action will not run.
    void Dismiss() { m_armed = false; }

private:
    Action m_action;
    bool m_armed = true;
};

}
