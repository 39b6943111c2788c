/*
 * Watches folders through inotify on a thread of its own, and announces the names of changed files
 * on that thread. Add, Start and Stop come from other threads and change the Watcher's shared
 * state; an eventfd gets the thread out of poll when it must look at that state again. A folder
 * has to be added before Start has any effect. Close ends the thread for good.
 */
#include "settings/FileObserver.h"

#include "core/diagnostics/Trace.h"
#include "core/io/ByteReader.h"
#include "core/io/SystemPath.h"
#include "core/threads/Mutex.h"
#include "core/threads/Thread.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/inotify.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cerrno>
#include <map>

namespace morvik::tilano {

class FileObserver::Watcher {
public:
    // Changes are announced in Running alone. Closing is final: Start refuses to leave it, and
    // Stop replaces nothing but Running.
    enum class State { Created, Running, Stopped, Closing };

    ~Watcher() { CloseDescriptors(); }

    WatchedHandle Add(const String& folder) {
        const AutoMutex lock(m_mutex);
        if (m_state == State::Closing || m_wake < 0) {
            return kNoWatch;
        }
        // The thread may already be in poll without an inotify descriptor, so it is woken to poll
        // again with the new one.
        if (m_inotify < 0) {
            m_inotify = inotify_init1(IN_CLOEXEC | IN_NONBLOCK);
            Wake();
        }
        const std::string path = ToSystemPath(folder);
        // IN_MOVED_TO catches programs that save by writing another file and renaming it over the
        // old one.
        constexpr uint32_t kChanges = IN_MODIFY | IN_CREATE | IN_DELETE | IN_MOVED_TO;
        const WatchedHandle handle = inotify_add_watch(m_inotify, path.c_str(), kChanges);
        if (handle != kNoWatch) {
            ++m_targets[handle];
        }
        return handle;
    }

    // After two calls of Add for one folder, the first Remove lowers its count to 1 and keeps the
    // watch; the second ends it. An unknown handle is ignored.
    void Remove(WatchedHandle handle) {
        const AutoMutex lock(m_mutex);
        if (const auto target = m_targets.find(handle); target != m_targets.end() && --target->second == 0) {
            m_targets.erase(target);
            inotify_rm_watch(m_inotify, handle);
        }
    }

    void Start() {
        // Under the lock, RequestEnd cannot set Closing between the check and the assignment,
        // which would then be lost.
        const AutoMutex lock(m_mutex);
        if (m_inotify >= 0 && m_state != State::Closing) {
            m_state = State::Running;
        }
    }

    void Stop() {
        State running = State::Running;
        m_state.compare_exchange_strong(running, State::Stopped);
    }

    void RequestEnd() {
        const AutoMutex lock(m_mutex);
        // Set before the wake-up, so that the woken thread finds it.
        m_state = State::Closing;
        Wake();
    }

    int Run() {
        Debug::Trace(TraceLevel::Debug, "FileObserver::Run() [%d] thread running!\n", m_inotify.load());
        while (m_state != State::Closing && m_wake >= 0) {
            if (WaitForRecords() && !ReadRecords()) {
                Debug::Trace(TraceLevel::Debug, "FileObserver [%d] got a short event!\n", m_inotify.load());
                break;
            }
        }
        // This also takes away m_wake, so Add refuses folders from now on, even if the loop ended
        // through a failed read.
        CloseDescriptors();
        Debug::Trace(TraceLevel::Debug, "FileObserver end thread!\n");
        return 1;
    }

    ChangeEvent onChange;

private:
    void Wake() {
        if (m_wake >= 0) {
            eventfd_write(m_wake, 1);
        }
    }

    // False when only woken. poll passes over a descriptor that is still -1.
    bool WaitForRecords() {
        std::array<pollfd, 2> waits{{{.fd = m_inotify, .events = POLLIN}, {.fd = m_wake, .events = POLLIN}}};
        poll(waits.data(), waits.size(), -1);
        eventfd_t wakeUps = 0;
        // Reading sets the counter back to zero; otherwise the next poll would return at once.
        // Several wake-ups count as one.
        eventfd_read(m_wake, &wakeUps);
        return waits[0].revents != 0;
    }

    // False when the descriptor has become useless.
    bool ReadRecords() {
        // Room for at least one record with the longest name: 16 bytes of header and up to 256 of
        // padded name make 272.
        alignas(inotify_event) std::array<std::byte, 512> buffer;
        const ssize_t size = read(m_inotify, buffer.data(), buffer.size());
        if (size < static_cast<ssize_t>(sizeof(inotify_event))) {
            return size < 0 && (errno == EINTR || errno == EAGAIN);
        }
        // While not Running, the records are read but dropped, since unread ones would keep poll
        // from sleeping. Stop takes effect between two records.
        for (ByteReader records(buffer.data(), size); m_state == State::Running && !records.AtEnd();) {
            const auto record = records.Read<inotify_event>();
            const auto paddedName = records.ReadBytes(record.len);
            Deliver(record, {reinterpret_cast<const char*>(paddedName.data()), paddedName.size()});
        }
        return true;
    }

    void Deliver(const inotify_event& record, std::string_view paddedName) {
        if (record.mask == IN_IGNORED) {
            Debug::Trace(TraceLevel::Debug, "FileObserver [%d] got a IN_IGNORED event!\n", m_inotify.load());
        } else if (!paddedName.empty()) {
            // The name is padded with zeros: "a.txt" may come as 16 bytes, of which 5 are kept.
            // m_mutex is not held here, so a handler may add or remove folders.
            onChange(record.wd, String(paddedName.substr(0, paddedName.find('\0'))));
        }
    }

    void CloseDescriptors() {
        const AutoMutex lock(m_mutex);
        for (const int descriptor : {m_inotify.exchange(-1), m_wake.exchange(-1)}) {
            if (descriptor >= 0) {
                close(descriptor);
            }
        }
    }

    Mutex m_mutex;  // keeps the descriptors open under other threads; only the observer's thread closes them
    std::map<WatchedHandle, int> m_targets;  // how often each was added: a folder has one watch, however many ask
    std::atomic<int> m_inotify = -1;
    // Made with the object, so the thread can be woken before any folder is added.
    std::atomic<int> m_wake = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    std::atomic<State> m_state = State::Created;
};

FileObserver::FileObserver()
    : m_watcher(std::make_shared<Watcher>()),
      m_thread(MakeRef<Thread>([watcher = m_watcher] { return watcher->Run(); }, u"MorvikFileObserver")) {
    m_thread->Start();
}

FileObserver::~FileObserver() {
    Close();
}

FileObserver::ChangeEvent& FileObserver::GetOnChange() {
    return m_watcher->onChange;
}

WatchedHandle FileObserver::AddTarget(const String& folder) {
    if (folder.empty()) {
        Debug::Trace(TraceLevel::Debug, "FileObserver::Start() No target name!\n");
        return kNoWatch;
    }
    return m_watcher->Add(folder);
}

void FileObserver::RemoveTarget(WatchedHandle handle) {
    m_watcher->Remove(handle);
}

void FileObserver::Start() {
    m_watcher->Start();
}

void FileObserver::Stop() {
    m_watcher->Stop();
}

void FileObserver::Close() {
    constexpr uint32_t kPatienceMs = 5000;
    m_watcher->RequestEnd();
    // A handler that is still running holds up the end of the thread, so the wait is limited to
    // five seconds.
    if (!m_thread->WaitForFinish(kPatienceMs)) {
        Debug::Trace(TraceLevel::Debug, "FileObserver m_thread ending failed!\n");
    }
}

}
