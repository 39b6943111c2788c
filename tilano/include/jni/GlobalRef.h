#pragma once

#include <jni.h>

#include <utility>

namespace morvik::jni {

// Keeps a Java object alive through a global reference of its own, or holds nothing.
// Any thread may use it, but only one at a time may change it.
class GlobalRef {
public:
    GlobalRef() = default;
    explicit GlobalRef(jobject object) { Set(object); }
    GlobalRef(const GlobalRef& other) { Set(other.Get()); }
    GlobalRef(GlobalRef&& other) noexcept : m_obj(std::exchange(other.m_obj, nullptr)) {}
    GlobalRef& operator=(const GlobalRef& other);
    GlobalRef& operator=(GlobalRef&& other) noexcept;
    virtual ~GlobalRef();

    // Takes any kind of reference; the caller keeps its own.
    void Set(jobject obj);
    virtual jobject Get() const { return m_obj; }
    bool IsSet() const { return Get() != nullptr; }
    explicit operator bool() const { return IsSet(); }

    // A new local reference, to pass or return to Java.
    jobject NewLocalRef() const;

    // The same Java object, or equal ones by Java's equals.
    bool operator==(const GlobalRef& other) const;

protected:
    // Fills an empty holder that other threads may be filling too. The first wins, and all get its reference.
    jobject SetOnce(jobject obj) const;
    jobject GetIfSetOnce() const;

private:
    mutable jobject m_obj = nullptr;
};

}
