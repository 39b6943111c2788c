#pragma once

#include "core/callables/MulticastEvent.h"
#include "core/memory/Ref.h"
#include "core/text/StringEncoded.h"

#include <memory>

namespace morvik {
class Thread;
}

namespace morvik::tilano {

using WatchedHandle = int;
inline constexpr WatchedHandle kNoWatch = -1;

// Watches folders, on a thread of its own, for files that are written, made, deleted or renamed into place, as many
// editors save them. The host owns the one observer of the process. Any thread may call it.
class FileObserver final : public Referenced {
public:
    // The watch and the file's name. Raised on the observer's thread, between Start and Stop.
    using ChangeEvent = event<void(WatchedHandle, const String&)>;

    FileObserver();
    ~FileObserver() override;

    ChangeEvent& GetOnChange();

    // kNoWatch when the folder cannot be watched.
    WatchedHandle AddTarget(const String& folder);
    void RemoveTarget(WatchedHandle handle);

    // Start does nothing before the first target was added.
    void Start();
    void Stop();

    // Ends the thread and all watches, for good.
    void Close();

private:
    class Watcher;

    const std::shared_ptr<Watcher> m_watcher;  // shared with the thread, which touches nothing else
    const Ref<Thread> m_thread;
};

}
