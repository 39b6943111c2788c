/*
 * Exercises the device without showing a picture: the order in which nodes are set up, shadow map
 * filtering, viewport mapping, merged state and hit testing, and beside it the radix sort and the
 * time stamps of frames. Scenes are built from lettered leaves that append to one shared string,
 * so an order can be compared as text. Each sorting scene runs through normal setup and then
 * through listing mode, and both must give the same letters.
 */
#include "graphics/GraphicsDevice.h"

#include "graphics/MediaCodecWindow.h"
#include "graphics/RadixSort.h"
#include "graphics/SelectionPoint.h"
#include "scene/Mask.h"
#include "scene/RenderableNode.h"
#include "scene/lights/AmbientLight.h"
#include "scene/timeline/Timeline.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

#include <numeric>
#include <random>

namespace morvik::tilano {
namespace {

// Notes its letter when its turn comes.
class Probe : public RenderableNode {
public:
    // Keeps a reference to the string, so a probe must not outlive it.
    Probe(char letter, std::string& order) : m_letter(letter), m_order(order) {}

    void DrawSetup(GraphicsDevice&) override { m_order += m_letter; }
    char GetLetter() const { return m_letter; }

private:
    const char m_letter;
    std::string& m_order;
};

class NullDevice : public testing::Test {
protected:
    // The camera stands at the origin and looks down negative z.
    Ref<TransformNode> Leaf(char letter, RealFloat z) {
        auto leaf = MakeRef<Probe>(letter, order);
        leaf->Position = Vector3{0, 0, z};
        return leaf;
    }

    // The children are set up in the order given, unless they are sorted. A level of 0 does not sort.
    static Ref<Timeline> Group(int sortLevel, RealFloat z, std::initializer_list<Ref<TransformNode>> children) {
        auto group = MakeRef<Timeline>();
        group->Position = Vector3{0, 0, z};
        for (const auto& child : children) {
            group->Attach(child);
            // Moves each child past those attached before it, which gives the order of the list
            // when nothing is sorted.
            child->SendToFront();
        }
        group->DepthSort = sortLevel > 0;
        group->DepthSortLevel = sortLevel;
        return group;
    }

    std::string SetUpOrder(const Ref<Node>& root) {
        // Probes only append, so letters of an earlier run would otherwise stay in the result.
        order.clear();
        root->Update(device, 0);
        device.BeginScene();
        device.DrawSetup(root);
        return order;
    }

    // Does not update the scene itself, so it comes after SetUpOrder on the same root.
    std::string ListedOrder(const Ref<Node>& root) {
        List<const Node*> nodes;
        device.SetListingMode(nodes);
        device.DrawSetup(root);
        // Listing mode would otherwise stay on and affect the next scene's SetUpOrder.
        device.SetRenderMode();
        std::string letters;
        for (const Node* node : nodes) {
            // The cast is unchecked and holds only while the list contains leaves and no Timeline.
            letters += static_cast<const Probe*>(node)->GetLetter();
        }
        return letters;
    }

    // Declared first, so it is there before the device and is destroyed after it.
    test::ToolEngine engine;
    GraphicsDevice device;
    std::string order;
};

TEST_F(NullDevice, sortsByDepthAsFarDownAsTheTimelineAsks) {
    // Its children lie on either side of -5, and it has its own pivot at -1.
    const auto straddling = [&](int sortLevel) { return Group(sortLevel, -1, {Leaf('n', -1), Leaf('f', -8)}); };
    const auto masked = straddling(0);
    masked->AddMask(MakeRef<Mask>());

    struct Case {
        const char* what;
        Ref<Timeline> scene;
        const char* expected;
    };
    // The straddling group stands at -1, which puts n at -2 and f at -9. As one unit it sorts by
    // its pivot, so u at -5 comes before it: "unf". Level 2 sorts the three leaves together, -9,
    // -5, -2: "fun". A group with a mask, or one that sorts itself, stays a unit at -1; the latter
    // turns its own children into "fn", between u and z. Leaves at or behind the camera are
    // dropped only when sorting: c at 2 is kept in the first case.
    for (const auto& [what, scene, expected] : std::initializer_list<Case>{
             {"not sorted", Group(0, 0, {Leaf('a', -1), Leaf('b', -3), Leaf('c', 2)}), "abc"},
             {"farthest first", Group(1, 0, {Leaf('a', -1), Leaf('b', -3), Leaf('c', -2)}), "bca"},
             {"equals keep their order", Group(1, 0, {Leaf('a', -1), Leaf('b', -1), Leaf('c', -1)}), "abc"},
             {"behind the camera", Group(1, 0, {Leaf('a', 0), Leaf('b', 3), Leaf('c', -1)}), "c"},
             {"a child timeline is one unit", Group(1, 0, {straddling(0), Leaf('u', -5)}), "unf"},
             {"level 2 mixes its children in", Group(2, 0, {straddling(0), Leaf('u', -5)}), "fun"},
             {"but not under masks", Group(2, 0, {masked, Leaf('u', -5)}), "unf"},
             {"nor when it sorts itself", Group(2, 0, {straddling(1), Leaf('u', -5), Leaf('z', -0.5f)}), "ufnz"}}) {
        SCOPED_TRACE(what);
        EXPECT_EQ(SetUpOrder(scene), expected);
        EXPECT_EQ(ListedOrder(scene), expected);
    }
}

TEST_F(NullDevice, setsUpOnlyCastersForAShadowMap) {
    const auto caster = Leaf('c', -1);
    tilano_cast<RenderableNode>(caster)->CastsShadows = true;
    const auto scene = Group(0, 0, {Leaf('a', -1), caster});

    // Set before SetUpOrder, whose BeginScene must leave the mode in place.
    device.SetShadowMapMode();
    EXPECT_EQ(SetUpOrder(scene), "c");
}

TEST_F(NullDevice, mapsClipSpaceToWholePixelsWithYDown) {
    device.SetViewport(10, 20, 101, 50);
    EXPECT_EQ(device.GetViewport(), (RectangleI{10, 20, 111, 70}));
    // The width is odd, so x runs from 10 to 110 and not to the viewport's edge at 111, while the
    // even height gives y the full 20 to 70. Depth passes through unchanged.
    EXPECT_EQ(device.GetViewportMatrix() * (Vector3{-1, 1, 0.5f}), (Vector3{10, 20, 0.5f}));
    EXPECT_EQ(device.GetViewportMatrix() * (Vector3{1, -1, 0}), (Vector3{110, 70, 0}));
}

TEST_F(NullDevice, mergesAChildsValuesWithItsParents) {
    // With nothing pushed the value comes back as it is; after the push it is 0.5 * 0.5 = 0.25.
    EXPECT_EQ(device.MergeOpacity(0.5f), 0.5f);
    device.PushOpacity(0.5f);
    EXPECT_EQ(device.MergeOpacity(0.5f), 0.25f);

    device.PushTransformMatrix(Matrix4::Scale({2, 2, 2}));
    // The parent's scale acts on the child's offset, 1 * 2 = 2. Multiplied the other way round,
    // the offset would stay 1.
    EXPECT_EQ(device.MergeTransformMatrix(Matrix4::Translation({1, 0, 0})).GetTranslation(), (Vector3{2, 0, 0}));

    const auto light = MakeRef<AmbientLight>();
    light->LightColor = Color{1, 0, 0, 0.5f};
    light->Intensity = 0.5f;
    device.PushAmbientLight(light);
    device.PushAmbientLight(light);
    // The sum is opaque although the light's own alpha is 0.5.
    EXPECT_EQ(device.GetAmbientLightColor(), (Color{0.5f, 0, 0, 1}));
}

TEST_F(NullDevice, findsWhereTheSelectionPointMeetsAPlane) {
    Vector2 uv;
    RealFloat distance = 0;
    device.SetSelectionMode({11, 2}, nullptr);

    // The plane's corner is at (10, 0, -3) and its sides are 4 long, so the point (11, 2) gives u
    // = 1 / 4 and v = 2 / 4, at a distance of 3.
    ASSERT_TRUE(device.HitProjection(Matrix4::Translation({10, 0, -3}), {0, 0, 0}, {4, 0, 0}, {0, 4, 0}, uv, distance));
    EXPECT_EQ(uv, (Vector2{0.25f, 0.5f}));
    EXPECT_EQ(distance, 3);
    EXPECT_FALSE(device.HitProjection({}, {0, 0, 0}, {4, 0, 0}, {0, 0, 4}, uv, distance)) << "seen edge on";
}

TEST_F(NullDevice, recordsHitsOnlyWhileItSelects) {
    const auto node = Leaf('a', 0);
    List<SelectionPoint> hits;
    device.SetSelectionMode({}, &hits);
    device.PushSelected(node, {}, 1);
    // Neither a null node nor, below, a node pushed after SetRenderMode adds a hit, so only depth
    // 1 remains.
    device.PushSelected(nullptr, {}, 2);
    device.SetRenderMode();
    device.PushSelected(node, {}, 3);

    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].depth, 1);
}

TEST(RadixSort, agreesWithAStableSort) {
    std::mt19937 random;
    std::vector<uint32_t> keys(1000);
    // The mask leaves nine bits, so at most 512 different keys for 1000 entries, and repeats are
    // certain. The generator has its default seed, so each run sees the same keys.
    std::ranges::generate(keys, [&] { return random() & 0x83030303; });  // many equal keys, every byte in use
    std::vector<size_t> values(keys.size());
    std::iota(values.begin(), values.end(), 0);
    std::vector<size_t> expected = values;
    // Comparing the index after the key gives equal keys their original order, as a stable sort
    // would.
    std::ranges::sort(expected, {}, [&](size_t index) { return std::pair(keys[index], index); });

    auto scratchKeys = keys;
    auto scratchValues = values;
    // The scratch arrays are as long as the data, and the sorted result has to end up in values,
    // not in its scratch copy.
    RadixSortF_8(keys.data(), scratchKeys.data(), values.data(), scratchValues.data(), keys.size());
    EXPECT_EQ(values, expected);
}

TEST(MediaCodecWindow, stampsFramesFromZeroWithoutDrift) {
    MediaCodecWindow window(nullptr);
    EXPECT_EQ(window.BeforeSwap(1 / 30.0), 0);
    for (int frame = 1; frame < 30 * 180; ++frame) {
        window.BeforeSwap(1 / 30.0f);
    }
    // A call returns the time before its own frame. The first call and the 5399 in the loop come
    // to 5400 frames, and 5400 / 30 = 180 seconds.
    EXPECT_NEAR(window.BeforeSwap(1 / 30.0f), 180, 1e-4);
}

}
}
