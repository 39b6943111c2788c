#include "host/ids/NativeWeakIdReferencedBase.h"

#include "core/diagnostics/Trace.h"
#include "host/FxHost.h"
#include "host/ids/NativeWeakIdTable.h"

#include <thread>

namespace morvik {

// Without a render thread the host lock is held for moments only, as the host starts or ends. But to block on it could
// take long: a new render thread may get it first, and call a listener.
int32_t NativeWeakIdReferencedBase::Release() const {
    if (const int32_t count = ReleaseUnlessLast()) {
        return count;
    }
    fx::FxHost& host = fx::FxHost::Instance();
    Mutex& hostLock = *fx::FxHost::GetHostLock();
    while (fx::HoldingHostLock() || !host.GetRenderThread().IsValid()) {
        if (hostLock.TryLock()) {
            const int32_t count = Referenced::Release();
            hostLock.Unlock();
            return count;
        }
        std::this_thread::yield();
    }
    host.GetHostDispatcher().Enqueue([last = Ref(this, /*addRef=*/false)] {});
    return 0;
}

void NativeWeakIdReferencedBase::DestroyInstance() const {
    if (NativeWeakIdTable* table = m_table) {
        table->DisposeWeakId(m_id);
    }
    delete this;
}

NativeWeakId NativeWeakIdReferencedBase::GetNativeWeakId() {
    return CreateWeakId(fx::GetNativeWeakIdTable());
}

void NativeWeakIdReferencedBase::CloseNativeWeakId() {
    if (NativeWeakIdTable* table = m_table; table && table->ReleaseWeakId(m_id)) {
        ReleaseStrongReference();
    }
}

void NativeWeakIdReferencedBase::DisposeNativeWeakId() {
    if (NativeWeakIdTable* table = m_table; table && table->ReleaseAllWeakId(m_id)) {
        ReleaseStrongReference();
    }
}

NativeWeakId NativeWeakIdReferencedBase::_AddWeakId(NativeWeakIdTable& table) {
    // The table's reference is taken beforehand: another thread may dispose of the id the moment it exists.
    if (!TryAddRef()) {
        return {};
    }
    m_table = &table;
    const bool strong = IsStrongReference();
    const auto [id, isNew] = table.AddWeakId(*this, m_id);
    if (!strong || !isNew) {
        Release();
    }
    return id;
}

void NativeWeakIdReferencedBase::ReleaseTableReference(const String& typeName) {
    OnJavaLetGo();
    const void* const address = this;
    const int32_t count = Release();
    Debug::Trace(TraceLevel::Debug, "%s (%d) this=%p NativeIdReferenced Release =%d type=%s AFTER \n", __func__,
                 __LINE__, address, count, typeName);
}

}
