#pragma once

#include "core/callables/function.h"
#include "core/memory/Ref.h"
#include "jni/Convert.h"

namespace morvik::fx {

// The promise behind a Java FxFuture. If it is dropped before it is set, as when queued work is cancelled, the Java
// future is cancelled: nobody is left waiting. Any thread.
class FxFuture : public Referenced {
public:
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxFuture"> s_javaWrapperClass{};
    using JavaObject = jni::Object<s_javaWrapperClass>;

    explicit FxFuture(const JavaObject& future) : m_future(future) {}
    ~FxFuture() override;

    // With a new Java future.
    static Ref<FxFuture> Create();

    const JavaObject& GetJavaObject() const { return m_future; }

    // The value may be empty. Whatever Java has chained to the future runs inside this call.
    void Set(const jni::ObjectBase& value);

private:
    const JavaObject m_future;
    std::atomic<bool> m_isSet = false;
};

// A callback that sets the future to a Boolean. Empty for null.
function<void(bool)> Completing(const Ref<FxFuture>& future);

}

// Null, and an object of another class, arrive as null.
template <>
struct morvik::jni::TypeMarshal<morvik::Ref<morvik::fx::FxFuture>> {
    using JavaForm = fx::FxFuture::JavaObject;

    static JavaForm Marshal(const Ref<fx::FxFuture>& future) { return future ? future->GetJavaObject() : JavaForm(); }
    static Ref<fx::FxFuture> Unmarshal(const JavaForm& future) {
        return future.IsSet() ? MakeRef<fx::FxFuture>(future) : nullptr;
    }
};
