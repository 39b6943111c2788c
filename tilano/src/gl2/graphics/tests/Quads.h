/*
 * Gives the graphics tests one set of rectangles that can be drawn as a debug rectangle, through a
 * material or through a shader policy, so that the results can be compared. The corner helpers
 * feed both the material path and the render items, and the fixture's engine supplies the device
 * and the matrix from pixels to clip space. Drawing is meant to happen inside the engine's Draw,
 * which hands back the picture to check.
 */
#pragma once

#include "gl2/graphics/policies/RenderObjectsGL2.h"
#include "gl2/material/MaterialRenderScopeGL2.h"
#include "graphics/ShaderPolicyManager.h"
#include "scene/TransformNode.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Materials.h"
#include "testing/engine/Sprites.h"

// Rectangles in pixels, drawn by each of the ways that the device has.
namespace morvik::tilano {

using namespace test::colors;
using test::MakeTexture;

inline constexpr Color kRedColor{1, 0, 0, 1};
inline constexpr Color kGreenColor{0, 1, 0, 1};
inline constexpr Color kBlueColor{0, 0, 1, 1};

inline constexpr RectangleF kSurface{0, 0, 64, 48};

// As a fan.
inline List<Vector3> Corners(const RectangleF& area) {
    return {
        {area.left, area.top, 0}, {area.right, area.top, 0}, {area.right, area.bottom, 0}, {area.left, area.bottom, 0}};
}

// In the same order as Corners, because vertex and texture coordinate are paired by index: the top
// left corner gets (0, 0) and the bottom right one (1, 1).
inline List<Vector2> TextureCorners() {
    return {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
}

// A node as a shader policy sees it when its draw is played.
struct PlacedNode : TransformNode {
    // Writes the inherited results directly, so that a test needs no scene to compute the matrix
    // and the opacity.
    explicit PlacedNode(const Matrix4& toClipSpace, RealFloat opacity = 1) {
        m_toNDCMatrix = toClipSpace;
        m_effectiveOpacity = opacity;
    }

    using TransformNode::m_hasHighlight;
    using TransformNode::m_zOffset;
};

struct QuadTest : ::testing::Test {
    GraphicsDeviceGL2& Device() { return engine.Device(); }

    void Fill(const RectangleF& area, const Color& color) {
        Device().DebugRect(area, {}, engine.PixelsToClipSpace(), color);
    }

    // With the standard stages off, a test turns on just the switches it is about. The matrix lets
    // positions be given in pixels.
    MaterialProperty MakeMaterial(uint32_t id, const Ref<Texture>& texture = nullptr) {
        MaterialProperty material;
        material.SetMaterial(id);
        test::SwitchStandardStagesOff(material);
        material.SetVertexParameter(blocks::kWorldToView, engine.PixelsToClipSpace());
        material.SetTexture(blocks::kDiffuseMap, texture);
        return material;
    }

    void DrawWithMaterial(MaterialProperty& material, const RectangleF& area) {
        // The material gets bare pointers without a count, so both lists stay alive until the draw
        // below is done.
        const List<Vector3> corners = Corners(area);
        const List<Vector2> uvs = TextureCorners();
        material.SetPerVertexAttribute<Vector3>(blocks::kPosition, corners.data());
        material.SetPerVertexAttribute<Vector2>(blocks::kUV, uvs.data());
        const MaterialRenderScopeGL2 scope(Device(), material);
        // A failed assertion leaves only this function, not the test that called it. The scope has
        // to last until after the draw call.
        ASSERT_TRUE(scope);
        glDrawArrays(GL_TRIANGLE_FAN, 0, 4);
    }

    static Ref<RenderItem> MakeItem(const RectangleF& area, const Ref<Texture>& texture,
                                    const Color& vertexColor = Color::White) {
        const auto item = MakeRef<RenderItem>(PrimitiveType::TriangleFan);
        item->texture = texture;
        item->vertexData->positions = Corners(area);
        item->vertexData->uvs = TextureCorners();
        // One colour for each of the four corners, in step with the positions.
        item->vertexData->colors = {vertexColor, vertexColor, vertexColor, vertexColor};
        return item;
    }

    // Returns what the policy answers, which is false when it left something out, so callers can
    // expect a refusal too.
    bool DrawWithPolicy(ShaderPolicyType type, TransformNode& node, RenderObject& object) {
        return ShaderPolicyManager::Instance().GetShaderPolicy(type)->Draw(Device(), &node, &object);
    }

    test::GraphicsEngine engine;
};

}
