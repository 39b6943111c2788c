#pragma once

#include "core/containers/Map.h"

#include <functional>

namespace morvik {

// Numbers hash to themselves, strings (and whatever else has a Hash) to their name hash.
template <class K>
struct Hasher {
    uint32_t operator()(const K& key) const {
        if constexpr (std::is_integral_v<K> || std::is_enum_v<K>) {
            return static_cast<uint32_t>(key);
        } else if constexpr (requires { key.Hash(); }) {
            return key.Hash();
        } else {
            return static_cast<uint32_t>(std::hash<K>()(key));
        }
    }
};

// A hash table with unique keys. Inserting or removing invalidates every index, iterator and pointer into it.
// Not synchronised.
template <class K, class V, class H = Hasher<K>>
class HashedMap {
public:
    using Item = KeyValue<K, V>;

    // Where a key is, or would go. True when it is there.
    struct ItemIndex {
        size_t bucket = 0;
        size_t position = 0;
        Item* item = nullptr;

        explicit operator bool() const { return item != nullptr; }
        Item* operator->() const { return item; }
        bool operator==(const ItemIndex& other) const { return item == other.item; }
    };
    static constexpr ItemIndex BAD_INDEX{SIZE_MAX, SIZE_MAX, nullptr};

    // Walks the items bucket by bucket.
    template <class Bucket>
    class KeyIterator {
    public:
        KeyIterator(Bucket* bucket, Bucket* end) : m_bucket(bucket), m_end(end) { SkipSpentBuckets(); }

        auto& operator*() const { return (*m_bucket)[m_position].item; }
        auto* operator->() const { return &**this; }
        bool operator==(const KeyIterator&) const = default;

        KeyIterator& operator++() {
            ++m_position;
            SkipSpentBuckets();
            return *this;
        }

    private:
        void SkipSpentBuckets() {
            for (; m_bucket != m_end && m_position == m_bucket->size(); ++m_bucket) {
                m_position = 0;
            }
        }

        Bucket* m_bucket;
        Bucket* m_end;
        size_t m_position = 0;
    };

    // The table keeps at least loadFactor buckets for each item.
    HashedMap() : HashedMap(1.0f) {}
    explicit HashedMap(float loadFactor) : m_loadFactor(loadFactor) { ResizeTable(0); }
    HashedMap(const HashedMap&) = default;
    HashedMap(HashedMap&& other) noexcept : HashedMap(other.m_loadFactor) { swap(other); }

    HashedMap& operator=(HashedMap other) noexcept {
        swap(other);
        return *this;
    }

    size_t size() const { return m_count; }
    bool empty() const { return m_count == 0; }
    size_t BucketCount() const { return m_buckets.size(); }

    auto begin() { return KeyIterator<List<Entry>>(m_buckets.begin(), m_buckets.end()); }
    auto end() { return KeyIterator<List<Entry>>(m_buckets.end(), m_buckets.end()); }
    auto begin() const { return KeyIterator<const List<Entry>>(m_buckets.begin(), m_buckets.end()); }
    auto end() const { return KeyIterator<const List<Entry>>(m_buckets.end(), m_buckets.end()); }

    ItemIndex GetIndex(const K& key) const {
        const uint32_t hash = H()(key);
        const size_t bucket = BucketOf(hash, m_buckets.size());
        const List<Entry>& entries = m_buckets[bucket];
        for (size_t position = 0; position < entries.size(); ++position) {
            if (entries[position].hash == hash && entries[position].item.key == key) {
                return {bucket, position, const_cast<Item*>(&entries[position].item)};
            }
        }
        return {bucket, entries.size(), nullptr};
    }

    ItemIndex FindKey(const K& key) const {
        const ItemIndex index = GetIndex(key);
        return index ? index : BAD_INDEX;
    }

    // The key's value, or null.
    V* Find(const K& key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
    const V* Find(const K& key) const {
        const ItemIndex index = GetIndex(key);
        return index ? &index->value : nullptr;
    }

    bool Contains(const K& key) const { return Find(key) != nullptr; }

    // Inserts an empty value when the key is missing.
    V& operator[](const K& key) {
        V* value = Find(key);
        return value ? *value : SetAt(key, V())->value;
    }

    // Inserts or replaces. BAD_INDEX without memory.
    ItemIndex SetAt(K key, V value) {
        if (const ItemIndex index = GetIndex(key)) {
            index->value = std::move(value);
            return index;
        }
        ResizeTable(m_count + 1);
        const uint32_t hash = H()(key);
        const size_t bucket = BucketOf(hash, m_buckets.size());
        List<Entry>& entries = m_buckets[bucket];
        if (!entries.reserve(entries.size() + 1, ResizePolicy::Exact)) {
            return BAD_INDEX;
        }
        entries.push_back(Entry{hash, Item{std::move(key), std::move(value)}});
        ++m_count;
        return {bucket, entries.size() - 1, &entries.back().item};
    }

    // False when the key is missing.
    bool Remove(const K& key) {
        const ItemIndex index = GetIndex(key);
        if (index) {
            --m_count;
            m_buckets[index.bucket].erase(index.position);
        }
        return static_cast<bool>(index);
    }

    void RemoveAll() { HashedMap(m_loadFactor).swap(*this); }

    // Makes sure of enough buckets for that many items; true when the table was rebuilt for it. The table never
    // shrinks, and it at least doubles, or nearly every insertion would rebuild it.
    bool ResizeTable(size_t itemCount) {
        const size_t wanted = std::max<size_t>(static_cast<size_t>(static_cast<float>(itemCount) * m_loadFactor), 1);
        return wanted > m_buckets.size() && Rebuild(PrimeFrom(std::max(wanted, 2 * m_buckets.size() + 1)));
    }

    void swap(HashedMap& other) noexcept {
        m_buckets.swap(other.m_buckets);
        std::swap(m_count, other.m_count);
        std::swap(m_loadFactor, other.m_loadFactor);
    }

private:
    // With the hash at hand, a look-up compares hardly any key but the right one.
    struct Entry {
        uint32_t hash;
        Item item;
    };

    static size_t BucketOf(uint32_t hash, size_t bucketCount) { return hash % static_cast<uint32_t>(bucketCount); }

    // Name hashes are sums of powers of 33, and would crowd into a few buckets if their number had a factor of it.
    static size_t PrimeFrom(size_t number) {
        for (size_t divisor = 2; divisor * divisor <= number; ++divisor) {
            if (number % divisor == 0) {
                return PrimeFrom(number + 1);
            }
        }
        return number;
    }

    // All memory is had before the first item moves, so that a failure loses none.
    bool Rebuild(size_t bucketCount) {
        List<List<Entry>> buckets;
        if (!buckets.resize(bucketCount, ResizePolicy::Exact)) {
            return false;
        }
        for (const List<Entry>& old : m_buckets) {
            for (const Entry& entry : old) {
                List<Entry>& entries = buckets[BucketOf(entry.hash, bucketCount)];
                if (!entries.reserve(entries.capacity() + 1, ResizePolicy::Exact)) {
                    return false;
                }
            }
        }
        for (List<Entry>& old : m_buckets) {
            for (Entry& entry : old) {
                buckets[BucketOf(entry.hash, bucketCount)].push_back(std::move(entry));
            }
        }
        m_buckets.swap(buckets);
        return true;
    }

    List<List<Entry>> m_buckets;
    size_t m_count = 0;
    float m_loadFactor;
};

}
