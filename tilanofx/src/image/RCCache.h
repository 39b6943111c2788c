#pragma once

#include "core/containers/Map.h"
#include "core/memory/Ref.h"
#include "core/threads/Mutex.h"

namespace morvik {

template <class T, class Key>
class RCCache;

namespace cachedetail {

// What a cache shares with its items, so that either may end first.
template <class T, class Key>
struct RCCacheMutex : Referenced {
    Mutex mutex;
    RCCache<T, Key>* cache = nullptr;  // null once it has ended
};

// A T that leaves its cache as its last reference goes.
template <class T, class Key>
class RCCacheItem final : public T {
public:
    using T::T;

    void DestroyInstance() const override {
        if (m_cacheMutex) {
            AutoLock lock(m_cacheMutex->mutex);
            if (m_cacheMutex->cache) {
                m_cacheMutex->cache->Forget(this);
            }
        }
        delete this;
    }

private:
    friend class RCCache<T, Key>;

    Ref<RCCacheMutex<T, Key>> m_cacheMutex;  // null until it is in a cache
};

}

// Finds the objects that somebody still holds, by their keys; it keeps none alive. Any thread.
// A T is counted, has its key for its `GetHash()`, and tells by `IsValid()` whether it could be made.
template <class T, class Key>
class RCCache {
public:
    RCCache() { m_mutex->cache = this; }
    RCCache(const RCCache&) = delete;
    RCCache& operator=(const RCCache&) = delete;
    virtual ~RCCache() { Close(); }

    // Null when there is none, or it is on its way out.
    Ref<T> FindItem(const Key& key) const {
        AutoLock lock(GetMutex());
        Item* item = m_nodes[key];
        return item && item->TryAddRef() ? Ref<T>(item, /*addRef=*/false) : nullptr;
    }

    // The object with that key, or else a new one from the arguments; null when that is not valid. It is made outside
    // the lock, so of two threads that make the same, one gets the other's.
    template <class... Args>
    Ref<T> CreateItem(const Key& key, const Args&... arguments) {
        if (Ref<T> known = FindItem(key)) {
            return known;
        }
        return Add(MakeRef<Item>(arguments...));
    }

    size_t Size() const {
        AutoLock lock(GetMutex());
        return m_nodes.size();
    }

protected:
    using Item = cachedetail::RCCacheItem<T, Key>;

    Mutex& GetMutex() const { return m_mutex->mutex; }

    Ref<T> Add(const Ref<Item>& item) {
        if (!item->IsValid()) {
            return nullptr;
        }
        AutoLock lock(GetMutex());
        if (Ref<T> known = FindItem(item->GetHash())) {
            return known;
        }
        m_nodes.SetAt(item->GetHash(), item);
        item->m_cacheMutex = m_mutex;
        return item;
    }

    // Under the mutex.
    virtual void Remove(const Key& key) { m_nodes.Remove(key); }

    // From now on no item calls back. A subclass does this first in its destructor.
    void Close() {
        AutoLock lock(GetMutex());
        m_mutex->cache = nullptr;
    }

private:
    friend Item;

    // A new item may have taken its place while it waited for the mutex.
    void Forget(const Item* item) {
        if (std::as_const(m_nodes)[item->GetHash()] == item) {
            Remove(item->GetHash());
        }
    }

    const Ref<cachedetail::RCCacheMutex<T, Key>> m_mutex = MakeRef<cachedetail::RCCacheMutex<T, Key>>();
    Map<Key, Item*> m_nodes;
};

// The same for objects that are also known by a path, so that their keys need not be worked out again.
// Several paths may lead to one object.
template <class T, class Key, class Path>
class RCKeyedCache final : public RCCache<T, Key> {
    using Base = RCCache<T, Key>;

public:
    ~RCKeyedCache() override { this->Close(); }

    using Base::CreateItem;

    Ref<T> CreateItem(const Path& path) {
        if (Ref<T> known = FindItemByPath(path)) {
            return known;
        }
        const Ref<T> item = this->Add(MakeRef<typename Base::Item>(path));
        if (item) {
            AddItemKey(path, item->GetHash());
        }
        return item;
    }

private:
    Ref<T> FindItemByPath(const Path& path) const {
        AutoLock lock(this->GetMutex());
        const Key* key = m_keys.Find(path);
        return key ? this->FindItem(*key) : nullptr;
    }

    void AddItemKey(const Path& path, const Key& key) {
        AutoLock lock(this->GetMutex());
        m_keys.SetAt(path, key);
    }

    void Remove(const Key& key) override {
        m_keys.RemoveIf([&](const auto& entry) { return entry.value == key; });
        Base::Remove(key);
    }

    Map<Path, Key> m_keys;
};

}
