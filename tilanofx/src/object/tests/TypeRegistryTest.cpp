/*
 * Exercises the type registry: walking from a type to its bases, creating objects by id, and
 * choosing the validation suite for a node. Two tests add registrations of their own to the
 * registry that the whole process shares, and take them out again so that later tests do not meet
 * them.
 */
#include "object/TypeRegistry.h"

#include "core/callables/ScopeExit.h"
#include "testing/CapturedTraces.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;
using namespace typeids;

constexpr Guid kUnknown("{00000000-0000-0000-0000-000000000001}");

TEST(TypeRegistry, followsTheRegisteredBases) {
    struct Case {
        const char* what;
        Guid type, of;
        bool is;
    };
    // An id without a registration still equals itself, but has no bases to follow. The null id is
    // the exception and matches nothing, itself included.
    for (const auto& [what, type, of, is] : std::initializer_list<Case>{
             {"a scene is a node control", kFxScene, kFxNodeControl, true},
             {"a container goes back to the root", kFxSceneContainer, kFxBase, true},
             {"a view is no control", kFxView, kFxControl, false},
             {"a base is not its subclass", kFxControl, kFxScene, false},
             {"an unknown type is itself", kUnknown, kUnknown, true},
             {"and nothing else", kUnknown, kFxBase, false},
             {"null is not even itself", Guid(), Guid(), false},
         }) {
        EXPECT_EQ(TypeRegistry::IsA(type, of), is) << what;
    }
}

TEST(TypeRegistry, createsOnlyTypesWithAFactoryOfTheirOwn) {
    const RunningHost host;
    const Ref<FxObject> parent = TypeRegistry::CreateObject(kFxScene, nullptr);
    for (const Guid& type : {kFxNodeControl, kFxTimelineControl, kFxSceneContainer}) {
        const Ref<FxObject> object = TypeRegistry::CreateObject(type, parent);
        EXPECT_EQ(object->GetTypeName(), TypeRegistry::LookupTypeString(type));
        EXPECT_EQ(object->GetParent(), parent);
    }
    // These have no factory of their own, so creation yields null; a factory further down or up
    // the line of bases is not borrowed.
    for (const Guid& type : {kFxBase, kFxObject, kFxControl, kUnknown}) {
        EXPECT_FALSE(TypeRegistry::CreateObject(type, parent));
    }
}

TEST(TypeRegistry, theFirstOfTwoWithOneIdAnswers) {
    const CapturedTraces traces;
    const TypeRegistry::Registration twin{.typeId = kFxScene, .typeName = u"Twin"};
    TypeRegistry::Add(&twin);
    // The duplicate is reported once and still added, but lookups go on answering with the earlier
    // registration.
    EXPECT_EQ(traces.Count(" == "), 1u);
    EXPECT_EQ(TypeRegistry::LookupTypeString(kFxScene), u"morvik::fx::FxScene");
    // The registry was given the address of a local, so it has to be removed before the test
    // returns.
    TypeRegistry::Remove(&twin);
}

TEST(TypeRegistry, aValidationSuiteMayHandItsNodeToAnotherType) {
    const auto retype = [](Node* node) { ControlInformation::AddTo(*node, kFxScene, u""); };
    const TypeRegistry::Registration old{.typeId = kUnknown, .nodeValidation = {.EnsureControlTypeID = retype}};
    TypeRegistry::Add(&old);
    // Declared after the registration, so it runs first on the way out, also when an assertion
    // leaves early.
    const ScopeExit remove([&] { TypeRegistry::Remove(&old); });
    const auto node = MakeRef<Node>();

    EXPECT_EQ(&TypeRegistry::EnsureControlTypeIDAndGetNodeValidationSuite(node),
              &NodeValidationSuite::DefaultBehaviorSuite());
    ControlInformation::AddTo(*node, kUnknown, u"");
    // The suite of the unknown type rewrites the node's record to a scene, and the suite returned
    // has to be the one for the new id.
    EXPECT_EQ(&TypeRegistry::EnsureControlTypeIDAndGetNodeValidationSuite(node),
              &TypeRegistry::GetNodeValidationSuite(kFxScene));
}

}
}
