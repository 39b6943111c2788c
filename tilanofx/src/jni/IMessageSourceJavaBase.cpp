/*
 * Ties Java listeners to native handlers through a number kept in the Java field nativeHandle.
 * NewJavaListener files the handler in a shared table and writes its number to the listener;
 * onMessageReceived looks the number up and calls the handler, and deleteNative takes it out
 * again. The table's mutex is held just for the lookup or change, not while a handler runs.
 */
#include "jni/IMessageSourceJavaBase.h"

#include "core/threads/Mutex.h"
#include "jni/JObject.h"

#include <unordered_map>

namespace morvik::fx {

namespace {

using JavaListener = jni::Object<javaMessageListenerNative>;

// The handlers by the numbers that their Java listeners hold. They are shared, so that one which is being called
// outlives its removal.
class HandlerTable {
public:
    using Handler = std::shared_ptr<IMessageSourceJavaBase>;

    static HandlerTable& Instance() {
        // Deliberately not destroyed, so Java threads can still call in while the process runs its
        // static destructors.
        static HandlerTable& table = *new HandlerTable;
        return table;
    }

    int32_t Add(Handler handler) {
        AutoLock lock(m_mutex);
        // Incremented before use: the first handler gets 1, which leaves 0 free to mean no
        // handler.
        m_handlers[++m_lastNumber] = std::move(handler);
        return m_lastNumber;
    }

    Handler Find(int32_t number) {
        AutoLock lock(m_mutex);
        const auto found = m_handlers.find(number);
        return found != m_handlers.end() ? found->second : nullptr;
    }

    void Remove(int32_t number) {
        const Handler removed = Find(number);  // dies after the lock is given up
        AutoLock lock(m_mutex);
        m_handlers.erase(number);
    }

private:
    Mutex m_mutex;
    std::unordered_map<int32_t, Handler> m_handlers;
    int32_t m_lastNumber = 0;
};

jni::Field<int32_t> NumberOf(const JavaListener& listener) {
    return listener.GetField<int32_t>("nativeHandle");
}

}

JavaListener NewJavaListener(std::unique_ptr<IMessageSourceJavaBase> handler) {
    const JavaListener listener = javaMessageListenerNative.NewInstance();
    // Without a Java object nothing is filed, and the handler dies with the parameter.
    if (listener.IsSet()) {
        NumberOf(listener).Set(HandlerTable::Instance().Add(std::move(handler)));
    }
    return listener;
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_MessageListenerNative_onMessageReceived(JNIEnv* env,
                                                                                                   jobject self,
                                                                                                   jobject message) {
    jni::NativeCall call(env);
    // A message that comes after deleteNative reads 0, finds no handler and is dropped.
    if (const auto handler = HandlerTable::Instance().Find(NumberOf(JavaListener(self)).Get())) {
        handler->OnMessageReceived(message);
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_MessageListenerNative_deleteNative(JNIEnv* env,
                                                                                              jobject self) {
    jni::NativeCall call(env);
    const auto number = NumberOf(JavaListener(self));
    HandlerTable::Instance().Remove(number.Get());
    // Makes a second deleteNative harmless, since Remove(0) erases nothing.
    number.Set(0);
}

}
