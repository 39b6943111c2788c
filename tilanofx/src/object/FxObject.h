#pragma once

#include "core/containers/List.h"
#include "core/diagnostics/MemoryTracer.h"
#include "host/FxType.h"

#include <memory>

namespace morvik::tilano {
class GraphicsDevice;
}

namespace morvik::fx {

// A node of the scene layer's tree: views are its roots, scenes hang under views and containers, and controls under
// scenes and one another. An object owns its children and finds its descendants by name, type and path.
//
// Any thread may call the first two groups of operations, which wait for the render thread. All others need the host
// lock.
class FxObject : public FxType<FxObject, FxBase>, public tilano::ITraceable {
public:
    class ChildIterator;

    static constexpr TypeIdentity kIdentity{typeids::kFxObject, u"morvik::fx::FxObject"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxObject"> s_javaWrapperClass{};

    static constexpr char16_t IDDefaultFormat[] = u"%04d";
    static constexpr char16_t IDSeperator[] = u"#";
    static constexpr char16_t FullIDDelimiter[] = u"/";
    static constexpr int INVALID_OBJECT_INDEX = -1;

    // How many levels a search by type looks down.
    static constexpr int kChildrenOnly = 1;
    static constexpr int kWholeSubtree = -1;

    ~FxObject() override;

    // ---- Changing the tree

    // Puts the child last, and takes it from the parent it has. Null, the object itself and its ancestors are refused.
    void AddChild(FxObject* child);
    void RemoveChild(FxObject* child);
    void RemoveAllChildren();
    // The new parent's AddChild; null detaches the object.
    void Reparent(FxObject* newParent);
    // Children lose their ids before their parents.
    void TreeDisposeNativeWeakId() override;

    // ---- Looking things up. What is not found is null.

    Ref<FxObject> GetParent() const;
    // Whether `object` is this one's parent, or the parent of that, and so on.
    bool IsAncestor(const FxObject* object) const;

    uint32_t GetChildCount() const;
    uint32_t GetDescendantCount() const;
    uint32_t GetChildCountByType(const Guid& type) const;
    uint32_t GetDescendantCountByType(const Guid& type) const;

    // Names are compared caselessly. All children are tried before the subtree of the first.
    Ref<FxObject> GetChild(const String& name) const;
    Ref<FxObject> GetDescendant(const String& name) const;
    template <class T>
    Ref<T> GetDescendant(const String& name) const {
        return fx_cast<T>(GetDescendant(name));
    }
    // One entry for each name.
    List<Ref<FxObject>> GetChildren(const List<String>& names) const;
    List<Ref<FxObject>> GetDescendants(const List<String>& names) const;

    // Matches are in pre-order: a child, its subtree, then the next child.
    List<Ref<FxObject>> GetChildrenByType(const Guid& type, int depth) const;
    Ref<FxObject> GetChildByType(const Guid& type, uint32_t index, int depth) const;
    template <class T>
    Ref<T> GetChildByType(uint32_t index, int depth) const {
        return fx_cast<T>(GetChildByType(T::GetTypeIdStatic(), index, depth));
    }

    // The IDs from the root down to this object, with "/" between them.
    String GetFullID() const;
    // The path begins with this object's own ID.
    Ref<FxObject> GetDescendantByFullID(const String& path) const;

    Ref<ChildIterator> GetChildIterator() const;

    // Empty for an object without a name.
    virtual String GetName() const { return u""; }

    template <class T>
    Ref<T> As() {
        return fx_cast<T>(this);
    }

    // ---- The same under the host lock

    // False when the child is refused.
    bool AddChild_HostLocked(FxObject* child);
    void RemoveChild_HostLocked(FxObject* child);
    void RemoveAllChildren_HostLocked();
    virtual void TreeDisposeNativeWeakId_HostLocked();

    // Null also while the parent is being destroyed.
    Ref<FxObject> GetParent_HostLocked() const { return HoldIfAlive(m_parent); }
    FxObject* GetParentDirect() const { return m_parent; }
    // The nearest T at or above this object, once `skip` levels have been passed over.
    template <class T>
    Ref<T> GetAncestorByType_HostLocked(int skip) const {
        return fx_cast<T>(FindAncestor(T::GetTypeIdStatic(), skip));
    }

    uint32_t GetChildCount_HostLocked() const { return static_cast<uint32_t>(m_children.size()); }
    uint32_t GetDescendantCount_HostLocked() const;
    uint32_t GetChildCountByType_HostLocked(const Guid& type) const;
    uint32_t GetDescendantCountByType_HostLocked(const Guid& type) const;

    Ref<FxObject> GetChildByIndex(uint32_t index) const;
    Ref<FxObject> GetChild_HostLocked(const String& name) const;
    Ref<FxObject> GetDescendant_HostLocked(const String& name) const;
    // Appends to `matches`.
    void GetChildrenByType_HostLocked(List<Ref<FxObject>>& matches, const Guid& type, int depth) const;
    template <class T>
    List<Ref<T>> GetChildrenByType_HostLocked(int depth) const;
    Ref<FxObject> GetChildByType_HostLocked(const Guid& type, uint32_t index, int depth) const;
    template <class T>
    Ref<T> GetChildByType_HostLocked(uint32_t index, int depth) const {
        return fx_cast<T>(GetChildByType_HostLocked(T::GetTypeIdStatic(), index, depth));
    }

    // Such as "Title#morvik::fx::FxNodeControl#2": the name, or else the index, then the type and the index. It
    // changes with the object's place among its siblings.
    virtual String GetID() const;
    // Case counts.
    Ref<FxObject> GetChildByID(const String& id) const;
    // 0 for a root.
    virtual int GetObjectIndex() const;
    virtual int GetChildIndex(const FxObject* child) const;

    // ---- What flows through the tree. An override calls its base to keep it flowing.

    // Once a frame, after drawing. Children that come or go meanwhile count from the next call on.
    virtual void Process(tilano::GraphicsDevice* device);
    virtual void SaveStateForReset();
    // Goes back to what SaveStateForReset has seen.
    virtual void Reset();
    // Whether the text labels below fade when their text changes. The root decides.
    virtual bool FadeDescendantTextLabels() const;

    void Emit(tilano::MemoryTracer* tracer) override;

protected:
    // The subclass is not constructed yet when the object joins its parent, and so hears nothing of it.
    explicit FxObject(FxObject* parent = nullptr);

    // One of the two is always null: a move is a removal and an addition.
    virtual void PreParentChanged(FxObject* /*oldParent*/, FxObject* /*newParent*/) {}
    virtual void PostParentChanged(FxObject* /*oldParent*/, FxObject* /*newParent*/) {}

    // False, with a trace, for what AddChild refuses.
    bool MayAdopt_HostLocked(const FxObject* child) const;

    // Walks the children as they are now, whatever `visit` does to the tree.
    template <class Visit>
    void ForEachChild(Visit visit) {
        for (const auto children = GetChildSnapshot(); const Ref<FxObject>& child : *children) {
            visit(*child);
        }
    }

    // How the names of objects and of markers are compared.
    static bool IsSameName(const String& a, const String& b);

private:
    using ObjectList = List<Ref<FxObject>>;

    Ref<FxObject> FindAncestor(const Guid& type, int skip) const;
    String GetFullID_Internal() const;
    std::shared_ptr<const ObjectList> GetChildSnapshot();

    FxObject* m_parent = nullptr;
    ObjectList m_children;
    std::shared_ptr<const ObjectList> m_processList;  // what walks go by; null after every change
};

// A position among an object's children. It is no snapshot: each step sees the children as they are then.
// Belongs to one thread at a time, which need not hold the host lock.
class FxObject::ChildIterator : public Referenced {
public:
    explicit ChildIterator(const FxObject* object) : m_object(object) {}

    bool IsBeginning() const { return m_position == 0; }
    bool IsEnd() const;
    // Null at the end.
    Ref<FxObject> Get() const;

    // These two stay where they are at the ends.
    void Next();
    void Previous();
    void GoToBeginning() { m_position = 0; }
    void GoToEnd();

private:
    const Ref<const FxObject> m_object;
    uint32_t m_position = 0;
};

template <class T>
List<Ref<T>> FxObject::GetChildrenByType_HostLocked(int depth) const {
    ObjectList matches;
    GetChildrenByType_HostLocked(matches, T::GetTypeIdStatic(), depth);
    List<Ref<T>> typed;
    for (const Ref<FxObject>& match : matches) {
        typed.push_back(fx_cast<T>(match));
    }
    return typed;
}

}
