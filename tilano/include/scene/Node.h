#pragma once

#include "core/callables/MulticastEvent.h"
#include "core/containers/List.h"
#include "core/math/Matrix4.h"
#include "core/math/Vector3.h"
#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"
#include "core/registry/Guid.h"
#include "scene/Alignment.h"
#include "scene/DrawParams.h"
#include "scene/NodeType.h"
#include "scene/NodeUserdata.h"
#include "scene/properties/PrimitiveProperty.h"
#include "scene/properties/PropertyList.h"

namespace morvik::tilano {

class GraphicsDevice;

// An element of a scene: its place in the tree, its stored properties, and the steps of a frame, which are Update,
// DrawSetup and Draw. The base class has no place on screen and draws nothing. NodeType.h tells how to derive from it.
//
// A tree is used on the render thread or under the host lock, or by the one thread that is still loading it.
class Node : public Referenced, public ITraceable {
public:
    using NodeEvent = event<void(Node*)>;

    // InFrame, Duration, Layer or LayerParent is not set.
    static constexpr int kUnset = -1;

    // Raised on the thread that loads or attaches. A timeline ends after all its children.
    static NodeEvent& BeginNodeSerialization();
    static NodeEvent& EndNodeSerialization();
    static NodeEvent& NodeAttached();

    Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;
    ~Node() override;

    StringProperty Name{u""};
    PrimitiveProperty<bool> Enabled{true};
    RealProperty InFrame{kUnset};               // where its life starts on the parent's clock
    RealProperty Duration{kUnset};              // of its life, in frames; without one it lives for ever
    ExtendedProperty<int> Layer{kUnset};        // its number among its siblings
    ExtendedProperty<int> LayerParent{kUnset};  // the Layer of the sibling that it moves with
    PrimitiveProperty<morvik::Guid> Guid;
    PrimitiveProperty<Alignment> LayoutAlignment;

    // ---- Type and copies

    static constexpr uint32_t s_ClassNameHash = NameHash("Node");
    static constexpr bool StaticIsType(uint32_t type) { return type == s_ClassNameHash; }
    // Whether that is the name hash of the class or of one of its bases.
    virtual bool IsType(uint32_t type) const { return StaticIsType(type); }
    virtual uint32_t GetType() const { return s_ClassNameHash; }
    // The class that files name: never one of a back end.
    virtual uint32_t GetSerializeType() const { return s_ClassNameHash; }
    virtual String GetClassName() const { return u"Node"; }
    virtual size_t GetClassSize() const { return sizeof(Node); }

    // Clones have no parent, and share controllers, masks and user data with their originals.
    virtual Ref<Node> Clone() const;
    virtual Ref<Node> CloneRecursive() const;
    // Takes the eight properties above and the user data.
    void CopyNode(const Node& other);

    // ---- The tree. The first child is drawn on top.

    Node* GetParent() const { return m_parent; }
    // What it moves with: its layer parent if it names one, even when there is no such sibling, else its parent.
    Node* GetImmediateParent() const;
    // This node and its parents up to `ancestor`. False, with `chain` untouched, when that is none of them.
    virtual bool GetParents(const Node* ancestor, List<Ref<Node>>& chain);

    const List<Ref<Node>>& GetChildren() const { return m_children; }
    const Ref<Node>* ChildBegin() const { return m_children.begin(); }
    const Ref<Node>* ChildEnd() const { return m_children.end(); }

    // The node must have no other parent. False for null, this node or one above it, or when `existing` is no child.
    virtual bool Attach(Node* node);
    virtual bool AttachBefore(Node* existing, Node* node);
    virtual bool AttachAfter(Node* existing, Node* node);
    // A node that is no child is no error.
    virtual bool Detach(Node* node);
    virtual bool DetachAll();

    virtual bool SendToFront();
    virtual bool SendToBack();
    virtual bool SendChildToFront(const Ref<Node>& child);
    virtual bool SendChildToBack(const Ref<Node>& child);

    void Accept(NodeVisitor& visitor);
    // Takes everything below back to its start.
    virtual void Reset();

    // For the timeline that holds it: a layer parent is updated even while it is invisible.
    void SetIsLayerParent(bool isLayerParent) { m_isLayerParent = isLayerParent; }
    // Likewise: a child is stranded, and never seen, when its layer parents don't lead up to the timeline.
    void SetIsStranded(bool isStranded) {
        m_isStranded = isStranded;
        m_renderEnabled = m_renderEnabled && !isStranded;  // no update will reach it
    }
    void SetSaveChildren(bool save) { m_saveChildren = save; }

    // ---- User data and properties

    // Takes the place of a record of the same class.
    virtual void SetUserData(const Ref<NodeUserdata>& userData);
    template <class T>
    Ref<T> GetUserData() const {
        return static_cast<T*>(FindUserData(T::s_ClassNameHash));
    }

    IPropertySerialize* GetProperty(Tag id) const { return m_properties.GetProperty(id); }
    uint32_t GetPropertyId(const IPropertySerialize* property) const { return m_properties.GetPropertyId(property); }
    bool IsPropertyOverridden(const IPropertySerialize* property) const;

    // ---- A frame

    // `dt` is in seconds and `time` the parent's frame. With `synchronous`, timelines may follow that frame.
    virtual void Update(GraphicsDevice& /*device*/, RealFloat /*dt*/, RealFloat /*time*/, bool /*synchronous*/) {}
    // For a node without a parent.
    void Update(GraphicsDevice& device, RealFloat dt) { Update(device, dt, 0, false); }
    // In selection mode, tests this node alone against the device's selection point.
    virtual void Render(GraphicsDevice& /*device*/) {}
    // Queues the draws of all that is below it.
    virtual void DrawSetup(GraphicsDevice& device);
    // Plays a draw that it queued. Overrides call this first, which applies the draw's viewport.
    virtual void Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass);

    // Whether the last update left it to be drawn.
    bool RenderEnabled() const { return m_renderEnabled; }
    // Also for all below it.
    void ResetRenderEnabled();

    // Both as of the last update, with the parents' merged in.
    virtual const Matrix4& GetWorldMatrix() const { return Matrix4::Identity; }
    virtual RealFloat GetOpacity() const { return 1; }

    // Whether it lives at that frame of its parent.
    virtual bool InDuration(RealFloat frame) const;
    // The same at the parent's current frame; false unless the parent is a timeline.
    bool InDuration() const;

    // ---- Layout, which adds offsets to the size and position that a node was designed with

    virtual Vector3 GetBaseSize() const { return {}; }
    virtual Vector3 GetLayoutSizeOffset() const { return {}; }
    Vector3 GetActualSize() const { return GetBaseSize() + GetLayoutSizeOffset(); }
    void SetLayoutSizeOffset(const Vector3& offset);
    // What the class does about a new offset; SetLayoutSizeOffset also announces it.
    virtual void SetLayoutSizeOffsetOverride(const Vector3& /*offset*/) {}
    event<void(const Vector3&)>& OnLayoutSizeOffset() { return m_onLayoutSizeOffset; }

    virtual Vector3 GetBasePosition() const { return {}; }
    virtual Vector3 GetLayoutPositionOffset() const { return {}; }
    virtual void SetLayoutPositionOffset(const Vector3& /*offset*/) {}
    // Moves and stretches it as its LayoutAlignment asks of a parent that layout has made so much larger.
    void FollowGrowth(const Vector3& parentsGrowth);

    // ---- Files

    // Writes a "Node" element with the children in it, and rounds InFrame and Duration to whole frames.
    virtual bool Save(Serializer& out);
    // Reads the current "Node" element. Only a timeline reads the children in it.
    virtual bool Load(Deserializer& in);
    // Announces the node as if it had just been loaded, and lets its user data start again.
    virtual bool Reload();

    void Emit(MemoryTracer* tracer) override;

protected:
    // Makes a new node a clone of `other`.
    void CopyFrom(const Node& other);

    // The class's own part of the public operations. `time` is now the node's own frame.
    virtual void InternalUpdate(GraphicsDevice& /*device*/, RealFloat /*dt*/, RealFloat /*time*/,
                                bool /*synchronous*/) {}
    virtual void InternalRender(GraphicsDevice& /*device*/) {}
    virtual void InternalSelect(GraphicsDevice& /*device*/) {}
    virtual bool InternalSave(Serializer& /*out*/) { return true; }
    virtual bool InternalLoad(Deserializer& /*in*/) { return true; }

    // The parent's frame as this node counts it.
    RealFloat ToLocalTime(RealFloat time) const;
    bool IsLayerParent() const { return m_isLayerParent; }
    bool IsStranded() const { return m_parent && m_isStranded; }
    bool HasAnimationNodeBelow() const { return m_animationNodesBelow > 0; }
    // The index of the child with that Layer, or -1.
    int FindLayer(int layer) const;
    void SetParent(Node* parent) { m_parent = parent; }

    PropertyList m_properties;
    bool m_renderEnabled = false;

private:
    virtual void ApplyVisitor(NodeVisitor& visitor) { visitor.Apply(this); }
    void RegisterProperties();

    bool Insert(size_t index, Node* node);
    void Disown(Node& child);
    void SafeReleaseAll();
    int CountAnimationNodes() const;
    void UpdateNumberDescedantAnimationNodes(int change);

    NodeUserdata* FindUserData(uint32_t runtimeId) const;
    bool SaveUserData(Serializer& out);
    bool SaveChildren(Serializer& out);
    bool LoadUserData(Deserializer& in);
    bool LoadUserDataRecord(Deserializer& in, uint32_t type, Tag chunk);
    void EndSerializationUnlessTimeline();

    Node* m_parent = nullptr;
    List<Ref<Node>> m_children;
    List<Ref<NodeUserdata>> m_userData;
    event<void(const Vector3&)> m_onLayoutSizeOffset;
    int m_animationNodesBelow = 0;
    bool m_isLayerParent = false;
    bool m_isStranded = false;
    bool m_saveChildren = true;
};

// The node as a T; null when it is null or of another class.
template <class T>
T* tilano_cast(Node* node) {
    return node && node->IsType(T::s_ClassNameHash) ? static_cast<T*>(node) : nullptr;
}

template <class T>
const T* tilano_cast(const Node* node) {
    return tilano_cast<T>(const_cast<Node*>(node));
}

template <class T, class U>
Ref<T> tilano_cast(const Ref<U>& node) {
    return tilano_cast<T>(node.get());
}

}
