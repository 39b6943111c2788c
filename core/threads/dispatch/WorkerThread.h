#pragma once

#include "core/threads/Thread.h"
#include "core/threads/dispatch/QueueDispatcher.h"

#include <vector>

namespace morvik {

// A dispatcher served by threads of its own. It runs once, and must not be destroyed by its own work.
class WorkerThread : public QueueDispatcher {
public:
    explicit WorkerThread(unsigned threadCount = 1);
    ~WorkerThread() override;

    void Start();
    // Each thread ends after the operation it is at, or its next one. With `wait` they are joined, and what is
    // still queued or comes later is cancelled.
    void Stop(bool wait);

private:
    int Run();

    ManualResetEvent m_stop;
    std::vector<Ref<Thread>> m_threads;
};

}
