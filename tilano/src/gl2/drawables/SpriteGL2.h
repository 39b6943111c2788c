#pragma once

#include "drawables/Sprite.h"

#include <array>

namespace morvik::tilano {

class GraphicsDeviceGL2;
class TextureGL2;

// The sprite that draws with GLES2: alone or in a batch, or through the built-in program when the material system is
// off. Anti-aliased edges are bands around its outline, which fade with their distance from it. Render thread.
class SpriteGL2 : public Sprite {
    MORVIK_NODE_VARIANT(SpriteGL2, Sprite)

public:
    static constexpr RealFloat ANTIALIAS_LINE_WIDTH = 2;     // in pixels
    static constexpr RealFloat ANTIALIAS_FILTER_RADIUS = 1;  // in pixels, on each side of that

    // The sides of a rectangle around an edge, each as (a, b, c): a x + b y + c is 0 on the side, and 1 at the edge.
    using SpriteAALine = std::array<Vector3, 4>;

    using Sprite::Sprite;

    // What all anti-aliased edges share, for as long as there is a device.
    static bool StaticInit(GraphicsDeviceGL2& device);
    static void StaticShutdown();
    static Ref<Texture> GetAntialiasFilter();

    // For the edge between two points, in the window pixels that the matrix leads to.
    static SpriteAALine CalculateLineEq(const Matrix4& toWindow, const Vector3& from, const Vector3& to);

    Ref<TextureGL2> GetTextureGL2() const;

    void Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) override;

protected:
    void InternalRender(GraphicsDevice& /*device*/) override {}
    void InternalDrawSetup(GraphicsDevice& device, DrawParams& params) override;
    Ref<Texture> ApplyTextureEffects(const Ref<Texture>& texture) override;

private:
    static bool CreateAntialiasFilter();
    static void ReleaseAntialiasFilter();

    void DrawWithPolicy(GraphicsDevice& device, const DrawParams& params);
    void InternalDrawBatched(GraphicsDeviceGL2& device, const DrawParams& params);
    void InternalDrawNonBatched(GraphicsDeviceGL2& device);

    void SetUpAntialiasEdge(GraphicsDevice& device);
    void DrawAntialiasEdge(GraphicsDeviceGL2& device, const Matrix4& modelViewProjection, RealFloat depth);

    // Its own, because the lights and effects of the timelines around it can be asked only while draws are set up.
    MaterialProperty m_edgeMaterial;
};

}
