#pragma once

#include "core/callables/callable.h"
#include "core/memory/ScopedPointer.h"

#include <cstdlib>
#include <type_traits>

namespace morvik {

template <class Signature>
class function;

// A callback as a value: a free function, a member function with its object, a lambda, or a copy of any callable.
// Unlike std::function it can be compared, which is how events find their subscribers. Not synchronised.
template <class R, class... Args>
class function<R(Args...)> final : public detail::callable<R(Args...)> {
public:
    using Signature = R(Args...);
    using Callable = detail::callable<Signature>;

    function() = default;
    function(std::nullptr_t) {}
    function(Signature* pointer) : m_held(pointer ? new detail::free_function<Signature>(pointer) : nullptr) {}
    function(const Callable& other)
        : m_held(other.GetType() == CallableType::Empty ? nullptr : other.Target().Clone()) {}
    function(const function& other) : function(static_cast<const Callable&>(other)) {}
    function(function&&) noexcept = default;

    // The object is a plain pointer, which is only borrowed, or a Ref, which keeps it alive.
    template <class Object, class Method>
        requires std::is_member_function_pointer_v<Method> && std::is_invocable_r_v<R, Method, Object, Args...>
    function(Object object, Method method) {
        if constexpr (std::is_pointer_v<Object>) {
            m_held.Reset(new detail::member_function<Signature, Method>(object, method));
        } else {
            m_held.Reset(new detail::owning_member_function<Signature, Method, Object>(std::move(object), method));
        }
    }

    template <class Body>
        requires(!std::is_convertible_v<Body*, const Callable*> && std::is_invocable_r_v<R, Body&, Args...>)
    function(Body body) : m_held(new detail::closure<Signature, Body>(std::move(body))) {}

    function& operator=(function other) noexcept {
        m_held.swap(other.m_held);
        return *this;
    }

    explicit operator bool() const { return m_held != nullptr; }
    bool empty() const { return !m_held; }

    // An empty function does nothing and returns R().
    R operator()(Args... args) const override {
        if (m_held) {
            return (*m_held)(std::forward<Args>(args)...);
        }
        if constexpr (std::is_void_v<R> || std::is_default_constructible_v<R>) {
            return R();
        } else {
            std::abort();  // there is no such result to give
        }
    }

    function* Clone() const override { return new function(*this); }
    int GetType() const override { return m_held ? m_held->GetType() : CallableType::Empty; }

    // An empty function equals nothing, not even another empty one.
    bool Equals(const Callable& other) const override { return m_held && m_held->Equals(other.Target()); }
    const Callable& Target() const override { return m_held ? m_held->Target() : *this; }

private:
    ScopedPointer<Callable> m_held;
};

}
