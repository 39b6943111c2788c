#pragma once

#include "core/memory/Referenced.h"
#include "core/text/StringEncoded.h"

namespace morvik {

// One entry of the class factory: a class name and the way to make an object for it.
class ClassContainer {
public:
    explicit ClassContainer(String name) : m_hash(name.Hash()), m_name(std::move(name)) {}
    virtual ~ClassContainer() = default;

    // A new object that nobody holds yet.
    virtual Referenced* Create() const = 0;

    uint32_t GetHash() const { return m_hash; }
    const String& GetName() const { return m_name; }

private:
    uint32_t m_hash;
    String m_name;
};

template <class T>
class ClassContainerT final : public ClassContainer {
public:
    using ClassContainer::ClassContainer;

    Referenced* Create() const override { return new T(); }
};

}
