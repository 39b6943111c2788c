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

    ~ScopeExit() { m_action(); }

private:
    Action m_action;
};

}
