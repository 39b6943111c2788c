/*
 * Maps the ids that Java holds to native objects and counts the Java holders of each. Slots are
 * reused through a free list, and a fresh code for each use makes older ids of the same slot
 * stale. The mutex guards the slots and also the id inside each object, which the methods get by
 * reference. The functions at the end are the entry points by id and work on one table for the
 * whole process.
 */
#include "host/ids/NativeWeakIdTable.h"

#include "core/diagnostics/Trace.h"
#include "host/FxHost.h"

namespace morvik {

void NativeWeakIdTable::DisposeAll() {
    // Works on a snapshot without holding the mutex, because disposing changes the slots and may
    // drop a last reference, which involves the host lock. That lock has to come before this one.
    // Ids that go stale meanwhile are skipped by Find.
    const List<NativeWeakId> ids = GetIds();
    Debug::Trace(TraceLevel::Debug, "%s (%d) this=%p size=%d BEFORE\n", __func__, __LINE__, this, ids.size());
    for (const NativeWeakId& id : ids) {
        if (const auto object = Find(id)) {
            object->DisposeNativeWeakId();
        }
    }
    Debug::Trace(TraceLevel::Debug, "%s (%d) this=%p size=%d AFTER\n", __func__, __LINE__, this, ids.size());
}

NativeWeakIdTable::Addition NativeWeakIdTable::AddWeakId(NativeWeakIdReferencedBase& object, NativeWeakId& id) {
    AutoLock lock(m_mutex);
    // An object that already has a live id keeps it and only gains a holder, so the caller must
    // not keep a second table reference for it.
    if (IsLive_Locked(id)) {
        ++m_slots[id.index].holders;
        return {id, false};
    }
    if (m_freeHead == kNoSlot) {
        // A new slot becomes a free list of one, which the code below takes like any other. If the
        // list cannot grow, the object gets no id.
        if (!m_slots.push_back({.code = kNoSlot})) {
            return {};
        }
        m_freeHead = static_cast<int32_t>(m_slots.size() - 1);
    }
    id = {static_cast<uint32_t>(m_freeHead), m_nextCode};
    // Starts over at the top of the range, since adding to INT32_MAX would overflow.
    m_nextCode = m_nextCode == INT32_MAX ? kFirstCode : m_nextCode + 1;
    m_freeHead = m_slots[id.index].code;
    m_slots[id.index] = {&object, id.code, 1};
    return {id, true};
}

bool NativeWeakIdTable::ReleaseWeakId(NativeWeakId& id) {
    AutoLock lock(m_mutex);
    // With two holders the first call leaves one and returns false; the second frees the slot and
    // returns true, which tells the object to give back the table's reference just once.
    if (!IsLive_Locked(id) || --m_slots[id.index].holders > 0) {
        return false;
    }
    // Locks the mutex again, so it has to be recursive.
    DisposeWeakId(id);
    return true;
}

bool NativeWeakIdTable::ReleaseAllWeakId(NativeWeakId& id) {
    AutoLock lock(m_mutex);
    if (!IsLive_Locked(id)) {
        return false;
    }
    // Copied for the trace, since DisposeWeakId overwrites the slot and clears the code of the id.
    const Item item = m_slots[id.index];
    const String text = id.ToString();
    DisposeWeakId(id);
    lock.Unlock();
    Debug::Trace(TraceLevel::Debug, "%s (%d) this=%p %s itemthis=%p, refCountId=%d\n", __func__, __LINE__, this, text,
                 item.object, item.holders - 1);
    return true;
}

void NativeWeakIdTable::DisposeWeakId(NativeWeakId& id) {
    AutoLock lock(m_mutex);
    if (IsLive_Locked(id)) {
        // In a free slot, code holds the index of the next free one. If slot 2 is freed and then
        // slot 0, the head is 0 and its code is 2, so the next two ids use slots 0 and 2.
        m_slots[id.index] = {.code = m_freeHead};
        m_freeHead = static_cast<int32_t>(id.index);
        id.code = 0;
    }
}

// An object frees its slot before it is deleted, and needs the mutex for that: here it can still be asked.
Ref<NativeWeakIdReferencedBase> NativeWeakIdTable::Find(const NativeWeakId& id) const {
    AutoLock lock(m_mutex);
    if (!IsLive_Locked(id) || !m_slots[id.index].object->TryAddRef()) {
        return nullptr;
    }
    // Takes over the reference that TryAddRef has added, so it is not counted twice.
    return {m_slots[id.index].object, /*addRef=*/false};
}

bool NativeWeakIdTable::IsLive_Locked(const NativeWeakId& id) const {
    // The object must be checked too: the code of a free slot is a link, which may happen to equal
    // the code of an id.
    return id.index < m_slots.size() && m_slots[id.index].object && m_slots[id.index].code == id.code;
}

List<NativeWeakId> NativeWeakIdTable::GetIds() const {
    AutoLock lock(m_mutex);
    List<NativeWeakId> ids;
    for (uint32_t index = 0; index < m_slots.size(); ++index) {
        if (m_slots[index].object) {
            ids.push_back({index, m_slots[index].code});
        }
    }
    return ids;
}

namespace fx {

NativeWeakIdTable& GetNativeWeakIdTable() {
    // Never deleted, so an object destroyed late in the process can still free its slot.
    static NativeWeakIdTable& table = *new NativeWeakIdTable;
    return table;
}

void CloseNativeWeakId(const NativeWeakId& id) {
    if (const auto object = GetNativeWeakIdTable().Get(id)) {
        object->CloseNativeWeakId();
    }
}

void DisposeNativeWeakId(const NativeWeakId& id) {
    if (const auto object = GetNativeWeakIdTable().Get(id)) {
        object->DisposeNativeWeakId();
    }
}

void TreeDisposeNativeWeakId(const NativeWeakId& id) {
    Debug::Trace(TraceLevel::Debug, "%s (%d) BEFORE\n", __func__, __LINE__);
    if (const auto object = GetNativeWeakIdTable().Get(id)) {
        object->TreeDisposeNativeWeakId();
        Debug::Trace(TraceLevel::Debug, "%s (%d) AFTER\n", __func__, __LINE__);
    }
}

// The ids go first, then the operations that are still queued are cancelled.
void DisposeAllNativeWeakId() {
    Debug::Trace(TraceLevel::Debug, "%s (%d) BEFORE\n", __func__, __LINE__);
    GetNativeWeakIdTable().DisposeAll();
    Debug::Trace(TraceLevel::Debug, "%s (%d) AFTER\n", __func__, __LINE__);
    if (FxHost* host = FxHost::GetHost()) {
        host->CancelAllOperations();
    }
    Debug::Trace(TraceLevel::Debug, "%s (%d) CANCELLED OPERATIONS\n", __func__, __LINE__);
}

}

}
