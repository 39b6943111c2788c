/*
 * Checks that a texture location puts a texture into a node's material slot, and that its last
 * argument decides whether it keeps the node alive.
 */
#include "graphics/RenderableNodeTextureLocation.h"

#include "graphics/Texture.h"
#include "scene/RenderableNode.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

TEST(RenderableNodeTextureLocation, fillsItsSlotAndHoldsTheNodeOnlyWhenAsked) {
    const test::ToolEngine engine;
    const auto node = MakeRef<RenderableNode>();
    const auto frame = MakeRef<Texture>();
    ASSERT_TRUE(node->MaterialInstance.SetMaterial(materials::kTexture));

    RenderableNodeTextureLocation borrowing(node, blocks::kDiffuseMap, false);
    // A borrowing location adds no reference, so it must not outlive the node.
    EXPECT_TRUE(node->IsUniquelyReferenced());
    EXPECT_TRUE(borrowing.SetTexture(frame));
    EXPECT_EQ(borrowing.GetCurrentTexture(), frame);

    RenderableNodeTextureLocation holding(node, NameHash("NoSuchSlot"), true);
    EXPECT_FALSE(node->IsUniquelyReferenced());
    // The material has no slot of this name, so setting fails.
    EXPECT_FALSE(holding.SetTexture(frame));
}

}
}
