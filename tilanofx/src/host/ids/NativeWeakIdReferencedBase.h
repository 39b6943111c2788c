#pragma once

#include "core/memory/Referenced.h"
#include "host/ids/NativeWeakId.h"

namespace morvik {

class NativeWeakIdTable;

// The base of every object that Java can hold. Whether Java's hold keeps it alive is decided where it is created:
// see NativeIdReferenced.h. Any thread; the caller holds a reference.
//
// It is destroyed under the host lock, and nobody waits for that: whoever drops the last reference without the lock
// leaves it to the render thread, behind all that the same thread has asked for before. So a holder of the lock may
// make a Ref from any plain pointer that the destructor would have cleared.
class NativeWeakIdReferencedBase : public Referenced {
public:
    NativeWeakIdReferencedBase() = default;
    NativeWeakIdReferencedBase(const NativeWeakIdReferencedBase&) = delete;
    NativeWeakIdReferencedBase& operator=(const NativeWeakIdReferencedBase&) = delete;

    // Also 0 when the last reference is on its way to the render thread.
    int32_t Release() const override;
    void DestroyInstance() const override;

    // The id for one more Java holder. No id for an object that is being destroyed.
    NativeWeakId GetNativeWeakId();

    // One Java holder lets go; with the last, the id is gone.
    void CloseNativeWeakId();
    // All Java holders lose the object at once. Handed to Java again, it gets a new id.
    void DisposeNativeWeakId();
    // The same for the object and all that it contains.
    virtual void TreeDisposeNativeWeakId() { DisposeNativeWeakId(); }

    virtual NativeWeakId CreateWeakId(NativeWeakIdTable& table) = 0;
    virtual void ReleaseStrongReference() = 0;
    virtual bool IsStrongReference() const = 0;

protected:
    // For a strong object a new id takes a reference, which ReleaseTableReference gives back.
    NativeWeakId _AddWeakId(NativeWeakIdTable& table);
    void ReleaseTableReference(const String& typeName);

    // Java no longer keeps this strong object alive. For what must not wait until it is destroyed; any thread.
    virtual void OnJavaLetGo() {}

private:
    std::atomic<NativeWeakIdTable*> m_table = nullptr;
    mutable NativeWeakId m_id;  // guarded by the table
};

}
