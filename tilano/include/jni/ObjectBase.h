#pragma once

#include "core/callables/function.h"
#include "jni/GlobalRef.h"

namespace morvik::jni {

class Class;

template <class T>
class Field;

// A Java object of any class. Its members are found by name and by a signature made from the C++ types (Convert.h).
// One that is missing raises a Java exception (ExceptionHandler.h). An object that holds nothing answers null, 0 or
// false.
class ObjectBase : public GlobalRef {
public:
    ObjectBase() = default;
    explicit ObjectBase(jobject object) : GlobalRef(object) {}
    ObjectBase(const GlobalRef& other) : GlobalRef(other) {}

    // The class in which members are looked up.
    virtual const Class& GetResolvingClass() const;
    Class GetDynamicClass() const;

    // Looks the method up and calls it. The arguments' types must be the method's: bitmap.Call<int>("getPixel", x, y).
    template <class R = void, class... Args>
    R Call(const char* name, const Args&... arguments) const;

    // For a method that is called often, or whose arguments need converting. Keeps the object alive.
    template <class Signature>
    function<Signature> GetMethod(const char* name) const;

    template <class T>
    Field<T> GetField(const char* name) const;

protected:
    // Lets go of an object that is no instance of the resolving class.
    void ValidateClass();

private:
    jmethodID FindMethod(const char* name, const char* signature) const;
    jfieldID FindField(const char* name, const char* signature) const;
};

}
