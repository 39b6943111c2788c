#pragma once

#include "core/callables/MulticastEvent.h"
#include "core/memory/Ref.h"
#include "core/registry/Guid.h"
#include "host/ids/NativeWeakIdReferencedBase.h"
#include "jni/Object.h"

namespace morvik::tilano {
class Node;
}

namespace morvik::fx {

// The root of the scene layer's types: objects, controls, views, scenes and animations. Each has a type id, a name
// and a Java class that wraps it; FxType declares them for a subclass.
// The destructor cancels the calls that are still queued for the object.
class FxBase : public NativeWeakIdReferencedBase {
public:
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxBase"> s_javaWrapperClass{};

    ~FxBase() override;

    // Null, with a trace, when no live object has the id.
    static Ref<FxBase> GetObjectFromId(const NativeWeakId& id);

    static const Guid& GetTypeIdStatic();
    static const Guid& GetBaseTypeIdStatic() { return Guid::Null(); }
    static String GetTypeNameStatic() { return u"morvik::fx::FxBase"; }
    static const jni::Class& GetJavaWrapperClassStatic() { return s_javaWrapperClass; }

    virtual const Guid& GetTypeId() const { return GetTypeIdStatic(); }
    virtual const Guid& GetBaseTypeId() const { return GetBaseTypeIdStatic(); }
    virtual String GetTypeName() const { return GetTypeNameStatic(); }
    virtual const jni::Class& GetJavaWrapperClass() const { return GetJavaWrapperClassStatic(); }
    // Whether the id is that of the object's class or of one of its bases.
    virtual bool IsA(const Guid& typeId) const { return typeId == GetTypeIdStatic(); }

    // What the type registry calls for a node that carries a control of the type, unless the type has its own.
    static void EnsureControlTypeID(tilano::Node* /*node*/) {}
    static bool PreValidateNode(tilano::Node* /*node*/) { return false; }
    static void ExportNode(tilano::Node* /*node*/) {}
    static bool PostValidateNode(tilano::Node* /*node*/) { return false; }

    // Raised under the host lock when the object has nothing left to do, as its scene was unloaded or destroyed, and
    // when it is destroyed itself.
    event<void(FxBase&)> m_onEnd;

protected:
    // Null for an object whose destructor is running: a reference to it could be kept for longer than it lasts.
    template <class T>
    static Ref<T> HoldIfAlive(T* object) {
        return object && object->TryAddRef() ? Ref<T>(object, /*addRef=*/false) : nullptr;
    }
};

// The object as a T; null when it is null or no T. T is a class with a type id of its own.
template <class T, class From>
T* fx_cast(From* object) {
    return object && object->IsA(T::GetTypeIdStatic()) ? static_cast<T*>(object) : nullptr;
}

template <class T, class From>
Ref<T> fx_cast(const Ref<From>& object) {
    return fx_cast<T>(object.get());
}

}
