#pragma once

#include "jni/Object.h"

#include <memory>

namespace morvik::fx {

// Native code that listens to a Java source.
class IMessageSourceJavaBase {
public:
    virtual ~IMessageSourceJavaBase() = default;

    // On the thread that raised the message, without the host lock.
    virtual void OnMessageReceived(jobject message) = 0;
};

inline constexpr jni::StaticClass<"com/korvi/morvik/fx/MessageListenerNative"> javaMessageListenerNative;

// A Java listener that hands its messages to the handler, and owns that until it is closed.
jni::Object<javaMessageListenerNative> NewJavaListener(std::unique_ptr<IMessageSourceJavaBase> handler);

}
