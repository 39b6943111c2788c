#pragma once

#include "core/callables/MulticastEvent.h"
#include "core/threads/Event.h"
#include "settings/FileObserver.h"

#include <atomic>

namespace morvik::tilano {

// Watches one file through the host's observer, and makes one notice of a burst of changes.
// Set up and started by one thread; its handlers may stop it and let go of it.
class FileMonitorItem final : public Referenced {
public:
    ~FileMonitorItem() override { Stop(); }

    // Without a host there is no observer, and the item never starts.
    void SetTarget(const String& folder, const String& fileName);

    // Raised with the file's name on a thread of its own, 100 to 200 ms after the last change.
    event<void(const String&)>& GetOnChange() { return m_onChange; }

    bool Start();

    // Also drops a notice that is still being held back.
    void Stop();

private:
    void ChangeCallback(WatchedHandle handle, const String& fileName);
    int PostponeEvent();
    bool WaitForQuiet();

    String m_folder;
    String m_fileName;
    Ref<FileObserver> m_observer;
    event<void(const String&)> m_onChange;
    std::atomic<WatchedHandle> m_handle = kNoWatch;  // a watch while started
    std::atomic<bool> m_pending = false;             // the file changed since the postponing thread last looked
    std::atomic<bool> m_postponing = false;          // there is such a thread
    ManualResetEvent m_stopped;
};

}
