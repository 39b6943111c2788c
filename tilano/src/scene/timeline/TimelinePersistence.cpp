#include "scene/timeline/Timeline.h"

#include "scene/LinkNode.h"

#include "core/callables/ScopeExit.h"
#include "core/diagnostics/Trace.h"

#include <span>
#include <utility>

// Loading a timeline with its children. Saving is that of any node.
namespace morvik::tilano {

namespace {

// The timeline that a link stands for, put in the link's place; any other node as it is.
Ref<Node> ReuseLinkedTimeline(const Ref<Node>& node, const List<Ref<Timeline>>& existing) {
    if (const Ref<LinkNode> link = tilano_cast<LinkNode>(node)) {
        for (const Ref<Timeline>& timeline : existing) {
            if (timeline && timeline->Guid.Value() == link->Guid.Value()) {
                timeline->StandInFor(*link);
                return timeline;
            }
        }
    }
    return node;
}

// A link is told directly, and not through Node::NodeAttached: that event is shared by all threads, which would have
// to wait for its lock while the linked file loads.
void AttachLoaded(Timeline& parent, const Ref<Node>& child) {
    parent.Attach(child);
    if (const Ref<LinkNode> link = tilano_cast<LinkNode>(child)) {
        link->OnNodeAttached();
    }
}

}

bool Timeline::Load(Deserializer& in) {
    if (!TransformNode::Load(in) || !LoadChildren(in, [&](const Ref<Node>& child) { AttachLoaded(*this, child); })) {
        return false;
    }
    EndNodeSerialization()(this);
    return true;
}

// `take` gets each child in turn, or null for one that is of no known class or does not load.
bool Timeline::LoadChildren(Deserializer& in, const function<void(const Ref<Node>&)>& take) {
    BeginNodeUpdate();
    const ScopeExit endUpdate([&] { EndNodeUpdate(); });
    const bool loaded = in.ForEachNode("Node", [&] {
        if (!in.ReadBytes("Type")) {
            return false;
        }
        const Ref<Node> child = in.CreateObject<Node>();
        take(child && child->Load(in) ? child : nullptr);
        return true;
    });
    return loaded && (!Deformable.Value() || DeformableLoad());
}

bool Timeline::Reload() {
    if (!TransformNode::Reload()) {
        return false;
    }
    for (const Ref<Node>& child : List(GetChildren())) {
        child->Reload();
    }
    EndNodeSerialization()(this);
    return true;
}

bool Timeline::Reload(Deserializer& in, Node* parent, const List<Ref<Timeline>>& existing) {
    if (!ReloadInPlace(in)) {
        return false;
    }
    SetParent(parent);

    bool allLoaded = true;
    const auto take = [&](const Ref<Node>& child) {
        if (child) {
            AttachLoaded(*this, ReuseLinkedTimeline(child, existing));
        } else {
            Debug::Trace(TraceLevel::Error, "Fail to load a Node!\n");
            allLoaded = false;
        }
    };
    if (!LoadChildren(in, take)) {
        return false;
    }
    EndNodeSerialization()(this);
    return allLoaded;
}

void Timeline::StandInFor(const TransformNode& link) {
    for (const Ref<Mask>& mask : std::exchange(m_linkMasks, link.GetMasks())) {
        RemoveMask(mask);
    }
    for (const Ref<Effect>& effect : std::exchange(m_linkEffects, {})) {
        RemoveEffect(effect);
    }
    const size_t ownEffects = GetEffects().size();
    CopyTransform(link);
    for (const Ref<Effect>& effect : std::span(GetEffects()).subspan(ownEffects)) {
        m_linkEffects.push_back(effect);
    }
}

// Loading adds to masks, effects and animations, so those of the last file go first.
bool Timeline::ReloadInPlace(Deserializer& in) {
    RemoveAllMasks();
    RemoveEffects(Effect::s_ClassNameHash);
    Markers.Reference().clear();

    const auto place = MakeRef<TransformNode>();
    place->CopyTransform(*this);
    m_properties.RemoveStoredControllers();
    const bool loaded = TransformNode::Load(in);
    CopyPlacement(*place);
    return loaded;
}

}
