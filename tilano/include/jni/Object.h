#pragma once

#include "jni/Class.h"
#include "jni/FixedText.h"

namespace morvik::jni {

// A Java object of the StaticClass C. Given one of another class, it holds nothing.
template <auto C>
class Object : public ObjectBase {
public:
    Object() = default;
    explicit Object(jobject object) : ObjectBase(object) { ValidateClass(); }
    Object(const GlobalRef& other) : Object(other.Get()) {}

    void Set(jobject object) { *this = Object(object); }

    static const Class& GetStaticClass() { return C.Descriptor(); }
    const Class& GetResolvingClass() const final { return GetStaticClass(); }
};

// A Java class that is known by name at compile time:
//     inline constexpr jni::StaticClass<"com/korvi/morvik/fx/FxScene"> fxSceneClass;
// It costs nothing until code uses it. Then its descriptor is registered as the library loads, and the class must
// exist.
template <FixedText Name>
class StaticClass {
public:
    static constexpr auto name = Name;

    static const Class& Descriptor() {
        static const Class& descriptor = *new Class(Name.text);
        (void)s_registered;
        return descriptor;
    }

    operator const Class&() const { return Descriptor(); }
    const Class* operator->() const { return &Descriptor(); }

    static bool IsInstance(const GlobalRef& object) { return Descriptor().IsInstance(object); }

    template <class... Args>
    static auto NewInstance(const Args&... arguments) {
        return Object<StaticClass{}>(Descriptor().NewInstance(arguments...));
    }

    template <class R = void, class... Args>
    static R CallStatic(const char* method, const Args&... arguments) {
        return Descriptor().template CallStatic<R>(method, arguments...);
    }

    template <class Signature>
    static function<Signature> GetStaticMethod(const char* method) {
        return Descriptor().template GetStaticMethod<Signature>(method);
    }

private:
    static inline const Class* const s_registered = &Descriptor();
};

}
