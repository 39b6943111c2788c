/*
 * Plays and draws a scene on a device that writes words instead of pixels. Step advances the root
 * timeline, and Draw then runs one scene through the device, where boxes and masks add to its
 * record as they are drawn. Pick takes another way: it walks the nodes itself with the device in
 * selection mode and collects hits.
 */
#include "testing/engine/Stage.h"

#include "core/statistics/Statistics.h"

namespace morvik::test {

using namespace tilano;

namespace {

Ref<Timeline> MakeTimeline(const String& name, RealFloat frames) {
    const auto timeline = MakeRef<Timeline>();
    timeline->Name = name;
    timeline->InFrame = 0;
    timeline->TimelineInFrame = 0;
    timeline->TimelineDuration = frames;
    timeline->FramesPerSecond = 1;
    return timeline;
}

// Visits a parent before its children, and siblings in their order.
void RenderAll(Node& node, GraphicsDevice& device) {
    node.Render(device);
    for (const Ref<Node>& child : node.GetChildren()) {
        RenderAll(*child, device);
    }
}

}

Ref<Timeline> AddTimeline(Node& parent, const String& name, RealFloat frames) {
    const Ref<Timeline> timeline = MakeTimeline(name, frames);
    parent.Attach(timeline);
    return timeline;
}

Ref<Mask> MakePolygonMask(List<Vector3> vertices) {
    const auto mask = MakeRef<Mask>();
    mask->AddKeyframe(0, std::move(vertices));
    mask->GenerateNormals();
    return mask;
}

Ref<Mask> MakeMask(const RectangleF& area) {
    const auto& [left, top, right, bottom] = area;
    return MakePolygonMask({{left, top, 0}, {right, top, 0}, {right, bottom, 0}, {left, bottom, 0}});
}

void Box::Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) {
    RenderableNode::Draw(device, params, pass);
    // Kept so that a test can look at the parameters of the latest draw.
    lastDraw = params;
    // On another kind of device the box draws as usual and notes nothing.
    if (auto* recorder = dynamic_cast<RecordingDevice*>(&device)) {
        recorder->Record(Name.Value().ToStdString());
    }
}

void Box::InternalSelect(GraphicsDevice& device) {
    SelectRectangle(device, {kSide, kSide});
}

RecordingDevice::RecordingDevice() {
    Initialize(nullptr, DeviceFormat::RGBA8888, {}, 0, u"");
}

void RecordingDevice::DrawMask(Mask* mask, const DrawParams& params, MaskDrawType type) {
    const Vector3 corner = params.modelViewProjection * mask->GetMaskVertices().front();
    // A first vertex at x = 20 gives "+20" and later "-20"; one at -5 starts with "+-5".
    Record((type == MaskDrawType::Push ? "+" : "-") + std::to_string(SaturatingCast<int>(corner.x)));
}

void RecordingDevice::Record(const std::string& word) {
    record += record.empty() ? word : " " + word;
}

Stage::Stage() : root(MakeTimeline(u"root", 100)) {}

void Stage::Step(RealFloat frames) {
    Statistics::Instance().BeginFrame();
    root->UpdateSynchronous(device, frames);
    device.EndFrame(true);
}

std::string Stage::Draw() {
    // The record grows with each draw, so it is emptied to hold this one only.
    device.record.clear();
    device.BeginScene();
    device.DrawSetup(root);
    // The record is complete only after EndScene, which plays the draws that were set up.
    device.EndScene(false);
    return device.record;
}

std::vector<SelectionPoint> Pick(GraphicsDevice& device, Node& root, const Vector2& point) {
    List<SelectionPoint> hits;
    device.SetSelectionMode(point, &hits);
    RenderAll(root, device);
    // The device was given the address of `hits`, so selection ends before the list goes out of
    // scope.
    device.SetRenderMode();
    return {hits.begin(), hits.end()};
}

}
