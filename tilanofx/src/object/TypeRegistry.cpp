/*
 * Keeps one process-wide list of registrations and answers each question about a type by searching
 * that list for its id under one lock. TypeRegistration objects fill the list, possibly while
 * static objects are still being built. Lookup hands out a pointer that its callers use after the
 * lock is released, so a registration has to outlive those who ask about its type. Unknown types
 * get neutral answers rather than errors.
 */
#include "object/TypeRegistry.h"

#include "core/diagnostics/Trace.h"
#include "core/threads/Mutex.h"
#include "jni/JavaClasses.h"
#include "view/ControlInformation.h"

namespace morvik::fx {

using namespace tilano;

namespace {

using Registration = TypeRegistry::Registration;

// Made on first use, because static registrations in other source files may run before this file's
// own statics. Never destroyed, so that it still works for callers that come while the process
// exits.
Mutex& GetLock() {
    static Mutex& mutex = *new Mutex;
    return mutex;
}

List<const Registration*>& GetRegistrations() {
    static auto& registrations = *new List<const Registration*>;
    return registrations;
}

const Registration* Lookup(const Guid& type) {
    const AutoLock lock(GetLock());
    const auto found = std::ranges::find(GetRegistrations(), type, &Registration::typeId);
    return found == GetRegistrations().end() ? nullptr : *found;
}

bool IsWrappedBy(const Registration* registration, const jni::GlobalRef& javaClass) {
    return registration && registration->javaWrapperClass && *registration->javaWrapperClass == javaClass;
}

Guid ReadControlTypeId(Node* node) {
    String text;
    return NodeValidation::GetPropertyValue(node, attributes::kControlTypeId, text) ? Guid(text) : Guid::Null();
}

const TypeRegistration<FxBase> rootRegistration;

}

const NodeValidationSuite& NodeValidationSuite::DefaultBehaviorSuite() {
    static const auto& emptyFunctions = *new NodeValidationSuite;
    return emptyFunctions;
}

// A clash of ids or names is only traced, and the newcomer is listed all the same. It stands
// behind the earlier one, where Lookup stops first.
void TypeRegistry::Add(const Registration* registration) {
    const AutoLock lock(GetLock());
    for (const Registration* earlier : GetRegistrations()) {
        if (earlier->typeId == registration->typeId) {
            Debug::Trace(TraceLevel::Debug, "%s == %s\n", earlier->typeId.ToString(), registration->typeId.ToString());
        }
        if (earlier->typeName == registration->typeName) {
            Debug::Trace(TraceLevel::Debug, "%s == %s\n", earlier->typeName, registration->typeName);
        }
    }
    GetRegistrations().push_back(registration);
}

void TypeRegistry::Remove(const Registration* registration) {
    const AutoLock lock(GetLock());
    GetRegistrations().Remove(registration);
}

// Climbs from base to base until the ids match. A null base id ends the climb with false, and so
// does a base that is not registered. A type is itself even when nobody registered it.
bool TypeRegistry::IsA(const Guid& type, const Guid& of) {
    if (type.IsNull() || of.IsNull()) {
        return false;
    }
    const Registration* registration = Lookup(type);
    return type == of || (registration && IsA(registration->baseTypeId, of));
}

Ref<FxObject> TypeRegistry::CreateObject(const Guid& type, FxObject* parent) {
    const Registration* registration = Lookup(type);
    // An empty factory is called as well, so this relies on an empty function answering with null.
    return registration ? registration->factory(parent) : nullptr;
}

const jni::Class& TypeRegistry::LookupJavaWrapperClass(const Guid& type) {
    const Registration* registration = Lookup(type);
    if (!registration || !registration->javaWrapperClass) {
        return jni::java::lang::Void;
    }
    return *registration->javaWrapperClass;
}

String TypeRegistry::LookupTypeString(const Guid& type) {
    const Registration* registration = Lookup(type);
    return registration ? registration->typeName : u"";
}

// The order of the registrations is that of the linker, and must not decide.
Guid TypeRegistry::LookupTypeIdFromJavaWrapperClass(const jni::GlobalRef& javaClass) {
    // Lookup takes the same lock again inside the loop, so the mutex must let its own thread in
    // twice.
    const AutoLock lock(GetLock());
    for (const Registration* registration : GetRegistrations()) {
        // If A and its subclass B share a Java class, B is passed over because its base A is
        // wrapped by that class too. A answers, wherever the two stand in the list.
        if (IsWrappedBy(registration, javaClass) && !IsWrappedBy(Lookup(registration->baseTypeId), javaClass)) {
            return registration->typeId;
        }
    }
    return Guid::Null();
}

const NodeValidationSuite& TypeRegistry::GetNodeValidationSuite(const Guid& type) {
    const Registration* registration = Lookup(type);
    return registration ? registration->nodeValidation : NodeValidationSuite::DefaultBehaviorSuite();
}

const NodeValidationSuite& TypeRegistry::EnsureControlTypeIDAndGetNodeValidationSuite(Node* node) {
    // The suite may write another id into the node, so the attribute is read afresh for the answer
    // instead of being kept from the first reading.
    GetNodeValidationSuite(ReadControlTypeId(node)).EnsureControlTypeID(node);
    return GetNodeValidationSuite(ReadControlTypeId(node));
}

}
