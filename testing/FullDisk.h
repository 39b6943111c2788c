#pragma once

#include <sys/resource.h>

#include <csignal>

namespace morvik::test {

// While it lives, no file of this process grows beyond that many bytes.
class FullDisk {
public:
    explicit FullDisk(rlim_t size) : m_oldHandler(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &m_oldLimit);
        const rlimit limit{size, m_oldLimit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &m_oldLimit);
        std::signal(SIGXFSZ, m_oldHandler);
    }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    void (*m_oldHandler)(int);
    rlimit m_oldLimit{};
};

}
