#pragma once

#include <array>

namespace morvik {

// The last N values of a series, the oldest at index 0. Not synchronised.
template <class T, int N>
class CircularBuffer {
public:
    static constexpr int capacity() { return N; }
    int size() const { return m_count; }
    bool empty() const { return m_count == 0; }
    bool full() const { return m_count == N; }

    // Any index will do: it wraps round in both directions.
    T* Pointer(int index) { return &m_items[Slot(index)]; }
    const T* Pointer(int index) const { return &m_items[Slot(index)]; }
    T& operator[](int index) { return *Pointer(index); }
    const T& operator[](int index) const { return *Pointer(index); }
    const T& front() const { return *Pointer(0); }
    const T& back() const { return *Pointer(m_count - 1); }

    // A full buffer forgets its oldest value.
    void push_back(T value) {
        if (full()) {
            pop_front();
        }
        *Pointer(m_count++) = std::move(value);
    }

    void pop_front() {
        if (!empty()) {
            m_items[m_head] = T();
            m_head = Slot(1);
            --m_count;
        }
    }

    void clear() { *this = {}; }

private:
    int Slot(int index) const { return (m_head + index % N + N) % N; }

    int m_head = 0;
    int m_count = 0;
    std::array<T, N> m_items{};
};

}
