#pragma once

#include "core/memory/Relocatable.h"

#include <algorithm>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <utility>

namespace morvik {

enum class ResizePolicy {
    Grow = 0,   // by half, to 8 at least; never shrinks
    Exact = 1,  // to the very capacity asked for
};

// A growable array. Whatever needs memory returns false, and leaves the list as it was, when there is none.
// Not synchronised.
template <class T>
class List {
public:
    using value_type = T;
    using size_type = size_t;
    using iterator = T*;
    using const_iterator = const T*;

    constexpr List() = default;
    explicit List(size_t count) { resize(count); }
    List(size_t count, const T& value) { resize(count, value); }
    List(std::initializer_list<T> values) { Copy(values.begin(), values.size()); }
    List(const List& other) { Copy(other.data(), other.size()); }
    List(List&& other) noexcept { swap(other); }

    template <std::input_iterator Iterator>
    List(Iterator first, Iterator last) {
        while (first != last && emplace_back(*first)) {
            ++first;
        }
    }

    ~List() { clear(); }

    List& operator=(const List& other) {
        if (this != &other) {
            Copy(other.data(), other.size());
        }
        return *this;
    }

    List& operator=(List&& other) noexcept {
        List(std::move(other)).swap(*this);
        return *this;
    }

    size_t size() const { return m_count; }
    size_t capacity() const { return m_capacity; }
    bool empty() const { return m_count == 0; }

    T* data() { return m_elements; }
    const T* data() const { return m_elements; }
    T* begin() { return m_elements; }
    const T* begin() const { return m_elements; }
    T* end() { return m_elements + m_count; }
    const T* end() const { return m_elements + m_count; }
    auto rbegin() { return std::reverse_iterator(end()); }
    auto rbegin() const { return std::reverse_iterator(end()); }
    auto rend() { return std::reverse_iterator(begin()); }
    auto rend() const { return std::reverse_iterator(begin()); }

    T& operator[](size_t index) { return m_elements[index]; }
    const T& operator[](size_t index) const { return m_elements[index]; }
    T& front() { return m_elements[0]; }
    const T& front() const { return m_elements[0]; }
    T& back() { return m_elements[m_count - 1]; }
    const T& back() const { return m_elements[m_count - 1]; }

    // The index of the first element that equals the value, or -1.
    template <class Value>
    int IndexOf(const Value& value) const {
        const T* found = std::find(begin(), end(), value);
        return found == end() ? -1 : static_cast<int>(found - begin());
    }

    template <class Value>
    bool Contains(const Value& value) const {
        return IndexOf(value) >= 0;
    }

    bool push_back(const T& value) { return emplace_back(value); }
    bool push_back(T&& value) { return emplace_back(std::move(value)); }

    template <class... Args>
    bool emplace_back(Args&&... args) {
        if (m_count == m_capacity) [[unlikely]] {
            return GrowAndAppend(T(std::forward<Args>(args)...));  // made first: the arguments may lie in this list
        }
        std::construct_at(end(), std::forward<Args>(args)...);
        ++m_count;
        return true;
    }

    // An index beyond the end appends.
    bool insert(size_t index, T value) {
        index = std::min(index, m_count);
        if (!push_back(std::move(value))) {
            return false;
        }
        std::rotate(begin() + index, end() - 1, end());
        return true;
    }

    // The new element; null, with nothing inserted, for a position beyond the end.
    T* insert(std::convertible_to<const T*> auto position, T value) {
        const auto index = static_cast<size_t>(position - begin());
        return index <= m_count && insert(index, std::move(value)) ? begin() + index : nullptr;
    }

    // Erases as many of these elements as there are. Like all erasing, it keeps the order and the memory.
    void erase(size_t index, size_t count = 1) {
        if (index >= m_count || count == 0) {
            return;
        }
        count = std::min(count, m_count - index);
        std::rotate(begin() + index, begin() + index + count, end());
        pop_back(count);
    }

    // These return the position of the element that followed.
    T* erase(std::convertible_to<const T*> auto position) { return EraseAt(position, 1); }
    T* erase(std::convertible_to<const T*> auto first, const T* last) { return EraseAt(first, last - first); }

    // Erases the first element that equals the value; false when there is none.
    template <class Value>
    bool Remove(const Value& value) {
        const int index = IndexOf(value);
        if (index >= 0) {
            erase(index);
        }
        return index >= 0;
    }

    // Erases every element for which the predicate holds, and returns how many.
    template <class Predicate>
    size_t RemoveIf(Predicate predicate) {
        const size_t removed = end() - std::remove_if(begin(), end(), predicate);
        pop_back(removed);
        return removed;
    }

    void pop_back(size_t count = 1) {
        for (count = std::min(count, m_count); count > 0; --count) {
            std::destroy_at(m_elements + --m_count);
        }
    }

    // New elements are zero or default. resize(0) empties the list and keeps its memory.
    bool resize(size_t count, ResizePolicy policy = ResizePolicy::Grow) {
        if (!MakeRoomForExactly(count, policy)) {
            return false;
        }
        std::uninitialized_value_construct(end(), begin() + count);
        m_count = count;
        return true;
    }

    bool resize(size_t count, T value, ResizePolicy policy = ResizePolicy::Grow) {
        if (!MakeRoomForExactly(count, policy)) {
            return false;
        }
        std::uninitialized_fill(end(), begin() + count, value);
        m_count = count;
        return true;
    }

    bool reserve(size_t count, ResizePolicy policy = ResizePolicy::Grow) {
        return ResizeMemory(std::max(count, m_capacity), policy);
    }

    // Adds elements without constructing them: the caller fills them in.
    bool grow(size_t count, ResizePolicy policy = ResizePolicy::Grow) {
        static_assert(std::is_trivially_copyable_v<T>);
        if (count > kLargestCount || !reserve(m_count + count, policy)) {
            return false;
        }
        m_count += count;
        return true;
    }

    // Replaces the contents by converted copies of elements that lie elsewhere. Without memory the list ends empty.
    template <class U>
    bool Copy(const U* elements, size_t count) {
        pop_back(m_count);
        if (!reserve(count)) {
            return false;
        }
        std::uninitialized_copy_n(elements, count, m_elements);
        m_count = count;
        return true;
    }

    // Empties the list and frees its memory.
    void clear() { FreeMemory(); }

    // Frees the spare capacity.
    bool Trim() { return ResizeMemory(m_count, ResizePolicy::Exact); }

    void swap(List& other) noexcept {
        std::swap(m_elements, other.m_elements);
        std::swap(m_count, other.m_count);
        std::swap(m_capacity, other.m_capacity);
    }

    // Changes the capacity, though never to less than the count.
    bool ResizeMemory(size_t capacity, ResizePolicy policy) {
        if (policy == ResizePolicy::Exact) {
            capacity = std::max(capacity, m_count);
            return capacity == m_capacity || Reallocate(capacity);
        }
        return capacity <= m_capacity || Reallocate(std::max({capacity, m_capacity + m_capacity / 2, kFirstCapacity}));
    }

    // The elements' destructors, which run in index order, already find the list empty.
    void FreeMemory() {
        T* elements = std::exchange(m_elements, nullptr);
        m_capacity = 0;
        std::destroy_n(elements, std::exchange(m_count, 0));
        std::free(static_cast<void*>(elements));
    }

    // Lets qsort order the elements by a three-way comparison.
    template <int (*Compare)(const T&, const T&)>
    static int SortProxy(const void* a, const void* b) {
        return Compare(*static_cast<const T*>(a), *static_cast<const T*>(b));
    }

    friend bool operator==(const List& a, const List& b) { return std::equal(a.begin(), a.end(), b.begin(), b.end()); }

private:
    static constexpr size_t kFirstCapacity = 8;
    static constexpr size_t kLargestCount = UINT32_MAX;

    bool GrowAndAppend(T&& value) {
        if (!reserve(m_count + 1)) {
            return false;
        }
        std::construct_at(end(), std::move(value));
        ++m_count;
        return true;
    }

    bool MakeRoomForExactly(size_t count, ResizePolicy policy) {
        pop_back(m_count - std::min(count, m_count));
        return ResizeMemory(count, policy);
    }

    T* EraseAt(const T* position, size_t count) {
        const size_t index = std::min<size_t>(position - begin(), m_count);
        erase(index, count);
        return begin() + index;
    }

    bool Reallocate(size_t capacity) {
        static_assert(alignof(T) <= alignof(std::max_align_t));
        if (capacity == 0) {
            FreeMemory();
            return true;
        }
        T* moved = capacity <= kLargestCount ? MoveToNewBlock(capacity * sizeof(T)) : nullptr;
        if (!moved) {
            return false;
        }
        m_elements = moved;
        m_capacity = capacity;
        return true;
    }

    T* MoveToNewBlock(size_t bytes) {
        if constexpr (isRelocatable<T>) {
            return static_cast<T*>(std::realloc(static_cast<void*>(m_elements), bytes));
        } else {
            auto* block = static_cast<T*>(std::malloc(bytes));
            if (block) {
                std::uninitialized_move_n(m_elements, m_count, block);
                std::destroy_n(m_elements, m_count);
                std::free(static_cast<void*>(m_elements));
            }
            return block;
        }
    }

    T* m_elements = nullptr;
    size_t m_count = 0;
    size_t m_capacity = 0;
};

template <class T>
inline constexpr bool isRelocatable<List<T>> = true;

}
