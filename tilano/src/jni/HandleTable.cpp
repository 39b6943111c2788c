#include "jni/HandleTable.h"

namespace morvik::jni {

HandleTable& HandleTable::Instance() {
    static HandleTable& table = *new HandleTable;
    return table;
}

int32_t HandleTable::Enter(const Referenced* object) {
    if (!object) {
        return 0;
    }
    AutoLock lock(m_mutex);
    int32_t& handle = m_handles[object];
    if (handle == 0) {
        handle = NextFreeHandle();
        m_entries.emplace(handle, Entry{const_cast<Referenced*>(object)});
    }
    AddReference(handle);
    return handle;
}

int32_t HandleTable::AddReference(int32_t handle) {
    AutoLock lock(m_mutex);
    const auto found = m_entries.find(handle);
    if (found == m_entries.end()) {
        return 0;
    }
    ++found->second.holds;
    return found->second.object->AddRef();
}

int32_t HandleTable::RemoveReference(int32_t handle) {
    AutoLock lock(m_mutex);
    const auto found = m_entries.find(handle);
    if (found == m_entries.end()) {
        return 0;
    }
    Referenced* object = found->second.object;
    if (--found->second.holds == 0) {
        m_entries.erase(found);
        m_handles.erase(object);
    }
    lock.Unlock();  // the destructor may wait for another thread
    return object->Release();
}

Ref<Referenced> HandleTable::FindAny(int32_t handle) const {
    AutoLock lock(m_mutex);
    const auto found = m_entries.find(handle);
    return found == m_entries.end() ? nullptr : found->second.object;
}

int32_t HandleTable::NextFreeHandle() {
    do {
        m_lastHandle = m_lastHandle == INT32_MAX ? 1 : m_lastHandle + 1;
    } while (m_entries.contains(m_lastHandle));
    return m_lastHandle;
}

}
