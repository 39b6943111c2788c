#pragma once

#include "core/text/StringEncoded.h"
#include "core/threads/Mutex.h"
#include "jni/ObjectBase.h"

#include <map>
#include <span>
#include <string>

namespace morvik::jni {

// The descriptor of a Java class; most are made by a StaticClass. It is registered with the VM while it lives, and
// resolved when the VM is captured or on first use. For any thread.
class Class final : public ObjectBase {
public:
    // The name has slashes: "android/graphics/Bitmap", "[I", "[Ljava/lang/String;".
    explicit Class(const StringJava& name);
    explicit Class(jclass javaClass);
    Class(const Class&) = delete;
    Class& operator=(const Class&) = delete;
    ~Class() override;

    // A class that cannot be found ends the process.
    jobject Get() const override;
    jclass GetClass() const { return static_cast<jclass>(Get()); }
    const Class& GetResolvingClass() const override;

    const StringJava& GetName() const;
    StringJava GetSignature() const;

    // As in JNI, null is an instance of every class.
    bool IsInstance(const GlobalRef& object) const;

    // Null without an environment, and for a missing member whose exception a handler took.
    jmethodID GetMethodId(JNIEnv* env, const char* name, const char* signature) const;
    jmethodID GetStaticMethodId(JNIEnv* env, const char* name, const char* signature) const;
    jfieldID GetFieldId(JNIEnv* env, const char* name, const char* signature) const;
    jmethodID GetConstructorId(JNIEnv* env, const char* signature) const;

    // GetConstructorId, asked once for each signature.
    jmethodID LookUp(JNIEnv* env, const char* signature) const;

    // Runs the constructor that takes the arguments' types.
    template <class... Args>
    ObjectBase NewInstance(const Args&... arguments) const;

    // The same with arguments that are converted already. The caller opens a LocalReferenceScope.
    ObjectBase NewObject(JNIEnv* env, const char* signature, std::span<const jvalue> args) const;

    // An instance on which no constructor has run.
    ObjectBase AllocInstance() const;

    // As ObjectBase::Call and GetMethod. The function must not outlive this descriptor.
    template <class R = void, class... Args>
    R CallStatic(const char* name, const Args&... arguments) const;
    template <class Signature>
    function<Signature> GetStaticMethod(const char* name) const;

private:
    ObjectBase Resolve(JNIEnv* env) const;
    ObjectBase LoadThroughSystemLoader() const;

    mutable StringJava m_name;
    const bool m_named;
    mutable Mutex m_mutex;  // guards the constructors, and the name of a class that was made without one
    mutable std::map<std::string, jmethodID, std::less<>> m_constructors;
};

// Between "java/lang/String" and "java.lang.String".
StringJava ClassNameToJNIName(const StringJava& name);
StringJava JNINameToClassName(const StringJava& name);

}
