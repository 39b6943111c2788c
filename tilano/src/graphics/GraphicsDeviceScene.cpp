// How a device collects a scene's draws, sorts nodes by depth and plays the result.

#include "graphics/GraphicsDevice.h"

#include "graphics/RadixSort.h"
#include "scene/DrawPasses.h"
#include "scene/RenderableNode.h"
#include "scene/timeline/Timeline.h"

#include <bit>

namespace morvik::tilano {

void GraphicsDevice::BeginScene() {
    m_drawIndex = 0;
    m_transparentDrawList.Clear();
    m_opaqueDrawList.Clear();
    m_maskList.Clear();
}

void GraphicsDevice::DrawSetup(Node* node) {
    if (!node->RenderEnabled()) {
        return;
    }
    PushHighlighting(node);
    if (m_renderMode == RenderMode::Listing && !tilano_cast<Timeline>(node)) {
        ListNode(*node);
    } else if (auto* renderable = tilano_cast<RenderableNode>(node)) {
        SetUpRenderable(*renderable);
    } else if (auto* timeline = tilano_cast<Timeline>(node)) {
        SetUpTimeline(*timeline);
    }
    PopHighlighting(node);
}

// Sorted like those that draw, for a box to be hit may lie over one of them.
void GraphicsDevice::ListNode(Node& node) {
    if (auto* placed = tilano_cast<TransformNode>(&node); placed && m_depthSortLevel > 0) {
        GatherForSorting(*placed);
    } else {
        m_listedNodes->push_back(&node);
    }
}

void GraphicsDevice::SetUpRenderable(RenderableNode& node) {
    if (m_renderMode == RenderMode::ShadowMap && !node.CastsShadows.Value()) {
        return;
    }
    if (m_depthSortLevel == 0) {
        node.DrawSetup(*this);
    } else {
        GatherForSorting(node);
    }
}

void GraphicsDevice::SetUpTimeline(Timeline& timeline) {
    if (m_depthSortLevel == 0) {
        timeline.DrawSetup(*this);
    } else if (m_depthSortLevel > 1 && !timeline.DepthSort.Value() && timeline.GetMasks().empty() &&
               !timeline.IsFreezeFrameTaken()) {
        --m_depthSortLevel;  // its children are sorted among their uncles
        timeline.DrawSetup(*this);
        ++m_depthSortLevel;
    } else {
        GatherForSorting(timeline);
    }
}

void GraphicsDevice::DrawSetupOfChildren(Timeline& timeline) {
    if (!timeline.DepthSort.Value()) {
        timeline.Node::DrawSetup(*this);
        return;
    }
    const size_t first = m_gathered.nodes.size();
    m_depthSortLevel = timeline.DepthSortLevel.Value();
    timeline.Node::DrawSetup(*this);
    m_depthSortLevel = 0;
    FlushDepthSorting(first);
}

void GraphicsDevice::GatherForSorting(TransformNode& node) {
    Node* parent = node.GetParent();
    if (node.TwoDimension.Value() && parent && !tilano_cast<TransformNode>(parent)) {
        return;
    }
    const Vector3 inWorld = node.GetWorldMatrix() * -node.PivotPosition.Value();
    const RealFloat z = (GetViewMatrix() * inWorld).z;
    if (z < 0) {  // in front of the camera
        m_gathered.nodes.push_back(&node);
        m_gathered.keys.push_back(~std::bit_cast<uint32_t>(z));  // ascending keys: the most negative z first
    }
}

void GraphicsDevice::SortAndDraw(size_t first) {
    const size_t end = m_gathered.nodes.size();
    if (end <= first) {
        return;
    }
    m_sortScratch.Resize(end);
    RadixSortF_8(&m_gathered.keys[first], m_sortScratch.keys.data(), &m_gathered.nodes[first],
                 m_sortScratch.nodes.data(), end - first);

    // By index: a sorting timeline among these gathers its own children behind them.
    for (size_t index = first; index < end; ++index) {
        Node* node = m_gathered.nodes[index];
        PushNestedTimelines(node->GetParent());
        DrawSetup(node);
        PopNestedTimelines(node->GetParent());
    }
}

// What the timelines between the one that sorts and a gathered node put in force for it.
void GraphicsDevice::PushNestedTimelines(Node* innermost) {
    if (auto* timeline = tilano_cast<Timeline>(innermost); timeline && !timeline->DepthSort.Value()) {
        PushNestedTimelines(timeline->GetParent());
        timeline->PreDrawChildren(*this);
    }
}

void GraphicsDevice::PopNestedTimelines(Node* innermost) {
    if (auto* timeline = tilano_cast<Timeline>(innermost); timeline && !timeline->DepthSort.Value()) {
        timeline->PostDrawChildren(*this);
        PopNestedTimelines(timeline->GetParent());
    }
}

void GraphicsDevice::FlushDepthSorting(size_t first) {
    SortAndDraw(first);
    m_gathered.Resize(first);
}

void GraphicsDevice::SortList::Resize(size_t count) {
    nodes.resize(count);
    keys.resize(count);
}

void GraphicsDevice::EndScene(bool clear) {
    if (clear) {
        Clear();
    }
    const RectangleI viewport = m_viewport;  // each draw applies its own
    ApplyViewport(viewport);

    if (m_drawMode == DeviceDrawMode::BackToFront) {
        BackToFrontPass(m_opaqueDrawList, m_transparentDrawList).Draw(*this);
    } else if (m_drawMode == DeviceDrawMode::FrontToBack) {
        const uint32_t total = m_opaqueDrawList.GetDrawCount() + m_transparentDrawList.GetDrawCount();
        OpaquePass(m_opaqueDrawList).Draw(*this, total);
        TransparentPass(m_transparentDrawList).Draw(*this, total);
    }
    m_maskList.PushMaskIndex(*this, MaskList::kNoMasks);  // the last draw's masks must not clip the next scene
    SetViewport(viewport);
}

}
