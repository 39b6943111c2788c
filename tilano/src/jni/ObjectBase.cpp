#include "jni/ObjectBase.h"

#include "jni/CheckedCalls.h"
#include "jni/JavaClasses.h"
#include "jni/LocalReferenceScope.h"
#include "jni/VM.h"

namespace morvik::jni {

const Class& ObjectBase::GetResolvingClass() const {
    return java::lang::Object;
}

Class ObjectBase::GetDynamicClass() const {
    JNIEnv* env = IsSet() ? VM::GetEnv() : nullptr;
    const LocalReferenceScope scope(env);
    return Class(env ? CHECKED_IN_WRAPPER(env->GetObjectClass(Get())) : nullptr);
}

void ObjectBase::ValidateClass() {
    if (IsSet() && !GetResolvingClass().IsInstance(*this)) {
        Set(nullptr);
    }
}

jmethodID ObjectBase::FindMethod(const char* name, const char* signature) const {
    return IsSet() ? GetResolvingClass().GetMethodId(VM::GetEnv(), name, signature) : nullptr;
}

jfieldID ObjectBase::FindField(const char* name, const char* signature) const {
    return IsSet() ? GetResolvingClass().GetFieldId(VM::GetEnv(), name, signature) : nullptr;
}

}
