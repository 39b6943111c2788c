#pragma once

#include "core/callables/function.h"
#include "host/messages/IMessageSource.h"

#include <atomic>

namespace morvik::fx {

template <class T>
struct Message {
    T payload;
};

class IMessageListenerBase {
public:
    virtual ~IMessageListenerBase() = default;
};

template <class T>
class IMessageListener : public IMessageListenerBase {
public:
    virtual void OnMessageReceived(const Message<T>& message) = 0;
    // For the source to call.
    virtual void SetSource(IMessageSource<T>* source) = 0;
    virtual void Unbind() = 0;
    // The Java object that this listener feeds, if it is a bridge and the object lives.
    virtual JavaMessageSource GetJavaSource() { return {}; }
};

// A listener that knows the one source it is bound to. The most derived class unbinds in its destructor.
template <class T>
class MessageListener : public IMessageListener<T> {
public:
    void SetSource(IMessageSource<T>* source) override { m_source = source; }

    void Unbind() override {
        if (IMessageSource<T>* source = m_source) {
            source->Unbind(this);
        }
    }

private:
    std::atomic<IMessageSource<T>*> m_source = nullptr;
};

// Hands each message to a member function or a lambda.
template <class T>
class MessageCallbackListener final : public MessageListener<T> {
public:
    using Callback = function<void(const Message<T>&)>;

    explicit MessageCallbackListener(Callback callback) : m_callback(std::move(callback)) {}

    template <class Owner, class Method>
    MessageCallbackListener(Owner* owner, Method method) : m_callback(owner, method) {}

    ~MessageCallbackListener() override { this->Unbind(); }

    void OnMessageReceived(const Message<T>& message) override {
        const Callback callback = m_callback;  // it may destroy this listener
        callback(message);
    }

private:
    const Callback m_callback;
};

}
