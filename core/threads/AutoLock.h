#pragma once

namespace morvik {

// Holds a lock until the end of its scope, or until told to let go. A null lock is skipped.
template <class LockType>
class AutoLockBase {
public:
    AutoLockBase(const AutoLockBase&) = delete;
    AutoLockBase& operator=(const AutoLockBase&) = delete;
    ~AutoLockBase() { Unlock(); }

    // Takes the lock again after Unlock. Returns whether it is held now.
    bool Lock() {
        if (m_lock && !m_held) {
            m_held = m_lock->Lock();
        }
        return m_held;
    }

    void Unlock() {
        if (m_held) {
            m_held = false;
            m_lock->Unlock();
        }
    }

    bool IsHeld() const { return m_held; }

protected:
    explicit AutoLockBase(LockType* lock) : m_lock(lock) {}

private:
    LockType* m_lock;
    bool m_held = false;
};

// AutoLock lock(m_mutex);
template <class LockType>
class [[nodiscard]] AutoLock : public AutoLockBase<LockType> {
public:
    explicit AutoLock(LockType* lock) : AutoLockBase<LockType>(lock) { this->Lock(); }
    explicit AutoLock(LockType& lock) : AutoLock(&lock) {}
};

}
