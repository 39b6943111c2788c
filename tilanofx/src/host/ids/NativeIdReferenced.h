#pragma once

#include "core/memory/Ref.h"
#include "host/ids/NativeWeakIdReferencedBase.h"

#include <typeinfo>

namespace morvik {

// A T that Java keeps alive: while it has an id, the table holds one reference for all Java holders.
//     return MakeRef<NativeIdReferenced<FxScene>>(parent);
template <class T>
class NativeIdReferenced final : public T {
public:
    template <class... Args>
    explicit NativeIdReferenced(Args&&... args) : T(std::forward<Args>(args)...) {}

    NativeWeakId CreateWeakId(NativeWeakIdTable& table) override { return this->_AddWeakId(table); }
    void ReleaseStrongReference() override { this->ReleaseTableReference(TracedTypeName()); }
    bool IsStrongReference() const override { return true; }

private:
    static String TracedTypeName() {
        if constexpr (requires { T::GetTypeNameStatic(); }) {
            return T::GetTypeNameStatic();
        } else {
            return typeid(T).name();
        }
    }
};

// A T that lives by its native owners. Java holds only the id, which goes stale with the object.
template <class T>
class NativeWeakIdReferenced final : public T {
public:
    template <class... Args>
    explicit NativeWeakIdReferenced(Args&&... args) : T(std::forward<Args>(args)...) {}

    NativeWeakId CreateWeakId(NativeWeakIdTable& table) override { return this->_AddWeakId(table); }
    void ReleaseStrongReference() override {}
    bool IsStrongReference() const override { return false; }
};

}
