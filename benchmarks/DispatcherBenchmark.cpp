// What it costs to have another thread compute a value and wait for it.

#include "benchmarks/Ratio.h"
#include "core/threads/dispatch/WorkerThread.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace {

// The least that does the same job: one mutex, one condition, no queue.
class BareWorker {
public:
    // Runs before the members are destroyed, so Serve has its Quit by the time the jthread joins.
    // Without it the join would wait forever.
    ~BareWorker() { Ask(Request::Quit); }

    void Count() { Ask(Request::Count); }

private:
    enum class Request { None, Count, Quit };

    // There is room for one request, so one thread at a time may ask. Waiting releases the mutex,
    // which lets Serve take the request. Its return to None is the answer.
    void Ask(Request request) {
        std::unique_lock lock(m_mutex);
        m_request = request;
        m_changed.notify_one();
        m_changed.wait(lock, [this] { return m_request == Request::None; });
    }

    void Serve() {
        std::unique_lock lock(m_mutex);
        for (Request served = Request::None; served != Request::Quit; ++m_count) {
            m_changed.wait(lock, [this] { return m_request != Request::None; });
            // The caller is notified here but cannot go on until the next wait releases the mutex,
            // and by then m_count has been raised.
            served = std::exchange(m_request, Request::None);
            m_changed.notify_one();
        }
    }

    std::mutex m_mutex;
    std::condition_variable m_changed;
    Request m_request = Request::None;
    unsigned m_count = 0;
    // Declared last, so that the thread starts after the members it uses exist and is joined
    // before they go.
    std::jthread m_thread{[this] { Serve(); }};
};

}

int main() {
    constexpr double kGoal = 1.5;
    BareWorker bare;
    morvik::WorkerThread worker(1);
    worker.Start();
    unsigned count = 0;
    morvik::bench::CompareWithYardstick(
        "waited operation / bare mutex and condition", kGoal,
        [&] { worker.Enqueue([&] { return ++count; })->WaitForValue(); }, [&] { bare.Count(); });
}
