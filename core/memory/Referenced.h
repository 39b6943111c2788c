#pragma once

#include <atomic>
#include <cstdint>

namespace morvik {
namespace referenceddetail {

// What every counted object can do: end its own life.
class IUnknown_Base {
public:
    virtual ~IUnknown_Base() = default;

    // Called exactly once, on the thread that dropped the last reference. Override it to put the delete off.
    virtual void DestroyInstance() const { delete this; }
};

// Counting as an interface, for classes that leave the count to whoever implements them.
class IUnknown_Virtual : public IUnknown_Base {
public:
    virtual int32_t AddRef() const = 0;
    virtual int32_t Release() const = 0;
    virtual bool IsUniquelyReferenced() const = 0;
};

// The count itself. Its operations are virtual exactly when Interface declares them so. Any thread may call them.
template <class Interface>
class ReferencedBase : public Interface {
public:
    ReferencedBase() = default;

    // A copy is a new object that nobody holds yet, and assignment leaves an object its holders.
    ReferencedBase(const ReferencedBase&) {}
    ReferencedBase& operator=(const ReferencedBase&) { return *this; }

    // Both return the new count.
    int32_t AddRef() const { return ++m_referenceCount; }
    int32_t Release() const {
        const int32_t count = --m_referenceCount;
        if (count == 0) {
            m_referenceCount.store(kBeingDestroyed, std::memory_order_relaxed);
            this->DestroyInstance();
        }
        return count;
    }

    bool IsUniquelyReferenced() const { return m_referenceCount.load(std::memory_order_acquire) == 1; }

    // For tables that point at objects without owning them: takes a reference unless nobody holds the object,
    // because it is new or already on its way out.
    bool TryAddRef() const {
        int32_t count = m_referenceCount.load();
        while (count > 0 && !m_referenceCount.compare_exchange_weak(count, count + 1)) {
        }
        return count > 0;
    }

protected:
    // Drops a reference unless it is the last. Returns the new count, or 0 when nothing was dropped.
    int32_t ReleaseUnlessLast() const {
        int32_t count = m_referenceCount.load();
        while (count != 1 && !m_referenceCount.compare_exchange_weak(count, count - 1)) {
        }
        return count - 1;
    }

private:
    // Far from 0, so that references taken and dropped by a destructor cannot destroy the object again.
    static constexpr auto kBeingDestroyed = static_cast<int32_t>(0x82345678);

    mutable std::atomic<int32_t> m_referenceCount = 0;
};

}

// The base of shared objects. A new one has count 0 and belongs to nobody until the first Ref takes it.
class Referenced : public referenceddetail::ReferencedBase<referenceddetail::IUnknown_Virtual> {};

// The same count without virtual AddRef and Release, to mix into a class that has another primary base.
class NonVirtualReferenced : public referenceddetail::ReferencedBase<referenceddetail::IUnknown_Base> {};

}
