#pragma once

#include "core/memory/Ref.h"
#include "core/threads/Mutex.h"

#include <unordered_map>

namespace morvik::jni {

// The ints by which Java names counted native objects, since no address fits one. A handle is positive, stays the same
// for its object while anybody holds it, and is not used again before the numbers wrap. 0 is null. For any thread.
class HandleTable {
public:
    static HandleTable& Instance();

    // Enters the object unless it is there, and takes one hold. Every hold is also a reference to the object.
    int32_t Enter(const Referenced* object);

    // Take and give back a hold; with the last the entry goes. Both return the object's new reference count, and 0 for
    // an unknown handle, which touches nothing.
    int32_t AddReference(int32_t handle);
    int32_t RemoveReference(int32_t handle);

    // Null for an unknown handle, and for an object that is no T.
    template <class T>
    Ref<T> Find(int32_t handle) const {
        return dynamic_pointer_cast<T>(FindAny(handle));
    }

private:
    struct Entry {
        Referenced* object;
        int32_t holds = 0;
    };

    Ref<Referenced> FindAny(int32_t handle) const;
    int32_t NextFreeHandle();

    mutable Mutex m_mutex;
    std::unordered_map<int32_t, Entry> m_entries;
    std::unordered_map<const Referenced*, int32_t> m_handles;
    int32_t m_lastHandle = 0;
};

}
