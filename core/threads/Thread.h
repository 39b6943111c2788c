#pragma once

#include "core/callables/function.h"
#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"
#include "core/text/StringEncoded.h"
#include "core/threads/Event.h"
#include "core/threads/ThreadId.h"

#include <atomic>
#include <string>

namespace morvik {

// A thread of ours, named "fx:" and its name. It exists, parked, when the constructor returns, and runs its body
// after Start. It holds a reference to itself until the body ends: make it with new, and keep it in a Ref.
class Thread : public Referenced {
public:
    Thread(function<int()> body, const String& name);

    // The owner is not held: it must wait for the thread before it goes away.
    template <class Owner, class Class>
    Thread(Owner* owner, int (Class::*body)(), const String& name) : Thread(function<int()>(owner, body), name) {}

    ~Thread() override;

    void Start() { m_go.Signal(); }
    // Starts it if nobody has, and joins it. False when the time ran out; true at once on the thread itself.
    bool WaitForFinish(uint32_t timeoutMs = kWaitForever);
    void Join();

    // Invalid once it is joined.
    ThreadId GetId() const { return m_threadInfo; }
    bool IsCurrent() const { return GetId().IsCurrent(); }

    // Nice values. Going below the present one needs a privilege that desktop processes lack.
    int GetPriority() const;
    bool SetPriority(int nice);

    static ThreadId CurrentId() { return ThreadId::Current(); }
    static bool CompareThreadId(ThreadId a, ThreadId b) { return a == b; }

    // As the kernel keeps it: 15 bytes at most.
    static bool GetCurrentThreadName(StringUTF8& name);
    static bool GetProcessName(String& name);

private:
    static void* ThreadProc(void* thread);
    int Run();

    const function<int()> m_body;
    const std::string m_name;
    int m_tid = -1;
    std::atomic<ThreadId> m_threadInfo;
    std::atomic<bool> m_joinClaimed = false;
    ManualResetEvent m_started;
    ManualResetEvent m_go;
    ManualResetEvent m_finished;
};

}
