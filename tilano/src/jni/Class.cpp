#include "jni/Class.h"

#include "core/diagnostics/Trace.h"
#include "jni/CheckedCalls.h"
#include "jni/JObject.h"
#include "jni/Terminated.h"

namespace morvik::jni {
namespace {

// How traces name the call of a constructor with that many arguments.
const char* ConstructorCallText(size_t count) {
    static constexpr std::array texts{
        "env->NewObject(Get(), LookUp(env, signature))",
        "env->NewObject(Get(), LookUp(env, signature) , ToJni(p1) )",
        "env->NewObject(Get(), LookUp(env, signature) , ToJni(p1) , ToJni(p2) )",
        "env->NewObject(Get(), LookUp(env, signature) , ToJni(p1) , ToJni(p2) , ToJni(p3) )",
        "env->NewObject(Get(), LookUp(env, signature) , ToJni(p1) , ToJni(p2) , ToJni(p3) , ToJni(p4) )",
        "env->NewObject(Get(), LookUp(env, signature) , ToJni(p1) , ToJni(p2) , ToJni(p3) , ToJni(p4) , ToJni(p5) )",
        "env->NewObject(Get(), LookUp(env, signature) , ToJni(p1) , ... )"};
    return texts[std::min(count, texts.size() - 1)];
}

}

Class::Class(const StringJava& name) : m_name(name.Buffered()), m_named(true) {
    VM::RegisterClass(this);
}

Class::Class(jclass javaClass) : ObjectBase(Object<java::lang::Class>(javaClass)), m_named(false) {
    VM::RegisterClass(this);
}

Class::~Class() {
    VM::UnregisterClass(this);
}

jobject Class::Get() const {
    if (jobject resolved = GetIfSetOnce()) {
        return resolved;
    }
    JNIEnv* env = m_named ? VM::GetEnv() : nullptr;
    return env ? SetOnce(Resolve(env).Get()) : nullptr;
}

ObjectBase Class::Resolve(JNIEnv* env) const {
    if (Debug::GetDebugFlag()) {
        Debug::Trace(TraceLevel::Verbose, "Class::Get() - looking up %s\n", m_name);
    }
    const LocalReferenceScope scope(env);
    const Terminated name(m_name);
    if (jclass found = CHECKED_IN_UNIT_AS("env->FindClass(m_name.CStr())", env->FindClass(name.CStr()))) {
        return ObjectBase(found);
    }
    return LoadThroughSystemLoader();
}

ObjectBase Class::LoadThroughSystemLoader() const {
    Debug::Trace(TraceLevel::Warning, "Class::Get() - FindClass(%s) failed, trying java ClassLoader\n", m_name);
    VM::ResetClassLoader();
    const auto loader = java::lang::ClassLoader.CallStatic<Object<java::lang::ClassLoader>>("getSystemClassLoader");
    const auto loaded = loader.Call<Object<java::lang::Class>>("loadClass", JNINameToClassName(m_name), true);
    if (!loaded.IsSet()) {
        FatalError(Format("Could not resolve class %s", m_name));
    }
    return loaded;
}

const Class& Class::GetResolvingClass() const {
    return java::lang::Class;
}

const StringJava& Class::GetName() const {
    AutoLock lock(m_mutex);
    if (m_name.empty()) {
        m_name = ClassNameToJNIName(Call<StringJava>("getName"));
    }
    return m_name;
}

StringJava Class::GetSignature() const {
    const StringJava& name = GetName();
    return name.BeginsWith("[") ? name : "L" + name + ";";
}

bool Class::IsInstance(const GlobalRef& object) const {
    JNIEnv* env = IsSet() ? VM::GetEnv() : nullptr;
    return env &&
           CHECKED_IN_WRAPPER_AS("env->IsInstanceOf(object.Get(), Get())", env->IsInstanceOf(object.Get(), GetClass()));
}

jmethodID Class::GetMethodId(JNIEnv* env, const char* name, const char* signature) const {
    if (!env || !IsSet()) {
        return nullptr;
    }
    return CHECKED_IN_UNIT_AS("env->GetMethodID(Get(), name.CStr(), signature.CStr())",
                              env->GetMethodID(GetClass(), name, signature));
}

jmethodID Class::GetStaticMethodId(JNIEnv* env, const char* name, const char* signature) const {
    if (!env || !IsSet()) {
        return nullptr;
    }
    return CHECKED_IN_UNIT_AS("env->GetStaticMethodID(Get(), name.CStr(), signature.CStr())",
                              env->GetStaticMethodID(GetClass(), name, signature));
}

jfieldID Class::GetFieldId(JNIEnv* env, const char* name, const char* signature) const {
    if (!env || !IsSet()) {
        return nullptr;
    }
    return CHECKED_IN_UNIT_AS("env->GetFieldID(Get(), name.CStr(), signature.CStr())",
                              env->GetFieldID(GetClass(), name, signature));
}

jmethodID Class::GetConstructorId(JNIEnv* env, const char* signature) const {
    return GetMethodId(env, "<init>", signature);
}

jmethodID Class::LookUp(JNIEnv* env, const char* signature) const {
    if (!env) {
        return nullptr;
    }
    AutoLock lock(m_mutex);
    auto known = m_constructors.find(signature);
    if (known == m_constructors.end()) {
        known = m_constructors.emplace(signature, GetConstructorId(env, signature)).first;
    }
    return known->second;
}

ObjectBase Class::NewObject(JNIEnv* env, const char* signature, std::span<const jvalue> args) const {
    jmethodID constructor = LookUp(env, signature);
    if (!constructor) {
        return {};
    }
    return ObjectBase(
        CHECKED_IN_WRAPPER_AS(ConstructorCallText(args.size()), env->NewObjectA(GetClass(), constructor, args.data())));
}

ObjectBase Class::AllocInstance() const {
    JNIEnv* env = IsSet() ? VM::GetEnv() : nullptr;
    const LocalReferenceScope scope(env);
    return ObjectBase(env ? CHECKED_IN_WRAPPER_AS("env->AllocObject(Get())", env->AllocObject(GetClass())) : nullptr);
}

StringJava ClassNameToJNIName(const StringJava& name) {
    return name.Replace(".", "/");
}

StringJava JNINameToClassName(const StringJava& name) {
    return name.Replace("/", ".");
}

}
