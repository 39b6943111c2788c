#pragma once

#include "content/ContentFormat.h"
#include "core/diagnostics/MemoryTracer.h"
#include "core/threads/Mutex.h"

namespace morvik::tilano {

class Deserializer;
class Serializer;

// What all asset libraries have in common, whatever they hold. Every operation takes the library's lock.
class LibraryBase : public ITraceable {
public:
    LibraryBase(const LibraryBase&) = delete;
    LibraryBase& operator=(const LibraryBase&) = delete;

    // The tag of the library's element in a content file.
    uint32_t GetType() const { return m_type.Hash(); }

    // Recursive.
    Mutex& GetLock() const { return m_lock; }

    virtual bool Save(Serializer& out) = 0;

    // Takes the entries of this library's element below the reader's current one; false when there is none.
    // An entry that is here already stays as it is or, with `reload`, reads itself again in place.
    virtual bool Load(Deserializer& in, bool prepare, bool reload) = 0;

    virtual void Clear() = 0;

    // Drops the entries that nobody else holds; with `collectSources` those of the stream sources too.
    virtual void GarbageCollection(bool collectSources) = 0;

    void Emit(MemoryTracer*) override {}

protected:
    explicit LibraryBase(Tag type);

    // Whether the library's own entries hide those of its stream sources, and not the other way round.
    bool IsInternalFirst() const { return m_internalFirst; }

    static void TraceUnpreparedEntry();

private:
    const Tag m_type;
    const bool m_internalFirst;
    mutable Mutex m_lock;
};

// A library that stays locked for as long as this lives.
template <typename L>
class LockedLibrary {
public:
    explicit LockedLibrary(L& library) : m_library(library), m_lock(library.GetLock()) {}

    L* operator->() const { return &m_library; }
    L& operator*() const { return m_library; }

private:
    L& m_library;
    AutoMutex m_lock;
};

}
