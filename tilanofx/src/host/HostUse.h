#pragma once

#include <mutex>
#include <shared_mutex>

namespace morvik::fx {

// Starts the host and, while it stands, keeps it from shutting down. It is for work with the engine that is done
// without the host lock, such as reading a file; any number of threads may do that at once. It comes before every
// other lock, but a holder of the host lock may make one too.
class [[nodiscard]] HostUse {
public:
    HostUse();

    // False when the host cannot start.
    explicit operator bool() const { return m_started; }

    // For the shutdown: waits until nobody uses the host, and holds up those who want to.
    [[nodiscard]] static std::unique_lock<std::shared_mutex> Exclude();

private:
    std::shared_lock<std::shared_mutex> m_lock;
    bool m_started = false;
};

}
