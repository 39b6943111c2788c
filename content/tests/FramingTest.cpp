/*
 * Checks, for each built-in theme folder, how the segments of its timeline frame their pictures.
 * The fixture loads the theme's root timeline; the test takes the picture of one upright segment
 * as the window, then steps through the other labelled segments frame by frame. Upright pictures
 * must lie inside that window, while the rest must cover it and hide only a bounded part of a 4:3
 * photo.
 */
#include "content/Loading.h"
#include "core/registry/ClassFactory.h"
#include "drawables/Sprite.h"
#include "graphics/GraphicsDevice.h"
#include "highlight/controls/ZarvoContent.h"
#include "highlight/theme/BuiltInThemes.h"
#include "highlight/theme/SupportedMedia.h"
#include "scene/FindNode.h"
#include "scene/timeline/Timeline.h"
#include "testing/BuildPaths.h"
#include "testing/engine/ToolEngine.h"
#include "view/ControlInformation.h"

#include <gtest/gtest.h>

namespace morvik::content {
namespace {

using namespace tilano;
using zarvo::SupportedMediaFormat;

// -1 when the node has no such attribute.
float ReadAttribute(Node* node, const String& key) {
    String value = u"-1";
    fx::NodeValidation::GetPropertyValue(node, key, value);
    return value.ToReal();
}

// Each edge may overshoot by one unit, so an inner minimum of -1 still fits an outer one of 0.
// Depth is ignored.
bool Contains(const AABB& outer, const AABB& inner) {
    constexpr float kRounding = 1;  // sprites have whole sizes
    return outer.min.x <= inner.min.x + kRounding && outer.min.y <= inner.min.y + kRounding &&
           inner.max.x <= outer.max.x + kRounding && inner.max.y <= outer.max.y + kRounding;
}

// How much of the height of a photo of 4:3 the window hides, when that fills the slot.
struct Hidden {
    float above, below;

    float Sum() const { return above + below; }
};

Hidden HiddenOfPhoto(const AABB& window, const AABB& slot, float alignment) {
    const Vector3 size = slot.max - slot.min;
    const float height = size.x * 3 / 4;
    // Alignment 0 puts the spare height below the slot, 1 splits it evenly and 2 puts it above.
    // For a 1600 by 900 slot that is also the window, the photo is 1200 high; alignment 0.5 hides
    // 75 above and 225 below, or 0.0625 and 0.1875.
    const float top = slot.min.y - (height - size.y) * alignment / 2;
    return {(window.min.y - top) / height, (top + height - window.max.y) / height};
}

class Framing : public ::testing::TestWithParam<const char*> {
protected:
    void SetUp() override {
        ClassFactory::Instance().AddType<fx::ControlInformation>(u"ControlInformation");  // as a host does
        const auto file = test::BuiltInContent() / "themes" / GetParam() / "root.android.tln";
        root = LoadTimeline(file.string(), {}, /*prepare=*/false, /*applyLayout=*/false);
        // A fatal failure here keeps the test body from running with a null root.
        ASSERT_TRUE(root);
    }

    AABB PictureBounds(Timeline& segment, int frame) {
        // The frame must be set before the update, or the bounds would belong to an earlier frame.
        segment.SetFrame(frame);
        segment.UpdateSynchronous(*device, 0);
        const Ref<Sprite> picture = FindNode<Sprite>(&segment, u"Picture");
        return picture->GetAABounds(picture->GetWorldMatrix());
    }

    // Members die in reverse order, so the timeline goes before the device, and the engine last.
    test::ToolEngine engine;
    const std::unique_ptr<GraphicsDevice> device = std::make_unique<GraphicsDevice>();
    Ref<Timeline> root;
};

TEST_P(Framing, lyingPicturesFillTheWindowAndKeepTheirHeadsAndUprightOnesStayWholeInIt) {
    const AABB window = PictureBounds(*FindNode<Timeline>(root.get(), u"Upright video"), 0);
    // A tiny window would let the covering checks below pass without proving anything.
    ASSERT_GT(window.max.x - window.min.x, 1700);
    int segments = 0;
    for (const Ref<Node>& child : root->GetChildren()) {
        const int format = static_cast<int>(ReadAttribute(child, SupportedMediaFormat::kLabel));
        if (format < 0) {
            continue;
        }
        SCOPED_TRACE(child->Name.Value().ToStdString());
        ++segments;
        const bool upright = format == SupportedMediaFormat::Portrait;
        Timeline& segment = *tilano_cast<Timeline>(child);
        Node* slot = FindNode<Sprite>(&segment, u"Picture")->GetParent();
        EXPECT_EQ(ReadAttribute(slot, zarvo::ZarvoContent::kScaleType), upright ? ScaleType::Fit : ScaleType::Fill);
        const float alignment = ReadAttribute(slot, zarvo::ZarvoContent::kVertical) - 1;
        Hidden sum{};
        for (int frame = 0; frame < 200; ++frame) {
            const AABB picture = PictureBounds(segment, frame);
            ASSERT_TRUE(upright ? Contains(window, picture) : Contains(picture, window)) << "frame " << frame;
            if (upright) {
                continue;
            }
            const Hidden hidden = HiddenOfPhoto(window, picture, alignment);
            // At 16:9 an unzoomed picture hides a quarter of the photo, so this leaves room for a
            // zoom just under 1.125.
            ASSERT_LT(hidden.Sum(), 1.0f / 3) << "frame " << frame;
            ASSERT_LT(hidden.above, 0.101f) << "frame " << frame;
            if (frame < 80) {  // for as long as most are seen
                sum = {sum.above + hidden.above, sum.below + hidden.below};
            }
        }
        if (!upright) {
            // The share above is taken from the totals, so frames that hide more weigh more.
            EXPECT_NEAR(sum.above / sum.Sum(), 0.25f, 0.1f);
        }
    }
    // Without this, a theme with no labelled segments would pass.
    EXPECT_GE(segments, 4);
}

INSTANTIATE_TEST_SUITE_P(, Framing, ::testing::ValuesIn(zarvo::kBuiltInThemeFolders),
                         [](const auto& info) { return info.param; });

}
}
