#pragma once

#include "host/messages/MessageListener.h"
#include "jni/JObject.h"
#include "jni/JavaCallbackScope.h"

namespace morvik::fx {

// The native end of a Java MessageSourceNative. It holds the Java object weakly; that keeps itself alive while it has
// listeners and this end exists.
class JavaSourcePeer {
public:
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/MessageSourceNative"> s_javaClass{};
    using JavaObject = jni::Object<s_javaClass>;

    JavaSourcePeer();
    ~JavaSourcePeer();
    JavaSourcePeer(const JavaSourcePeer&) = delete;
    JavaSourcePeer& operator=(const JavaSourcePeer&) = delete;

    // Empty once it has been collected, which cannot happen before the first call.
    JavaObject Get();

private:
    JavaObject m_untilFirstGet;
    jni::WeakRef<JavaObject> m_javaSource;
};

// The bridge to Java: raises every message on a Java source, with the payload's Java form.
template <class T>
class MessageListenerJava final : public MessageListener<T> {
public:
    ~MessageListenerJava() override { this->Unbind(); }

    void OnMessageReceived(const Message<T>& message) override {
        if (const auto javaSource = m_peer.Get(); javaSource.IsSet()) {
            JavaCallbackScope scope;
            javaSource.Call("raiseMessage", jni::Boxed<T>(message.payload));
        }
    }

    JavaMessageSource GetJavaSource() override { return m_peer.Get(); }

private:
    JavaSourcePeer m_peer;
};

}

// A source crosses as the same Java object for as long as that lives.
template <class T>
struct morvik::jni::TypeMarshal<morvik::fx::IMessageSource<T>*> {
    using JavaForm = fx::JavaMessageSource;

    static JavaForm Marshal(fx::IMessageSource<T>* source) {
        const auto makeBridge = []() -> std::unique_ptr<fx::IMessageListener<T>> {
            return std::make_unique<fx::MessageListenerJava<T>>();
        };
        return source ? source->EnsureJavaSource(makeBridge) : JavaForm();
    }
};
