#pragma once

#include "core/memory/Referenced.h"
#include "host/ids/NativeWeakId.h"

namespace morvik {

class NativeWeakIdTable;

// The base of every object that Java can hold. Whether Java's hold keeps it alive is decided where it is created:
// see NativeIdReferenced.h. Any thread; the caller holds a reference.
class NativeWeakIdReferencedBase : public Referenced {
public:
    NativeWeakIdReferencedBase() = default;
    NativeWeakIdReferencedBase(const NativeWeakIdReferencedBase&) = delete;
    NativeWeakIdReferencedBase& operator=(const NativeWeakIdReferencedBase&) = delete;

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

private:
    std::atomic<NativeWeakIdTable*> m_table = nullptr;
    mutable NativeWeakId m_id;  // guarded by the table
};

}
