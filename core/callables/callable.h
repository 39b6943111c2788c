#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <utility>

namespace morvik {

// What callable::GetType reports.
namespace CallableType {
enum : int {
    Empty = -1,
    FreeFunction = 0,
    MemberFunction = 1,
    Event = 2,
    JavaMethod = 3,
    JavaStaticMethod = 4,
    Closure = 5
};
}

namespace detail {

template <class Signature>
class callable;

// Something that can be called, copied and compared: the interface behind function and event.
template <class R, class... Args>
class callable<R(Args...)> {
public:
    virtual ~callable() = default;

    virtual R operator()(Args... args) const = 0;

    // A copy on the heap, which the caller owns.
    virtual callable* Clone() const = 0;
    virtual int GetType() const = 0;

    // Whether both stand for the same target.
    virtual bool Equals(const callable& other) const = 0;

    // What a wrapper holds; any other callable is its own target.
    virtual const callable& Target() const { return *this; }

protected:
    // The other's target, when it is of that class.
    template <class Kind>
    static const Kind* TargetAs(const callable& other) {
        return dynamic_cast<const Kind*>(&other.Target());
    }
};

template <class Signature>
class free_function;

template <class R, class... Args>
class free_function<R(Args...)> final : public callable<R(Args...)> {
public:
    explicit free_function(R (*pointer)(Args...)) : m_pointer(pointer) {}

    R operator()(Args... args) const override { return m_pointer(std::forward<Args>(args)...); }
    free_function* Clone() const override { return new free_function(*this); }
    int GetType() const override { return CallableType::FreeFunction; }

    bool Equals(const callable<R(Args...)>& other) const override {
        const auto* same = this->template TargetAs<free_function>(other);
        return same && same->m_pointer == m_pointer;
    }

private:
    R (*m_pointer)(Args...);
};

template <class Signature, class Method>
class member_function;

// A member function bound to an object that must outlive it.
template <class R, class... Args, class Member, class Class>
class member_function<R(Args...), Member Class::*> : public callable<R(Args...)> {
public:
    // Only a const member function can be bound to a const object: whoever binds checks that.
    member_function(const Class* object, Member Class::* method)
        : m_object(const_cast<Class*>(object)), m_method(method) {}

    R operator()(Args... args) const override {
        return static_cast<R>((m_object->*m_method)(std::forward<Args>(args)...));
    }

    member_function* Clone() const override { return new member_function(*this); }
    int GetType() const override { return CallableType::MemberFunction; }

    bool Equals(const callable<R(Args...)>& other) const override {
        const auto* same = this->template TargetAs<member_function>(other);
        return same && same->m_object == m_object && same->m_method == m_method;
    }

private:
    Class* m_object;
    Member Class::* m_method;
};

// A member function that keeps its object alive. It equals one bound to the plain pointer.
template <class Signature, class Method, class Owner>
class owning_member_function final : public member_function<Signature, Method> {
public:
    owning_member_function(Owner owner, Method method)
        : member_function<Signature, Method>(owner.get(), method), m_owner(std::move(owner)) {}

    owning_member_function* Clone() const override { return new owning_member_function(*this); }

private:
    Owner m_owner;
};

inline uint64_t NextClosureId() {
    static std::atomic<uint64_t> next;
    return next.fetch_add(1, std::memory_order_relaxed);
}

template <class Signature, class Body>
class closure;

// A lambda or another function object. Those cannot be compared, so a closure equals only its own copies.
template <class R, class... Args, class Body>
class closure<R(Args...), Body> final : public callable<R(Args...)> {
public:
    explicit closure(Body body) : m_body(std::move(body)) {}

    R operator()(Args... args) const override {
        return static_cast<R>(std::invoke(m_body, std::forward<Args>(args)...));
    }
    closure* Clone() const override { return new closure(*this); }
    int GetType() const override { return CallableType::Closure; }

    bool Equals(const callable<R(Args...)>& other) const override {
        const auto* same = this->template TargetAs<closure>(other);
        return same && same->m_id == m_id;
    }

private:
    mutable Body m_body;
    uint64_t m_id = NextClosureId();
};

}
}
