/*
 * Calls Java methods, static methods and constructors from C++, with the JNI signature assembled
 * at compile time from the C++ types. A call by name looks its method up each time and runs at
 * once, while GetMethod and GetStaticMethod look it up once and wrap the id in a callable for
 * repeated use. Method calls of both kinds end in JavaCall, which turns the arguments into jvalues
 * inside a local frame, invokes, and converts the result before that frame closes. A null method
 * id passes through as a default result or an empty function.
 */
#pragma once

#include "jni/Convert.h"
#include "jni/Invoke.h"
#include "jni/LocalReferenceScope.h"
#include "jni/VM.h"

#include <array>

namespace morvik::jni {

// The type as which an argument of type T goes to Java when no signature is spelled out.
template <class T>
struct PassAs {
    using Type = T;
};
// A literal deduces as an array whose length counts the terminator, so u"ab" arrives as
// char16_t[3]. Mapping every length to String gives them one signature and one conversion.
template <size_t N>
struct PassAs<char16_t[N]> {
    using Type = String;
};
template <size_t N>
struct PassAs<char[N]> {
    using Type = StringUTF8;
};
template <class T>
using Passed = typename PassAs<T>::Type;

// A call into Java: its JNI signature, and the conversion of its arguments and result.
template <class R, class... Args>
struct JavaCall {
    using Result = EntryType<JniTypeOf<R>>;

    // For an int result and two int arguments the fold yields "(" + "I" + "I" + ")" + "I", that is
    // "(II)I".
    static constexpr auto signature =
        (FixedText("(") + ... + Convert<Args>::signature) + FixedText(")") + Convert<R>::signature;

    static R OnObject(jobject object, jmethodID id, const Args&... arguments) {
        return Make(&Invoke<Result>::CallMethod, object, id, arguments...);
    }

    static R OnClass(jclass javaClass, jmethodID id, const Args&... arguments) {
        return Make(&Invoke<Result>::CallStaticMethod, javaClass, id, arguments...);
    }

    static ObjectBase OnConstructor(const Class& javaClass, const Args&... arguments) {
        JNIEnv* env = VM::GetEnv();
        // One slot for each argument and one for the new object, so two arguments ask for three.
        const LocalReferenceScope scope(env, sizeof...(Args) + 1);
        return javaClass.NewObject(env, signature.text, Values(arguments...));
    }

private:
    // The braces convert the arguments from left to right. A jvalue owns nothing, so references in
    // the array are good only while the caller's frame is open.
    static std::array<jvalue, sizeof...(Args)> Values(const Args&... arguments) {
        return {ToJValue(Convert<Args>::NativeToJni(arguments))...};
    }

    template <class Target>
    static R Make(Result (*invoke)(JNIEnv*, Target, jmethodID, const jvalue*), Target target, jmethodID id,
                  const Args&... arguments) {
        // Testing the id first means that a failed lookup never attaches the thread.
        JNIEnv* env = id ? VM::GetEnv() : nullptr;
        if (!env) {
            return R();
        }
        // A call that passes and returns only primitives, such as "(II)I", makes no references,
        // and the null environment below then skips the frame.
        constexpr bool makesReferences = (crossesAsObject<R> || ... || crossesAsObject<Args>);
        const LocalReferenceScope scope(makesReferences ? env : nullptr, sizeof...(Args) + 1);
        // Must follow the scope, so that references made by the conversions land in its frame.
        const auto values = Values(arguments...);
        if constexpr (std::is_void_v<R>) {
            invoke(env, target, id, values.data());
        } else {
            // The R is complete before the scope's destructor frees the local reference it was
            // read from.
            return FromJni<R>(invoke(env, target, id, values.data()));
        }
    }
};

template <class Signature>
class Method;

// An instance method, bound to an object that it keeps alive. Any thread may call it.
template <class R, class... Args>
class Method<R(Args...)> final : public morvik::detail::callable<R(Args...)> {
public:
    static const char* GetSignature() { return Call::signature.text; }

    Method(const GlobalRef& object, jmethodID id) : m_object(object), m_id(id) {}

    R operator()(Args... arguments) const override { return Call::OnObject(m_object.Get(), m_id, arguments...); }
    Method* Clone() const override { return new Method(*this); }
    int GetType() const override { return CallableType::JavaMethod; }

    bool Equals(const morvik::detail::callable<R(Args...)>& other) const override {
        const auto* same = this->template TargetAs<Method>(other);
        return same && same->m_id == m_id && same->m_object == m_object;
    }

private:
    using Call = JavaCall<R, std::remove_cvref_t<Args>...>;

    GlobalRef m_object;
    // Valid while the class stays loaded, which holding the object ensures.
    jmethodID m_id;
};

template <class Signature>
class StaticMethod;

// A static method; the descriptor keeps its class alive. Any thread may call it.
template <class R, class... Args>
class StaticMethod<R(Args...)> final : public morvik::detail::callable<R(Args...)> {
public:
    static const char* GetSignature() { return Call::signature.text; }

    StaticMethod(jclass javaClass, jmethodID id) : m_class(javaClass), m_id(id) {}

    R operator()(Args... arguments) const override { return Call::OnClass(m_class, m_id, arguments...); }
    StaticMethod* Clone() const override { return new StaticMethod(*this); }
    int GetType() const override { return CallableType::JavaStaticMethod; }

    bool Equals(const morvik::detail::callable<R(Args...)>& other) const override {
        const auto* same = this->template TargetAs<StaticMethod>(other);
        return same && same->m_id == m_id && same->m_class == m_class;
    }

private:
    using Call = JavaCall<R, std::remove_cvref_t<Args>...>;

    // A borrowed handle: clones copy it without taking a reference.
    jclass m_class;
    jmethodID m_id;
};

template <class R, class... Args>
R ObjectBase::Call(const char* name, const Args&... arguments) const {
    using Call = JavaCall<R, Passed<Args>...>;
    return Call::OnObject(Get(), FindMethod(name, Call::signature.text), arguments...);
}

template <class Signature>
function<Signature> ObjectBase::GetMethod(const char* name) const {
    if (jmethodID id = FindMethod(name, Method<Signature>::GetSignature())) {
        return Method<Signature>(*this, id);
    }
    // An empty function lets the caller test whether the method was found.
    return {};
}

template <class R, class... Args>
R Class::CallStatic(const char* name, const Args&... arguments) const {
    using Call = JavaCall<R, Passed<Args>...>;
    return Call::OnClass(GetClass(), GetStaticMethodId(VM::GetEnv(), name, Call::signature.text), arguments...);
}

template <class Signature>
function<Signature> Class::GetStaticMethod(const char* name) const {
    if (jmethodID id = GetStaticMethodId(VM::GetEnv(), name, StaticMethod<Signature>::GetSignature())) {
        return StaticMethod<Signature>(GetClass(), id);
    }
    return {};
}

template <class... Args>
ObjectBase Class::NewInstance(const Args&... arguments) const {
    // Constructors return void in JNI, so two int arguments look for "(II)V".
    return JavaCall<void, Passed<Args>...>::OnConstructor(*this, arguments...);
}

}
