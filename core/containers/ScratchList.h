#pragma once

#include "core/containers/List.h"

namespace morvik {

// An array that is refilled every frame. Elements that go out of use stay constructed and come back as they were left.
template <class T>
class ScratchList {
public:
    // Takes the next element into use; null when there is no memory for it.
    T* push() { return resize(m_used + 1) ? &back() : nullptr; }

    // Elements that never were in use are zero or default.
    bool resize(size_t count) {
        if (count > m_elements.size() && !m_elements.resize(count)) {
            return false;
        }
        m_used = count;
        return true;
    }

    void pop_back() { m_used -= m_used > 0; }
    void clear() { m_used = 0; }

    size_t size() const { return m_used; }
    bool empty() const { return m_used == 0; }
    size_t ConstructedCount() const { return m_elements.size(); }

    T* pointer() { return m_elements.data(); }
    const T* pointer() const { return m_elements.data(); }
    T* begin() { return pointer(); }
    const T* begin() const { return pointer(); }
    T* end() { return pointer() + m_used; }
    const T* end() const { return pointer() + m_used; }
    T& operator[](size_t index) { return m_elements[index]; }
    const T& operator[](size_t index) const { return m_elements[index]; }
    T& back() { return m_elements[m_used - 1]; }
    const T& back() const { return m_elements[m_used - 1]; }

private:
    List<T> m_elements;
    size_t m_used = 0;
};

}
