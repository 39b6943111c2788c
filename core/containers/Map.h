#pragma once

#include "core/containers/List.h"

namespace morvik {

template <class K, class V>
struct KeyValue {
    K key;
    V value;
};

template <class K, class V>
inline constexpr bool isRelocatable<KeyValue<K, V>> = isRelocatable<K> && isRelocatable<V>;

// A small table: pairs in insertion order, searched from the front. Keys may repeat. Not synchronised.
// Look-ups take anything that compares with a key.
template <class K, class V>
class Map {
public:
    using Pair = KeyValue<K, V>;

    Map() = default;
    Map(std::initializer_list<Pair> pairs) : m_pairs(pairs) {}

    size_t size() const { return m_pairs.size(); }
    bool empty() const { return m_pairs.empty(); }
    Pair* begin() { return m_pairs.begin(); }
    const Pair* begin() const { return m_pairs.begin(); }
    Pair* end() { return m_pairs.end(); }
    const Pair* end() const { return m_pairs.end(); }

    const K& KeyAt(size_t index) const { return m_pairs[index].key; }
    V& ValueAt(size_t index) { return m_pairs[index].value; }
    const V& ValueAt(size_t index) const { return m_pairs[index].value; }

    // The index of the first pair with that key, or -1.
    template <class Key = K>
    int FindKey(const Key& key) const {
        for (size_t index = 0; index < size(); ++index) {
            if (Matches(KeyAt(index), key)) {
                return static_cast<int>(index);
            }
        }
        return -1;
    }

    // The value of the first pair with that key, or null. Valid until the map changes.
    template <class Key = K>
    const V* Find(const Key& key) const {
        const int index = FindKey(key);
        return index < 0 ? nullptr : &ValueAt(index);
    }

    template <class Key = K>
    V* Find(const Key& key) {
        return const_cast<V*>(std::as_const(*this).Find(key));
    }

    template <class Key = K>
    bool Contains(const Key& key) const {
        return FindKey(key) >= 0;
    }

    // Appends a pair with an empty value when the key is missing.
    V& operator[](const K& key) {
        const int index = FindKey(key);
        return ValueAt(index >= 0 ? index : Add(key, V()));
    }

    // An empty value when the key is missing.
    const V& operator[](const K& key) const {
        static const V& none = *new V();
        const V* value = Find(key);
        return value ? *value : none;
    }

    // Appends, even when the key is there already. The new pair's index, or -1 without memory.
    int Add(K key, V value) {
        if (!Resize(size() + 1)) {
            return -1;
        }
        m_pairs.push_back(Pair{std::move(key), std::move(value)});
        return static_cast<int>(size()) - 1;
    }

    // Replaces the first pair with that key, or appends. The pair's index, or -1 without memory.
    int SetAt(K key, V value) {
        const int index = FindKey(key);
        if (index < 0) {
            return Add(std::move(key), std::move(value));
        }
        m_pairs[index] = Pair{std::move(key), std::move(value)};
        return index;
    }

    // Both keep the order of the other pairs, and return false when there is no such pair.
    bool RemoveAt(int index) {
        if (index < 0 || static_cast<size_t>(index) >= size()) {
            return false;
        }
        m_pairs.erase(index);
        return true;
    }

    template <class Key = K>
    bool Remove(const Key& key) {
        return RemoveAt(FindKey(key));
    }

    template <class Predicate>
    size_t RemoveIf(Predicate predicate) {
        return m_pairs.RemoveIf(predicate);
    }

    void RemoveAll() { m_pairs.clear(); }

    // Makes room for that many pairs.
    bool Resize(size_t count) {
        return m_pairs.reserve((count + kGrowthStep - 1) / kGrowthStep * kGrowthStep, ResizePolicy::Exact);
    }

    void swap(Map& other) noexcept { m_pairs.swap(other.m_pairs); }

private:
    static constexpr size_t kGrowthStep = 8;

    template <class Key>
    static bool Matches(const K& stored, const Key& key) {
        if constexpr (std::is_integral_v<K>) {
            return stored == static_cast<K>(key);
        } else {
            return stored == key;
        }
    }

    List<Pair> m_pairs;
};

}
