#pragma once

#include "content/AssetHold.h"
#include "content/Deserializer.h"
#include "content/LibraryBase.h"
#include "content/Serializer.h"
#include "content/StreamSourceCollection.h"
#include "core/containers/List.h"
#include "core/memory/Ref.h"

#include <algorithm>

namespace morvik::tilano {

// The shared assets of one kind, at most one for each key. Nodes store the key and look the asset up here.
// A T is Referenced and has GetID(), Load(Deserializer&) and Save(Serializer&): see Asset.
// May be used from any thread.
template <typename T, typename K = uint32_t>
class Library : public LibraryBase {
public:
    explicit Library(Tag type) : LibraryBase(type) {}

    // False for a null entry, a key that is taken, or an entry that cannot be prepared.
    virtual bool Add(const Ref<T>& entry, bool prepare);
    virtual void Remove(const K& key);

    // Look among the entries and in the stream sources.
    virtual bool Find(const K& key, Ref<T>& found);
    Ref<T> FindRef(const K& key);

    bool EntryExists(const T* entry) const;
    size_t Size() const;

    // Hold GetLock() while you look at it.
    const List<Ref<T>>& GetCollection() const { return m_entries; }

    // Further content files whose entries are loaded when first asked for. Hold GetLock() while you change it.
    Ref<StreamSourceCollection<T, K>> GetStreamSourceCollection();

    bool Save(Serializer& out) override;
    bool Load(Deserializer& in, bool prepare, bool reload) override;
    void Clear() override;
    void GarbageCollection(bool collectSources) override;

protected:
    // Makes an entry ready for use; false keeps it out of the library.
    virtual bool PrepareEntry(T&) { return true; }

    // The entry has read itself again.
    virtual void OnReloaded(T&) {}

    // True for an entry that outlives Clear and every collection.
    virtual bool IsPermanent(const T&) const { return false; }

    // The caller holds the lock.
    Ref<T> FindInternal(const K& key) const;
    Ref<T> FindExternal(const K& key) const;

private:
    bool LoadEntry(Deserializer& in, bool prepare, bool reload);
    bool ReloadEntry(Deserializer& in, const K& key, bool prepare);
    template <typename Predicate>
    void RemoveIf(Predicate doomed);

    List<Ref<T>> m_entries;
    Ref<StreamSourceCollection<T, K>> m_sources;
};

template <typename T, typename K>
bool Library<T, K>::Add(const Ref<T>& entry, bool prepare) {
    const AutoMutex lock(GetLock());
    if (!entry || EntryExists(entry.get())) {
        return false;
    }
    if (prepare && !PrepareEntry(*entry)) {
        TraceUnpreparedEntry();
        return false;
    }
    m_entries.push_back(entry);
    return true;
}

template <typename T, typename K>
void Library<T, K>::Remove(const K& key) {
    const AutoMutex lock(GetLock());
    RemoveIf([&](const Ref<T>& entry) { return entry->GetID() == key; });
}

template <typename T, typename K>
bool Library<T, K>::Find(const K& key, Ref<T>& found) {
    const AutoMutex lock(GetLock());
    Ref<T> entry = IsInternalFirst() ? FindInternal(key) : FindExternal(key);
    if (!entry) {
        entry = IsInternalFirst() ? FindExternal(key) : FindInternal(key);
    }
    if (!entry) {
        return false;
    }
    found = std::move(entry);
    return true;
}

template <typename T, typename K>
Ref<T> Library<T, K>::FindRef(const K& key) {
    Ref<T> found;
    Find(key, found);
    return found;
}

template <typename T, typename K>
bool Library<T, K>::EntryExists(const T* entry) const {
    const AutoMutex lock(GetLock());
    return entry && FindInternal(entry->GetID());
}

template <typename T, typename K>
size_t Library<T, K>::Size() const {
    const AutoMutex lock(GetLock());
    return m_entries.size();
}

template <typename T, typename K>
Ref<StreamSourceCollection<T, K>> Library<T, K>::GetStreamSourceCollection() {
    const AutoMutex lock(GetLock());
    if (!m_sources) {
        m_sources = MakeRef<StreamSourceCollection<T, K>>(GetType());
    }
    return m_sources;
}

template <typename T, typename K>
bool Library<T, K>::Save(Serializer& out) {
    const AutoMutex lock(GetLock());
    return out.WriteElement(GetType(), [&] {
        return std::ranges::all_of(m_entries, [&](const Ref<T>& entry) { return entry->Save(out); });
    });
}

template <typename T, typename K>
bool Library<T, K>::Load(Deserializer& in, bool prepare, bool reload) {
    const AutoMutex lock(GetLock());
    const auto library = in.Enter(GetType());
    return library && in.ForEachNode([&] { return LoadEntry(in, prepare, reload); });
}

template <typename T, typename K>
void Library<T, K>::Clear() {
    const AutoMutex lock(GetLock());
    RemoveIf([this](const Ref<T>& entry) { return !IsPermanent(*entry); });
}

template <typename T, typename K>
void Library<T, K>::GarbageCollection(bool collectSources) {
    const AutoMutex lock(GetLock());
    RemoveIf([this](const Ref<T>& entry) { return entry->IsUniquelyReferenced() && !IsPermanent(*entry); });
    if (collectSources && m_sources) {
        m_sources->GarbageCollection();
    }
}

template <typename T, typename K>
Ref<T> Library<T, K>::FindInternal(const K& key) const {
    for (const Ref<T>& entry : m_entries) {
        if (entry->GetID() == key) {
            return entry;
        }
    }
    return nullptr;
}

template <typename T, typename K>
Ref<T> Library<T, K>::FindExternal(const K& key) const {
    Ref<T> found;
    if (m_sources) {
        m_sources->Find(key, found);
    }
    return found;
}

// False ends the load of the library; an entry of an unknown class, or one that fails to load, is only skipped.
template <typename T, typename K>
bool Library<T, K>::LoadEntry(Deserializer& in, bool prepare, bool reload) {
    if (uint32_t classHash = 0; !in.Read("Type", classHash)) {
        return false;
    }
    const Ref<T> entry = in.CreateObject<T>();
    if (const Deserializer::Scope restore(in); !entry || !entry->Load(in)) {
        return true;
    }
    if (!EntryExists(entry.get())) {
        if (Add(entry, prepare)) {
            AssetHold::Add(entry, [this, entry] { Remove(entry->GetID()); });
        }
        return true;
    }
    AssetHold::Add(FindInternal(entry->GetID()));
    return !reload || ReloadEntry(in, entry->GetID(), prepare);
}

template <typename T, typename K>
bool Library<T, K>::ReloadEntry(Deserializer& in, const K& key, bool prepare) {
    const Ref<T> entry = FindRef(key);
    entry->Load(in);
    if (prepare && !PrepareEntry(*entry)) {
        TraceUnpreparedEntry();
        Remove(key);
        return false;
    }
    OnReloaded(*entry);
    return true;
}

// The entries end once the list is whole again: a destructor may look into the library.
template <typename T, typename K>
template <typename Predicate>
void Library<T, K>::RemoveIf(Predicate doomed) {
    List<Ref<T>> kept;
    for (const Ref<T>& entry : m_entries) {
        if (!doomed(entry)) {
            kept.push_back(entry);
        }
    }
    m_entries.swap(kept);
}

}
