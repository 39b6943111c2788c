#pragma once

#include "jni/Class.h"

#include <memory>

namespace morvik::jni {

// A Java object whose members are looked up in its run-time class.
class DynamicObject : public ObjectBase {
public:
    DynamicObject() : DynamicObject(nullptr) {}
    explicit DynamicObject(jobject object);

    const Class& GetResolvingClass() const override { return *m_class; }

private:
    std::shared_ptr<const Class> m_class;
};

// With slashes.
StringJava GetDynamicClassName(jobject object);

// What the object's toString answers.
StringJava GetToString(jobject object);

}
