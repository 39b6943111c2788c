#pragma once

#include <cstddef>
#include <memory>
#include <utility>

namespace morvik {

// The single owner of a heap object.
template <class T>
class ScopedPointer : public std::unique_ptr<T> {
public:
    using std::unique_ptr<T>::unique_ptr;
    ScopedPointer(std::unique_ptr<T>&& other) noexcept : std::unique_ptr<T>(std::move(other)) {}

    // Deletes the held object, unless it is the one given, and holds the given one.
    void Reset(T* object = nullptr) {
        if (object != this->get()) {
            this->reset(object);
        }
    }
};

// An array with its count. The elements are either owned (they come from new[]) or borrowed.
template <class T>
class ScopedArray {
public:
    ScopedArray() = default;
    explicit ScopedArray(size_t count) : ScopedArray(new T[count](), count, true) {}
    ScopedArray(T* elements, size_t count, bool owned) : m_elements(elements), m_count(count), m_owned(owned) {}
    ScopedArray(ScopedArray&& other) noexcept { swap(other); }

    ~ScopedArray() {
        if (m_owned) {
            delete[] m_elements;
        }
    }

    ScopedArray& operator=(ScopedArray other) noexcept {
        swap(other);
        return *this;
    }

    void swap(ScopedArray& other) noexcept {
        std::swap(m_elements, other.m_elements);
        std::swap(m_count, other.m_count);
        std::swap(m_owned, other.m_owned);
    }

    size_t size() const { return m_count; }
    bool empty() const { return m_count == 0; }
    T* data() const { return m_elements; }
    T* begin() const { return m_elements; }
    T* end() const { return m_elements + m_count; }
    T& operator[](size_t index) const { return m_elements[index]; }

private:
    T* m_elements = nullptr;
    size_t m_count = 0;
    bool m_owned = false;
};

}
