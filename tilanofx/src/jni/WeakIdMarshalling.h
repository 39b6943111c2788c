#pragma once

#include "host/FxBase.h"
#include "host/ids/NativeWeakIdTable.h"
#include "jni/Convert.h"

namespace morvik::fx {

inline constexpr jni::StaticClass<"com/korvi/morvik/fx/NativeWeakId"> javaNativeWeakId;

// A new wrapper of the class, which counts as one more Java holder of the object. Empty when the object is dying.
jni::ObjectBase NewJavaWrapper(NativeWeakIdReferencedBase& object, const jni::Class& wrapperClass);

// No id for a wrapper that is empty or closed.
NativeWeakId GetWrappedId(const jni::ObjectBase& wrapper);

}

namespace morvik::jni {

template <>
struct TypeMarshal<NativeWeakId> {
    using JavaForm = Object<fx::javaNativeWeakId>;
    static NativeWeakId Unmarshal(const JavaForm& id);
};

// An object with a weak id crosses as a wrapper of its class's `s_javaWrapperClass`. A wrapper whose object is gone,
// or is no T, arrives as null.
template <class T>
    requires std::derived_from<T, NativeWeakIdReferencedBase>
struct TypeMarshal<Ref<T>> {
    using JavaForm = Object<T::s_javaWrapperClass>;

    static JavaForm Marshal(const Ref<T>& object) {
        if (!object) {
            return {};
        }
        if constexpr (requires { object->GetJavaWrapperClass(); }) {
            return fx::NewJavaWrapper(*object, object->GetJavaWrapperClass());
        } else {
            return fx::NewJavaWrapper(*object, T::s_javaWrapperClass);
        }
    }

    static Ref<T> Unmarshal(const JavaForm& wrapper) {
        if (!wrapper.IsSet()) {
            return nullptr;
        }
        const NativeWeakId id = fx::GetWrappedId(wrapper);
        if constexpr (std::derived_from<T, fx::FxBase>) {
            return dynamic_pointer_cast<T>(fx::FxBase::GetObjectFromId(id));
        } else {
            return fx::GetNativeWeakIdTable().Get<T>(id);
        }
    }
};

}
