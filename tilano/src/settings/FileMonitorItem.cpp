#include "settings/FileMonitorItem.h"

#include "content/IHostInterface.h"
#include "core/diagnostics/Trace.h"
#include "core/threads/Thread.h"

namespace morvik::tilano {

void FileMonitorItem::SetTarget(const String& folder, const String& fileName) {
    Stop();
    m_folder = folder;
    m_fileName = fileName;
    IHostInterface* host = GetHostInterface();
    if (!host) {
        Debug::Trace(TraceLevel::Debug, "[FileMonitorItem] GetHostInterface NULL\n");
    }
    m_observer = host ? host->GetFileObserver() : nullptr;
}

bool FileMonitorItem::Start() {
    if (m_handle != kNoWatch) {
        return true;
    }
    m_handle = m_observer ? m_observer->AddTarget(m_folder) : kNoWatch;
    if (m_handle == kNoWatch) {
        return false;
    }
    m_stopped.Reset();
    m_observer->GetOnChange().connect(this, &FileMonitorItem::ChangeCallback);
    m_observer->Start();
    return true;
}

void FileMonitorItem::Stop() {
    const WatchedHandle handle = m_handle.exchange(kNoWatch);
    if (handle == kNoWatch) {
        return;
    }
    m_observer->GetOnChange().disconnect(this, &FileMonitorItem::ChangeCallback);
    m_observer->RemoveTarget(handle);
    m_stopped.Signal();
}

void FileMonitorItem::ChangeCallback(WatchedHandle handle, const String& fileName) {
    if (handle != m_handle || fileName != m_fileName) {
        return;
    }
    m_pending = true;
    // The destructor may have begun, and be waiting in Stop for this call to end.
    if (!m_postponing.exchange(true) && TryAddRef()) {
        const auto postpone = [this] { return Ref(this, /*addRef=*/false)->PostponeEvent(); };
        MakeRef<Thread>(postpone, u"MorvikPostponeEvent")->Start();
    }
}

// A change that came while the handlers ran found this thread still here, and so started no other.
int FileMonitorItem::PostponeEvent() {
    do {
        if (WaitForQuiet()) {
            m_onChange(m_fileName);
        }
        m_postponing = false;
    } while (m_pending && !m_postponing.exchange(true));
    return 1;
}

// False when the item was stopped meanwhile.
bool FileMonitorItem::WaitForQuiet() {
    constexpr uint32_t kQuietMs = 100;
    while (m_pending.exchange(false)) {
        if (m_stopped.Wait(kQuietMs)) {
            return false;
        }
    }
    return true;
}

}
