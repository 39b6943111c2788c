#pragma once

#include "core/callables/function.h"
#include "core/memory/Ref.h"

#include <tuple>

namespace morvik {

// A call that is put off, with all it needs: made on one thread, handed over by Ref, executed on another.
template <class R>
class Functor : public Referenced {
public:
    using Result = R;

    virtual bool IsSet() const = 0;
    virtual R Execute() = 0;
};

template <class Signature>
class FunctorBase;

template <class R, class... Params>
class FunctorBase<R(Params...)> : public Functor<R> {
public:
    explicit FunctorBase(function<R(Params...)> target) : m_function(std::move(target)) {}

    bool IsSet() const override { return !m_function.empty(); }

protected:
    function<R(Params...)> m_function;
};

template <class Signature>
class FunctorN;

// A function with its own copies of any number of arguments.
template <class R, class... Params>
class FunctorN<R(Params...)> final : public FunctorBase<R(Params...)> {
public:
    explicit FunctorN(function<R(Params...)> target, std::remove_cvref_t<Params>... arguments)
        : FunctorBase<R(Params...)>(std::move(target)), m_arguments(std::move(arguments)...) {}

    R Execute() override { return std::apply(this->m_function, m_arguments); }

private:
    std::tuple<std::remove_cvref_t<Params>...> m_arguments;
};

namespace detail {

// A lambda that is executed as it is. It need not be copyable.
template <class Body>
class ClosureFunctor final : public Functor<std::invoke_result_t<Body&>> {
public:
    explicit ClosureFunctor(Body body) : m_body(std::move(body)) {}

    bool IsSet() const override { return true; }
    std::invoke_result_t<Body&> Execute() override { return m_body(); }

private:
    Body m_body;
};

}

// The arguments are converted to the parameters' types and copied now.
template <class R, class... Params, class... Args>
Ref<Functor<R>> MakeFunctor(R (*target)(Params...), Args&&... arguments) {
    return new FunctorN<R(Params...)>(target, std::forward<Args>(arguments)...);
}

template <class R, class... Params, class... Args>
Ref<Functor<R>> MakeFunctor(function<R(Params...)> target, Args&&... arguments) {
    return new FunctorN<R(Params...)>(std::move(target), std::forward<Args>(arguments)...);
}

template <class Body>
Ref<Functor<std::invoke_result_t<Body&>>> MakeFunctor(Body body) {
    return new detail::ClosureFunctor<Body>(std::move(body));
}

// The object is a plain pointer, which is only borrowed, or a Ref, which the functor keeps.
template <class Object, class R, class Class, class... Params, class... Args>
Ref<Functor<R>> MakeMemberFunctor(Object object, R (Class::*method)(Params...), Args&&... arguments) {
    return MakeFunctor(function<R(Params...)>(std::move(object), method), std::forward<Args>(arguments)...);
}

template <class Object, class R, class Class, class... Params, class... Args>
Ref<Functor<R>> MakeMemberFunctor(Object object, R (Class::*method)(Params...) const, Args&&... arguments) {
    return MakeFunctor(function<R(Params...)>(std::move(object), method), std::forward<Args>(arguments)...);
}

}
