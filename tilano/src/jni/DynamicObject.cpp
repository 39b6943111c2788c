#include "jni/DynamicObject.h"

#include "jni/CoreMarshalling.h"
#include "jni/Method.h"

namespace morvik::jni {

DynamicObject::DynamicObject(jobject object) : ObjectBase(object), m_class(new Class(GetDynamicClass())) {}

StringJava GetDynamicClassName(jobject object) {
    return ObjectBase(object).GetDynamicClass().GetName();
}

StringJava GetToString(jobject object) {
    return ObjectBase(object).Call<StringJava>("toString");
}

}
