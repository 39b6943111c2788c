#pragma once

#include "jni/Object.h"

#include <memory>

namespace morvik::fx {

template <class T>
class IMessageListener;

inline constexpr jni::StaticClass<"com/korvi/morvik/fx/IMessageSource"> javaMessageSourceInterface;
using JavaMessageSource = jni::Object<javaMessageSourceInterface>;

class IMessageSourceBase {
public:
    virtual ~IMessageSourceBase() = default;

    // The Java object that is fed with this source's messages; empty while there is none.
    virtual JavaMessageSource GetJavaSource() = 0;
    virtual void UnbindAll() = 0;
};

// A source of messages with payloads of type T, as its listeners see it.
template <class T>
class IMessageSource : public IMessageSourceBase {
public:
    // Takes the listener from the source that it is bound to, and puts it last. Both ignore null.
    virtual void Bind(IMessageListener<T>* listener) = 0;
    virtual void Unbind(IMessageListener<T>* listener) = 0;

    // GetJavaSource, but when there is none, `makeBridge` is asked for a listener that has one. The source owns it.
    virtual JavaMessageSource EnsureJavaSource(std::unique_ptr<IMessageListener<T>> (*makeBridge)()) = 0;
};

}
