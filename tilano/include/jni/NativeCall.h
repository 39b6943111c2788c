#pragma once

#include "core/memory/Ref.h"
#include "jni/Convert.h"
#include "jni/Throw.h"

#include <tuple>
#include <vector>

namespace morvik::jni {

// The owning pointer by whose rule a T crosses.
template <class T>
struct Owner {
    using Type = Ref<T>;
};

template <class T>
using OwnerOf = typename Owner<T>::Type;

// The native object behind a Java wrapper. When it is gone: null, and a NullPointerException.
template <class T>
OwnerOf<T> GetCheckedPointer(jobject wrapper) {
    OwnerOf<T> object = FromJni<OwnerOf<T>>(wrapper);
    if (!object) {
        ThrowInvalidWeakId();
    }
    return object;
}

// The first line of every exported native. It hands the VM to the bridge, and throws the first Java exception that was
// asked for as the native returns, when nothing is left that could call Java.
//     jni::NativeCall call(env);
//     return call.Forward(self, &FxTimelineControl::ContainsMarker, name);
class NativeCall {
public:
    explicit NativeCall(JNIEnv* env);
    ~NativeCall();
    NativeCall(const NativeCall&) = delete;
    NativeCall& operator=(const NativeCall&) = delete;

    // The innermost one of the calling thread, or null.
    static NativeCall* Current();

    void Throw(const StringJava& javaExceptionClassName, const StringJava& message);

    // Keeps the object until the native returns, and for longer than the native's own variables.
    void Hold(const Ref<const Referenced>& object) { m_held.push_back(object); }

    // An argument as a native type. Object throws for a wrapper without a native object; As<Ref<T>> gives null quietly.
    template <class T, class J>
    T As(J value) const {
        return FromJni<T>(value);
    }
    template <class T>
    OwnerOf<T> Object(jobject wrapper) const {
        return GetCheckedPointer<T>(wrapper);
    }
    morvik::String String(jstring text) const;

    // A result as its JNI value.
    template <class T>
    JniTypeOf<T> Return(const T& value) const {
        return Convert<T>::NativeToJni(value);
    }

    // A whole native: calls the member function of the object behind `self`, with the arguments converted in order to
    // its parameters' types, and converts its result. Without an object it throws, and returns null, 0 or false.
    template <class T, class R, class... Parameters, class... Js>
    auto Forward(jobject self, R (T::*method)(Parameters...), Js... arguments) const {
        return Forwarder<T, R, Parameters...>::Call(self, method, arguments...);
    }
    template <class T, class R, class... Parameters, class... Js>
    auto Forward(jobject self, R (T::*method)(Parameters...) const, Js... arguments) const {
        return Forwarder<T, R, Parameters...>::Call(self, method, arguments...);
    }

private:
    template <class T, class R, class... Parameters>
    struct Forwarder {
        using Result = Convert<std::remove_cvref_t<R>>;

        template <class Member, class... Js>
        static typename Result::JniType Call(jobject self, Member method, Js... arguments) {
            const OwnerOf<T> object = GetCheckedPointer<T>(self);
            if (!object) {
                return typename Result::JniType();
            }
            // Braces, because they fix the order.
            const std::tuple<decltype(object.get()), std::remove_cvref_t<Parameters>...> all{
                object.get(), FromJni<std::remove_cvref_t<Parameters>>(arguments)...};
            if constexpr (std::is_void_v<R>) {
                std::apply(method, all);
            } else {
                return Result::NativeToJni(std::apply(method, all));
            }
        }
    };

    JNIEnv* m_env;
    NativeCall* m_outer;
    StringJava m_exceptionClassName;  // null while no exception was asked for
    StringJava m_message;
    std::vector<Ref<const Referenced>> m_held;
};

}
