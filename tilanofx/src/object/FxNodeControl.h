#pragma once

#include "core/callables/function.h"
#include "core/math/Color.h"
#include "core/math/Size.h"
#include "core/math/Vector3.h"
#include "host/HostCalls.h"
#include "object/FxControl.h"
#include "scene/Node.h"

namespace morvik::tilano {
class TransformNode;
}

namespace morvik::fx {

class FxLayoutSession;

// A control that stands for one node of the engine, which it shows, hides, tints, moves and reorders. Without a node
// that can do a thing, the setter does nothing and the getter answers zeros.
//
// Any thread may call it, except for the last group. Setters return at once, and getters wait for the render thread.
class FxNodeControl : public FxType<FxNodeControl, FxControl> {
public:
    using SetVisibilityCallbackHolder = function<void(bool)>;

    static constexpr TypeIdentity kIdentity{typeids::kFxNodeControl, u"morvik::fx::FxNodeControl"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxNodeControl"> s_javaWrapperClass{};

    static Ref<FxNodeControl> CreateInstance(FxObject* parent);

    // ---- Appearance

    virtual bool GetVisibility() const;
    virtual void SetVisibility(bool visible);
    // On the render thread, `onSet` gets true when the node has been changed, and `onFrame` when that is on screen.
    // `onFrame` gets false when there is no frame to wait for: the view is not shown, or the last call asked for
    // the same, which at first counts as false. Either may be empty.
    virtual void SetVisibilityFuture(bool visible, SetVisibilityCallbackHolder onSet,
                                     SetVisibilityCallbackHolder onFrame);

    virtual Color GetHighlight() const;
    virtual void SetHighlight(const Color& color);

    // ---- Place

    // Among the node's siblings.
    virtual void SendToFront();
    virtual void SendToBack();

    virtual Vector3 GetPosition() const;
    virtual void SetPosition(const Vector3& position);
    // Where touches find it, as of the last update. The depth is the scene's.
    Vector3 GetWorldPosition() const;
    // As designed, without what layout has added.
    virtual SizeF GetSize() const;
    // Access to what layout adds. Null without a node.
    Ref<FxLayoutSession> BeginLayoutSession();

    // While it is on, neither the control nor those below it hear touches.
    virtual void SetTouchFilter(bool filter);
    virtual bool GetTouchFilter() const { return m_touchFilter; }

    // As AddChild and RemoveChild, and the child's node goes along. Both wait.
    virtual void AddChildNode(const Ref<FxNodeControl>& child);
    virtual void RemoveChildNode(const Ref<FxNodeControl>& child);

    // ---- Under the host lock

    virtual void AddChildNode_HostLocked(const Ref<FxNodeControl>& child);
    // A node that has been moved elsewhere stays there.
    virtual void RemoveChildNode_HostLocked(const Ref<FxNodeControl>& child);

    // While a controls animation has it glide.
    bool IsGliding_HostLocked() const { return m_node && GetNodeForChildren() != m_node.get(); }

    virtual void SetNode(const Ref<tilano::Node>& node) { m_node = node; }
    const Ref<tilano::Node>& GetNode() const { return m_node; }
    // Null for a node of another kind.
    tilano::TransformNode* GetTransformNode() const;
    void Accept(tilano::NodeVisitor& visitor);

    // Lets go of the node, with all that it shows.
    void OnUnload() override;
    // Saves visibility and position, and turns the touch filter off.
    void SaveStateForReset() override;
    void Reset() override;
    bool SetPreviewState(const ControlAttributes& state) override;
    void Emit(tilano::MemoryTracer* tracer) override;

protected:
    explicit FxNodeControl(FxObject* parent = nullptr) : FxType(parent) {}

    // Takes effect at once, on whichever thread.
    void SetVisibility_HostLocked(bool visible);

    // What stands among its siblings for the control, and has its place. Under the host lock.
    virtual Ref<tilano::Node> GetPlacedNode() const { return m_node; }

private:
    // Without a node the answer is a default value.
    template <class Query>
    auto AskPlacedNode(Query query) const;

    tilano::Node* GetNodeForChildren() const;

    Ref<tilano::Node> m_node;
    bool m_savedVisibility = false;
    Vector3 m_savedPosition;
    std::atomic<bool> m_touchFilter = false;
    bool m_futureVisibility = false;  // what SetVisibilityFuture was last asked for
};

}
