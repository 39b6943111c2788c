/*
 * Runs a function on a POSIX thread that is created at once but held back before its body. The
 * constructor waits for m_started, by which time the new thread has stored its ids; the thread
 * then blocks on m_go, runs the body and signals m_finished. WaitForFinish calls Start, waits for
 * that signal and joins. The destructor joins as well, or detaches when it runs on the thread
 * itself.
 */
#include "core/threads/Thread.h"

#include "core/diagnostics/Trace.h"
#include "platform/ProcessName.h"

#include <sys/prctl.h>
#include <sys/resource.h>

namespace morvik {
namespace {

// Linux allows 15 characters and a null; pthread_setname_np refuses a longer name instead of
// cutting it. The prefix takes three of them.
constexpr size_t kLongestKernelName = 15;

std::string PrefixedName(const String& name) {
    const std::string text = name.ToStdString();
    return "fx:" + (text.empty() ? "unnamed" : text);
}

}

Thread::Thread(function<int()> body, const String& name) : m_body(std::move(body)), m_name(PrefixedName(name)) {
    pthread_t handle{};
    if (pthread_create(&handle, nullptr, ThreadProc, this) != 0) {
        Debug::Trace(TraceLevel::Error, "Failed to create thread %s\n", m_name);
        // No thread will signal this later, so a waiter without a time-out would hang.
        m_finished.Signal();
        return;
    }
    m_started.Wait();
}

Thread::~Thread() {
    Debug::Trace(TraceLevel::Debug,
                 "Thread::~Thread() this=%p name is %s, m_threadInfo.IsValid()=%d, IsCurrent()=%d, tid=%d\n", this,
                 m_name, GetId().IsValid(), IsCurrent(), m_tid);
    // ThreadProc may drop the last reference, which brings the destructor onto the thread itself.
    // It cannot join itself there, so it detaches.
    if (IsCurrent()) {
        const int result = pthread_detach(pthread_self());
        Debug::Trace(TraceLevel::Debug, "Thread::~Thread(): Thread is detached due to no waiters, result=%d, tid=%d\n",
                     result, m_tid);
    } else if (GetId().IsValid()) {
        Debug::Trace(TraceLevel::Debug, "Thread::~Thread(): Thread is joining to thread exit, tid=%d\n", m_tid);
        Join();
    }
}

void* Thread::ThreadProc(void* argument) {
    auto* thread = static_cast<Thread*>(argument);
    // Taken while the constructor still waits for m_started, so the object outlives the run even
    // if its other owners let go.
    thread->AddRef();
    const intptr_t result = thread->Run();
    // This may destroy the object, so only locals and the bare pointer value are used from here
    // on.
    const int referencesLeft = thread->Release();
    Debug::Trace(TraceLevel::Debug, "Thread::platform_thread_proc leave, pThis=%p, refCount=%d\n", argument,
                 referencesLeft);
    return reinterpret_cast<void*>(result);
}

int Thread::Run() {
    m_threadInfo = CurrentId();
    m_tid = GetTid();
    Debug::Trace(TraceLevel::Debug, "Thread::ThreadProc() this=%p enter, self=%d, name=%s\n", this, m_tid, m_name);
    pthread_setname_np(pthread_self(), m_name.substr(0, kLongestKernelName).c_str());
    m_started.Signal();

    m_go.Wait();
    const int result = m_body();
    m_finished.Signal();
    return result;
}

bool Thread::WaitForFinish(uint32_t timeoutMs) {
    if (IsCurrent()) {
        return true;
    }
    Start();
    const bool finished = m_finished.Wait(timeoutMs);
    Debug::Trace(TraceLevel::Debug, "Thread::WaitForFinish() this=%p name is %s, tid=%d waitresult=%d\n", this, m_name,
                 m_tid, finished);
    if (finished) {
        Join();
    }
    return finished;
}

void Thread::Join() {
    const ThreadId id = GetId();
    if (!id.IsValid() || id.IsCurrent()) {
        return;
    }
    // A thread may be joined only once. The first caller claims it; later ones wait for m_finished
    // instead.
    if (m_joinClaimed.exchange(true)) {
        m_finished.Wait();
        return;
    }
    void* threadResult = nullptr;
    const int joinResult = pthread_join(id.Handle(), &threadResult);
    // The handle is dead after the join, and an invalid id makes later calls return early.
    m_threadInfo = ThreadId();
    Debug::Trace(TraceLevel::Debug, "Thread::Join() this=%p name is %s, tid=%d joinResult=%d, threadResult=%p\n", this,
                 m_name, m_tid, joinResult, threadResult);
}

int Thread::GetPriority() const {
    // Linux keeps a nice value for each thread, so a thread id works here. Lower values are more
    // urgent.
    return getpriority(PRIO_PROCESS, static_cast<id_t>(m_tid));
}

bool Thread::SetPriority(int nice) {
    return setpriority(PRIO_PROCESS, static_cast<id_t>(m_tid), nice) == 0;
}

bool Thread::GetCurrentThreadName(StringUTF8& name) {
    char text[kLongestKernelName + 1] = {};
    if (prctl(PR_GET_NAME, text) != 0) {
        return false;
    }
    name = text;
    return true;
}

bool Thread::GetProcessName(String& name) {
    const std::string text = platform::ProcessName();
    name = text;
    return !text.empty();
}

}
