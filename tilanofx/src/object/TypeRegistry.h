#pragma once

#include "core/callables/function.h"
#include "object/FxObject.h"

#include <concepts>

namespace morvik::fx {

// What a type does about the nodes that carry its controls, when the authoring tool checks and exports a scene.
struct NodeValidationSuite {
    // For types that are not registered: does nothing and accepts nothing.
    static const NodeValidationSuite& DefaultBehaviorSuite();

    function<void(tilano::Node*)> EnsureControlTypeID;
    function<bool(tilano::Node*)> PreValidateNode;
    function<void(tilano::Node*)> ExportNode;
    function<bool(tilano::Node*)> PostValidateNode;
};

// The catalogue of the scene layer's classes by type id, which is how scene files name their controls. A class enters
// it through a TypeRegistration. Any thread.
class TypeRegistry {
public:
    struct Registration {
        Guid typeId;
        Guid baseTypeId;                                    // null for the root
        function<Ref<FxObject>(FxObject* parent)> factory;  // empty for a class that files cannot name
        String typeName;
        const jni::Class* javaWrapperClass = nullptr;
        NodeValidationSuite nodeValidation;
    };

    // The registration stays its caller's, and is removed only when nobody uses the type. Of two with the same id,
    // the first answers.
    static void Add(const Registration* registration);
    static void Remove(const Registration* registration);

    // Whether `of` is `type` or one of its registered bases.
    static bool IsA(const Guid& type, const Guid& of);
    // Null for a type that is unknown or has no factory.
    static Ref<FxObject> CreateObject(const Guid& type, FxObject* parent);

    // For an unknown type: java.lang.Void, and the empty string.
    static const jni::Class& LookupJavaWrapperClass(const Guid& type);
    static String LookupTypeString(const Guid& type);
    // Of the types that share a Java class, the one that the others derive from. Null for an unknown class.
    static Guid LookupTypeIdFromJavaWrapperClass(const jni::GlobalRef& javaClass);

    static const NodeValidationSuite& GetNodeValidationSuite(const Guid& type);
    // That of the node's attribute "ControlTypeId", after the suite has had its chance to change the attribute.
    static const NodeValidationSuite& EnsureControlTypeIDAndGetNodeValidationSuite(tilano::Node* node);
};

// Registers T for good. One stands in the source of each class:
//
//     const TypeRegistration<FxScene> registration;
//
// Scene files can create a T if it has a `static Ref<T> CreateInstance(FxObject* parent)` of its own.
template <class T>
class TypeRegistration {
public:
    TypeRegistration() {
        TypeRegistry::Add(new TypeRegistry::Registration{
            .typeId = T::GetTypeIdStatic(),
            .baseTypeId = T::GetBaseTypeIdStatic(),
            .factory = Factory(),
            .typeName = T::GetTypeNameStatic(),
            .javaWrapperClass = &T::GetJavaWrapperClassStatic(),
            .nodeValidation = {&T::EnsureControlTypeID, &T::PreValidateNode, &T::ExportNode, &T::PostValidateNode},
        });
    }

private:
    static function<Ref<FxObject>(FxObject*)> Factory() {
        if constexpr (requires(FxObject* parent) {
                          { T::CreateInstance(parent) } -> std::same_as<Ref<T>>;
                      }) {
            return [](FxObject* parent) -> Ref<FxObject> { return T::CreateInstance(parent); };
        } else {
            return {};
        }
    }
};

}
