#pragma once

#include "host/FxBase.h"
#include "host/TypeIds.h"

#include <string_view>

namespace morvik::fx {

struct TypeIdentity {
    Guid id;
    std::u16string_view name;
};

// Stands between a class and its base, and answers FxBase's questions from two constants of the class:
//     class FxScene : public FxType<FxScene, FxTimelineControl> {
//     public:
//         static constexpr TypeIdentity kIdentity{typeids::kFxScene, u"morvik::fx::FxScene"};
//         static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxScene"> s_javaWrapperClass{};
// A class without a Java class of its own leaves the second out. One that derives from its base directly passes for
// that base.
template <class Self, class Base>
class FxType : public Base {
public:
    using Base::Base;

    static const Guid& GetTypeIdStatic() { return Self::kIdentity.id; }
    static const Guid& GetBaseTypeIdStatic() { return Base::GetTypeIdStatic(); }
    static String GetTypeNameStatic() { return Self::kIdentity.name; }
    static const jni::Class& GetJavaWrapperClassStatic() { return Self::s_javaWrapperClass; }

    const Guid& GetTypeId() const override { return GetTypeIdStatic(); }
    const Guid& GetBaseTypeId() const override { return GetBaseTypeIdStatic(); }
    String GetTypeName() const override { return GetTypeNameStatic(); }
    const jni::Class& GetJavaWrapperClass() const override { return GetJavaWrapperClassStatic(); }
    bool IsA(const Guid& typeId) const override { return typeId == GetTypeIdStatic() || Base::IsA(typeId); }
};

}
