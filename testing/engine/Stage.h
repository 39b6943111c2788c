#pragma once

#include "graphics/GraphicsDevice.h"
#include "graphics/SelectionPoint.h"
#include "scene/RenderableNode.h"
#include "scene/properties/Keyframes.h"
#include "scene/timeline/Timeline.h"

#include <string>
#include <vector>

// Small scenes that play and draw without GL, and need no running engine:
//
//     Stage stage;
//     const auto clip = AddTimeline(*stage.root, u"clip");
//     Animate(Add<Box>(*clip, u"photo")->Opacity, {{0, 0}, {10, 1}});
//     stage.Step();
//     stage.Step(5);
//     EXPECT_EQ(stage.Draw(), "photo");
namespace morvik::test {

// A new node, as the parent's last child: that is, behind the others.
template <class T>
Ref<T> Add(tilano::Node& parent, const String& name = u"") {
    const auto node = MakeRef<T>();
    node->Name = name;
    parent.Attach(node);
    return node;
}

// A timeline of that many frames, from 0, that follows its parent's frame.
Ref<tilano::Timeline> AddTimeline(tilano::Node& parent, const String& name = u"", RealFloat frames = 100);

// Convex masks.
Ref<tilano::Mask> MakePolygonMask(List<Vector3> vertices);
Ref<tilano::Mask> MakeMask(const RectangleF& area);

// A rectangle that can be hit, and that tells a RecordingDevice its name when it is drawn.
class Box : public tilano::RenderableNode {
    MORVIK_NODE(Box, RenderableNode)

public:
    static constexpr int kSide = 100;

    Vector3 GetBaseSize() const override { return {kSide, kSide, 0}; }
    void Draw(tilano::GraphicsDevice& device, const tilano::DrawParams& params, tilano::DrawPass::Enum pass) override;

    tilano::DrawParams lastDraw;

protected:
    void InternalSelect(tilano::GraphicsDevice& device) override;
};

// The null device, which also notes what is drawn: a box by its name, and a mask as "+" when it starts to clip and
// "-" when it stops, followed by the x of its first vertex on the screen.
class RecordingDevice : public tilano::GraphicsDevice {
public:
    RecordingDevice();

    void DrawMask(tilano::Mask* mask, const tilano::DrawParams& params, tilano::MaskDrawType type) override;
    void Record(const std::string& word);

    std::string record;  // the words, with blanks between them
};

// The nodes at or below `root` that are hit at that point.
std::vector<tilano::SelectionPoint> Pick(tilano::GraphicsDevice& device, tilano::Node& root, const Vector2& point);

// A root timeline that loops over the frames 0 to 99, one a second, with a device to play it on.
struct Stage {
    Stage();

    // Updates the scene, that many frames later. The first call only starts the clocks, at their frame 0.
    void Step(RealFloat frames = 0);
    // Sets up and plays the draws of the last update, and returns the device's record of them.
    std::string Draw();
    std::vector<tilano::SelectionPoint> Pick(const Vector2& point) { return test::Pick(device, *root, point); }

    RecordingDevice device;
    Ref<tilano::Timeline> root;
};

}
