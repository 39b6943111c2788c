#pragma once

#include "core/containers/List.h"
#include "core/memory/Ref.h"
#include "core/threads/Mutex.h"
#include "host/ids/NativeWeakIdReferencedBase.h"

namespace morvik {

// Maps the ids that Java holds to their objects, and counts the Java holders of each. It owns no object.
// Any thread. No object's code runs under its mutex, so it may be called under any other lock.
class NativeWeakIdTable {
public:
    // Null for a stale id, for an object on its way out, and for one that is no T.
    template <class T = NativeWeakIdReferencedBase>
    Ref<T> Get(const NativeWeakId& id) const {
        return dynamic_pointer_cast<T>(Find(id));
    }

    // Disposes of the id of every object, as if Java had let go of them all.
    void DisposeAll();

    // ---- For the objects. `id` is the object's own, which only these read and write.

    struct Addition {
        NativeWeakId id;  // none when memory ran out
        bool isNew = false;
    };

    // Counts one more holder; the first makes the id.
    Addition AddWeakId(NativeWeakIdReferencedBase& object, NativeWeakId& id);
    // Counts one holder less. True when it was the last, and the id is gone.
    bool ReleaseWeakId(NativeWeakId& id);
    // Drops all holders. False when there was no id.
    bool ReleaseAllWeakId(NativeWeakId& id);
    void DisposeWeakId(NativeWeakId& id);

private:
    static constexpr int32_t kNoSlot = -1;
    static constexpr int32_t kFirstCode = 0x10000000;

    struct Item {
        NativeWeakIdReferencedBase* object = nullptr;  // null while the slot is free
        int32_t code = 0;                              // while it is free: the next free slot
        int32_t holders = 0;
    };

    Ref<NativeWeakIdReferencedBase> Find(const NativeWeakId& id) const;
    bool IsLive_Locked(const NativeWeakId& id) const;
    List<NativeWeakId> GetIds() const;

    mutable Mutex m_mutex;
    List<Item> m_slots;
    int32_t m_freeHead = kNoSlot;
    int32_t m_nextCode = kFirstCode;
};

namespace fx {

// The table of the process. The functions below work on it, and do nothing for a stale id.
NativeWeakIdTable& GetNativeWeakIdTable();

void CloseNativeWeakId(const NativeWeakId& id);
void DisposeNativeWeakId(const NativeWeakId& id);
void TreeDisposeNativeWeakId(const NativeWeakId& id);

// Also cancels all that is queued for the host, which it starts if need be.
void DisposeAllNativeWeakId();

}

}
