#pragma once

#include "core/registry/ClassContainer.h"

namespace morvik {

// Where classes are registered.
class IClassFactory {
public:
    virtual ~IClassFactory() = default;

    // Takes the container over. It replaces an earlier one of the same name hash. False for null and without memory.
    virtual bool AddType(ClassContainer* container) = 0;

    template <class T>
    bool AddType(String name) {
        return AddType(new ClassContainerT<T>(std::move(name)));
    }
};

// Makes objects by the hash of their class name. The graphics back end registers its subclasses last, under the names
// of their bases, so that asking for a base yields the class that can draw.
// Filled on one thread at start-up; after that any thread may read it.
class ClassFactory final : public IClassFactory {
public:
    static ClassFactory& Instance();

    // Destroys the process's factory; the next Instance() is an empty one.
    static void Release();

    using IClassFactory::AddType;
    bool AddType(ClassContainer* container) override;

    // A new object that nobody holds yet; null for an unknown hash.
    Referenced* Create(uint32_t hash) const;

    // Null also when the class registered under the hash is no T.
    template <class T>
    Ref<T> Create(uint32_t hash) const {
        return dynamic_pointer_cast<T>(Ref<Referenced>(Create(hash)));
    }

    // Empty for an unknown hash.
    String GetRegisteredClassName(uint32_t hash) const;

    // For an unknown name, unknownType.
    uint32_t GetRegisteredTypeByName(TextView name) const;

    static constexpr uint32_t unknownType = NameHash("BogusClassThatWeWontEverBuild");

private:
    const ClassContainer* Find(uint32_t hash) const;

    static ClassFactory* m_pInstance;

    List<ScopedPointer<ClassContainer>> m_containers;  // in the order of registration
};

}
