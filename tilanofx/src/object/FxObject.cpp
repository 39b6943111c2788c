/*
 * Keeps a tree of named and typed objects, in which a parent holds references to its children and
 * each child knows its parent. Public operations mostly enter the host lock through CallAndWait
 * and leave the work to a counterpart ending in _HostLocked. AddChild_HostLocked and
 * RemoveChild_HostLocked change the child list, the parent link and the cached snapshot together,
 * and call the child's hooks before and after. Searches walk the child list downwards, and events
 * such as Process and Reset are handed from object to object.
 */
#include "object/FxObject.h"

#include "core/diagnostics/Trace.h"
#include "host/HostCalls.h"
#include "object/TypeRegistry.h"

namespace morvik::fx {

using namespace tilano;

namespace {

const TypeRegistration<FxObject> registration;

// In the memory report an object has no name tag of its own: it is counted under its view or its node.
constexpr int kObjectNameTag = 2;
constexpr int kTypeNameTag = 3;

template <class LookUp>
List<Ref<FxObject>> LookUpEach(const List<String>& names, LookUp lookUp) {
    // One locked call covers the whole list, so the tree cannot change between two names. The
    // result has one entry per name in the same order, with null for a name that is not found.
    return CallAndWait(Rule::HostLock, [&] {
        List<Ref<FxObject>> found;
        for (const String& name : names) {
            found.push_back(lookUp(name));
        }
        return found;
    });
}

}

// The call holds no reference, which would be the only one if it were cancelled.
FxObject::FxObject(FxObject* parent) {
    if (parent) {
        // The derived part does not exist yet, so the virtual hooks reached from here run as
        // FxObject's own. That is why being constructed under a parent does not activate a
        // control.
        parent->AddChild(this);
    }
}

FxObject::~FxObject() {
    // Children may live on through other references, so they must lose their link to this object
    // before it goes.
    RemoveAllChildren_HostLocked();
}

// ---- Changing the tree

void FxObject::AddChild(FxObject* child) {
    CallAndWait(Rule::HostLock, [&] { AddChild_HostLocked(child); });
}

void FxObject::RemoveChild(FxObject* child) {
    CallAndWait(Rule::HostLock, [&] { RemoveChild_HostLocked(child); });
}

void FxObject::RemoveAllChildren() {
    CallAndWait(Rule::HostLock, [&] { RemoveAllChildren_HostLocked(); });
}

void FxObject::Reparent(FxObject* newParent) {
    CallAndWait(Rule::HostLock, [&] {
        if (newParent) {
            newParent->AddChild_HostLocked(this);
        } else if (m_parent) {
            // The parent's reference may have been the last one, so nothing may touch this object
            // after the call.
            m_parent->RemoveChild_HostLocked(this);
        }
    });
}

bool FxObject::MayAdopt_HostLocked(const FxObject* child) const {
    // An object that lies above this one must not become its child, or the tree would close into a
    // loop and the recursive walks would not end. With A above B, B refuses A because A is its
    // ancestor.
    if (!child || child == this || IsAncestor(child)) {
        Debug::Trace(TraceLevel::Error, "FxObject::AddChild > The child is null, or would lie below itself\n");
        return false;
    }
    return true;
}

bool FxObject::AddChild_HostLocked(FxObject* child) {
    if (!MayAdopt_HostLocked(child)) {
        return false;
    }
    // Keeps the child alive while its old parent lets go of what may be the only reference.
    const Ref<FxObject> held = child;
    // This also applies when the old parent is this object: adding a again to the children a, b
    // leaves b, a, and the child's hooks run for the removal and for the addition.
    if (child->m_parent) {
        child->m_parent->RemoveChild_HostLocked(child);
    }
    // The old parent is given as null, since the removal above has already told the child about
    // leaving it. This hook still sees the child unlinked, and the one after the change sees it in
    // place.
    child->PreParentChanged(nullptr, this);
    m_children.push_back(held);
    m_processList.reset();
    child->m_parent = this;
    child->PostParentChanged(nullptr, this);
    return true;
}

void FxObject::RemoveChild_HostLocked(FxObject* child) {
    if (!child || child->m_parent != this) {
        Debug::Trace(TraceLevel::Debug, "Attempting to remove an object as child that is not my child\n");
        return;
    }
    // The list may hold the last reference, and the child is still needed for the hook at the end.
    const Ref<FxObject> held = child;
    child->PreParentChanged(this, nullptr);
    child->m_parent = nullptr;
    m_children.Remove(held);
    m_processList.reset();
    child->PostParentChanged(this, nullptr);
}

// No child is released before all have been told.
void FxObject::RemoveAllChildren_HostLocked() {
    // Each removal changes m_children, so a loop directly over that list would lose its iterators.
    ForEachChild([this](FxObject& child) { RemoveChild_HostLocked(&child); });
}

void FxObject::TreeDisposeNativeWeakId() {
    CallAndWait(Rule::HostLock, [&] { TreeDisposeNativeWeakId_HostLocked(); });
}

void FxObject::TreeDisposeNativeWeakId_HostLocked() {
    Debug::Trace(TraceLevel::Debug, "%s (%d) this=%p Type=%s\n", __PRETTY_FUNCTION__, __LINE__, this, GetTypeName());
    // Children come before their parent, so the IDs are disposed of from the leaves upwards.
    ForEachChild([](FxObject& child) { child.TreeDisposeNativeWeakId_HostLocked(); });
    DisposeNativeWeakId();
}

// ---- Upwards

Ref<FxObject> FxObject::GetParent() const {
    return CallAndWait(Rule::HostLock, [&] { return GetParent_HostLocked(); });
}

bool FxObject::IsAncestor(const FxObject* object) const {
    // Every level enters CallAndWait again, which relies on the call running in place when the
    // lock is already held. An object is not its own ancestor, hence the separate test in
    // MayAdopt_HostLocked.
    return CallAndWait(Rule::HostLock,
                       [&] { return m_parent && (m_parent == object || m_parent->IsAncestor(object)); });
}

Ref<FxObject> FxObject::FindAncestor(const Guid& type, int skip) const {
    // The skip counts levels and not matches. With 0 the object itself may be the answer, with 1
    // the search starts at its parent, and with 2 at its grandparent, whatever types lie between.
    if (skip < 1 && IsA(type)) {
        return HoldIfAlive(const_cast<FxObject*>(this));
    }
    return m_parent ? m_parent->FindAncestor(type, skip - 1) : nullptr;
}

// ---- Counting

uint32_t FxObject::GetChildCount() const {
    return CallAndWait(Rule::HostLock, [&] { return GetChildCount_HostLocked(); });
}

uint32_t FxObject::GetDescendantCount() const {
    return CallAndWait(Rule::HostLock, [&] { return GetDescendantCount_HostLocked(); });
}

uint32_t FxObject::GetChildCountByType(const Guid& type) const {
    return CallAndWait(Rule::HostLock, [&] { return GetChildCountByType_HostLocked(type); });
}

uint32_t FxObject::GetDescendantCountByType(const Guid& type) const {
    return CallAndWait(Rule::HostLock, [&] { return GetDescendantCountByType_HostLocked(type); });
}

uint32_t FxObject::GetDescendantCount_HostLocked() const {
    // Every object in the tree is an FxObject, so counting by that type counts them all.
    return GetDescendantCountByType_HostLocked(FxObject::GetTypeIdStatic());
}

uint32_t FxObject::GetChildCountByType_HostLocked(const Guid& type) const {
    return static_cast<uint32_t>(GetChildrenByType(type, kChildrenOnly).size());
}

uint32_t FxObject::GetDescendantCountByType_HostLocked(const Guid& type) const {
    return static_cast<uint32_t>(GetChildrenByType(type, kWholeSubtree).size());
}

// ---- By name

Ref<FxObject> FxObject::GetChild(const String& name) const {
    return CallAndWait(Rule::HostLock, [&] { return GetChild_HostLocked(name); });
}

Ref<FxObject> FxObject::GetDescendant(const String& name) const {
    return CallAndWait(Rule::HostLock, [&] { return GetDescendant_HostLocked(name); });
}

List<Ref<FxObject>> FxObject::GetChildren(const List<String>& names) const {
    return LookUpEach(names, [this](const String& name) { return GetChild_HostLocked(name); });
}

List<Ref<FxObject>> FxObject::GetDescendants(const List<String>& names) const {
    return LookUpEach(names, [this](const String& name) { return GetDescendant_HostLocked(name); });
}

Ref<FxObject> FxObject::GetChild_HostLocked(const String& name) const {
    for (const Ref<FxObject>& child : m_children) {
        // The first match in child order wins, and an empty name finds the first child without a
        // name.
        if (IsSameName(child->GetName(), name)) {
            return child;
        }
    }
    return nullptr;
}

Ref<FxObject> FxObject::GetDescendant_HostLocked(const String& name) const {
    if (Ref<FxObject> child = GetChild_HostLocked(name)) {
        return child;
    }
    // Each subtree is searched to its full depth before the next child's, so the nearest match
    // need not win: with children a and c, a/b/x is found before c/x.
    for (const Ref<FxObject>& child : m_children) {
        if (Ref<FxObject> descendant = child->GetDescendant_HostLocked(name)) {
            return descendant;
        }
    }
    return nullptr;
}

bool FxObject::IsSameName(const String& a, const String& b) {
    return a.size() == b.size() && (a.empty() || a.EqualsCaseless(b));
}

// ---- By type and index

List<Ref<FxObject>> FxObject::GetChildrenByType(const Guid& type, int depth) const {
    return CallAndWait(Rule::HostLock, [&] {
        ObjectList matches;
        GetChildrenByType_HostLocked(matches, type, depth);
        return matches;
    });
}

Ref<FxObject> FxObject::GetChildByType(const Guid& type, uint32_t index, int depth) const {
    return CallAndWait(Rule::HostLock, [&] { return GetChildByType_HostLocked(type, index, depth); });
}

void FxObject::GetChildrenByType_HostLocked(List<Ref<FxObject>>& matches, const Guid& type, int depth) const {
    // A positive depth shrinks by one per level and ends here: with 1 the children are tested, and
    // their own calls return at once. A negative depth is passed on unchanged and so covers the
    // whole subtree. Matches are listed with a parent before its descendants, and the walk also
    // goes below children that do not match.
    if (depth == 0) {
        return;
    }
    for (const Ref<FxObject>& child : m_children) {
        if (child->IsA(type)) {
            matches.push_back(child);
        }
        child->GetChildrenByType_HostLocked(matches, type, depth > 0 ? depth - 1 : depth);
    }
}

Ref<FxObject> FxObject::GetChildByType_HostLocked(const Guid& type, uint32_t index, int depth) const {
    const ObjectList matches = GetChildrenByType(type, depth);
    return index < matches.size() ? matches[index] : nullptr;
}

Ref<FxObject> FxObject::GetChildByIndex(uint32_t index) const {
    // Takes no lock of its own, so the caller has to hold it, as ChildIterator::Get does. An index
    // past the end gives null.
    return index < m_children.size() ? m_children[index] : nullptr;
}

Ref<FxObject::ChildIterator> FxObject::GetChildIterator() const {
    return MakeRef<ChildIterator>(this);
}

// ---- IDs and paths

int FxObject::GetObjectIndex() const {
    // An object without a parent counts as index 0.
    return m_parent ? m_parent->GetChildIndex(this) : 0;
}

int FxObject::GetChildIndex(const FxObject* child) const {
    const auto found = std::ranges::find(m_children, child, &Ref<FxObject>::get);
    if (found == m_children.end()) {
        Debug::Trace(TraceLevel::Error, "FxObject::GetChildIndex > Child is not found\n");
        return INVALID_OBJECT_INDEX;
    }
    return static_cast<int>(found - m_children.begin());
}

String FxObject::GetID() const {
    const int index = GetObjectIndex();
    if (index == INVALID_OBJECT_INDEX) {
        Debug::Trace(TraceLevel::Error, "FxObject::GetID > ID is invalid!\n");
        return u"";
    }
    const String name = GetName();
    const String prefix = name.empty() ? Format(IDDefaultFormat, index) : name;
    return prefix + IDSeperator + GetTypeName() + IDSeperator + Format(u"%d", index);
}

String FxObject::GetFullID() const {
    return CallAndWait(Rule::HostLock, [&] { return GetFullID_Internal(); });
}

String FxObject::GetFullID_Internal() const {
    return m_parent ? m_parent->GetFullID_Internal() + FullIDDelimiter + GetID() : GetID();
}

Ref<FxObject> FxObject::GetChildByID(const String& id) const {
    // Builds the ID of one child after another, and each of these searches the child list for its
    // index, so the cost grows with the square of the number of children.
    const auto found = std::ranges::find(m_children, id, &FxObject::GetID);
    return found == m_children.end() ? nullptr : *found;
}

Ref<FxObject> FxObject::GetDescendantByFullID(const String& path) const {
    return CallAndWait(Rule::HostLock, [&]() -> Ref<FxObject> {
        const List<String> ids = path.Tokenize(FullIDDelimiter);
        // The path starts with this object's own ID. A path from GetFullID starts at the root, and
        // so has to be resolved there.
        if (ids.empty() || ids[0] != GetID()) {
            return nullptr;
        }
        Ref<FxObject> object = const_cast<FxObject*>(this);
        // Stops at the first level that is not found, and the answer is then null.
        for (size_t level = 1; object && level < ids.size(); ++level) {
            object = object->GetChildByID(ids[level]);
        }
        return object;
    });
}

// ---- What flows through the tree

std::shared_ptr<const FxObject::ObjectList> FxObject::GetChildSnapshot() {
    // A change in the children drops this pointer but not the list itself. Whoever is still
    // walking an older snapshot keeps it, along with the references in it, and the next call
    // copies the list anew.
    if (!m_processList) {
        m_processList = std::make_shared<const ObjectList>(m_children);
    }
    return m_processList;
}

void FxObject::Process(GraphicsDevice* device) {
    ForEachChild([device](FxObject& child) { child.Process(device); });
}

void FxObject::SaveStateForReset() {
    ForEachChild([](FxObject& child) { child.SaveStateForReset(); });
}

void FxObject::Reset() {
    ForEachChild([](FxObject& child) { child.Reset(); });
}

bool FxObject::FadeDescendantTextLabels() const {
    const Ref<FxObject> parent = GetParent();
    // The question travels upwards, and where there is no parent left the answer is false.
    return parent && parent->FadeDescendantTextLabels();
}

void FxObject::Emit(MemoryTracer* tracer) {
    const AutoHostLock lock;
    tracer->EmitTag(GetName(), kObjectNameTag);
    tracer->EmitTag(GetTypeName(), kTypeNameTag);
    tracer->EmitType(MemoryType::Control);
    // The snapshot holds references of its own: three children with a snapshot count as six.
    const size_t references = m_children.size() + (m_processList ? m_processList->size() : 0);
    tracer->EmitAllocation(sizeof(FxObject) + references * sizeof(Ref<FxObject>), MemoryType::Control);
    for (const Ref<FxObject>& child : m_children) {
        tracer->EmitObject(child.get());
    }
}

// ---- ChildIterator

// Also when children have gone from under it, so that a walk always ends.
bool FxObject::ChildIterator::IsEnd() const {
    return m_position >= m_object->GetChildCount();
}

Ref<FxObject> FxObject::ChildIterator::Get() const {
    // The position is an index into the live list, so changes among earlier children shift what it
    // refers to. At or past the end the result is null.
    return CallAndWait(Rule::HostLock, [&] { return m_object->GetChildByIndex(m_position); });
}

void FxObject::ChildIterator::Next() {
    if (!IsEnd()) {
        ++m_position;
    }
}

void FxObject::ChildIterator::Previous() {
    if (!IsBeginning()) {
        --m_position;
    }
}

void FxObject::ChildIterator::GoToEnd() {
    // One past the last child, so Previous has to come before Get to reach that child.
    m_position = m_object->GetChildCount();
}

}
