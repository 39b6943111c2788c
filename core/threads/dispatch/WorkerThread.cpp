/*
 * Each thread runs one queued operation at a time and looks at the stop event after it.
 */
#include "core/threads/dispatch/WorkerThread.h"

namespace morvik {

WorkerThread::WorkerThread(unsigned threadCount) {
    for (unsigned number = 1; number <= threadCount; ++number) {
        m_threads.emplace_back(new Thread(this, &WorkerThread::Run, Format(u"WorkerThread%u", number)));
    }
}

WorkerThread::~WorkerThread() {
    Stop(true);
}

void WorkerThread::Start() {
    for (const auto& thread : m_threads) {
        thread->Start();
    }
}

void WorkerThread::Stop(bool wait) {
    m_stop.Signal();
    for (size_t i = 0; i < m_threads.size(); ++i) {
        // One for each thread: it wakes a sleeping thread, and a thread takes at most one more
        // operation before it sees m_stop.
        EnqueueNoOp();
    }
    if (!wait) {
        return;
    }
    for (const auto& thread : m_threads) {
        thread->WaitForFinish(kWaitForever);
    }
    ShutdownDispatcher();
}

int WorkerThread::Run() {
    do {
        ExecuteNextOperation(kWaitForever);
    } while (!m_stop.Wait(0));
    return 0;
}

}
