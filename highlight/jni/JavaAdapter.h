#pragma once

#include "highlight/jni/ZarvoNatives.h"
#include "jni/JavaCallbackScope.h"

namespace morvik {

// The base of a class that implements one of the engine's interfaces by asking an object of the application's, which
// it keeps alive. Any thread may use it.
template <auto JavaInterface>
class JavaAdapter {
public:
    using JavaObject = jni::Object<JavaInterface>;

    explicit JavaAdapter(const JavaObject& object) : m_object(object) {}

    const JavaObject& GetJavaObject() const { return m_object; }

protected:
    // What the method throws is traced; the answer is then null or 0, as it is without an object.
    template <class R = void, class... Args>
    R CallJava(const char* method, const Args&... arguments) const {
        const fx::JavaCallbackScope scope;
        return m_object.template Call<R>(method, arguments...);
    }

private:
    const JavaObject m_object;
};

// Empty for Java's null.
template <class Adapter, class... Args>
std::shared_ptr<Adapter> Adapt(jobject object, const Args&... arguments) {
    const typename Adapter::JavaObject javaObject(object);
    return javaObject.IsSet() ? std::make_shared<Adapter>(javaObject, arguments...) : nullptr;
}

}
