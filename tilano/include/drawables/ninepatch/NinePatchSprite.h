#pragma once

#include "drawables/SpriteVertexList.h"
#include "drawables/ninepatch/NinePatchAxis.h"
#include "drawables/ninepatch/NinePatchInfo.h"
#include "scene/RenderableNode.h"

namespace morvik::tilano {

// How the spans fill their room. Stored in files; any other number means Stretch.
struct NinePatchMode {
    enum Enum : int32_t { Stretch = 0, Tile = 1 };
};

// Shows a texture at any size with its corners and edges unchanged: only the spans stretch or repeat. It lays itself
// out at the first update after a change, and is never hit by a touch.
// Made by the class name "NinePatchSprite", so that it is the back end's subclass, which draws. It starts with the
// built-in material "Texture".
class NinePatchSprite : public RenderableNode {
    MORVIK_NODE(NinePatchSprite, RenderableNode)

public:
    NinePatchSprite();

    SizeTAnimatedProperty<int> Size;
    // These three are as in NinePatchInfo; change them with SetNinePatchInfo.
    ListProperty<Vector2I> NinePatchPairX;
    ListProperty<Vector2I> NinePatchPairY;
    RectangleProperty ContentMargin;   // only stored
    ListProperty<bool> OpaqueRegions;  // row by row: whether the region can be drawn without blending
    ExtendedProperty<NinePatchMode::Enum> Mode{NinePatchMode::Stretch};

    // A texture of the library brings the library's info with it. After any other, call SetNinePatchInfo.
    virtual void SetTexture(const Ref<Texture>& texture);
    Ref<Texture> GetTexture() const { return MaterialInstance.GetTexture(blocks::kDiffuseMap); }
    // Whether it names a texture of the library, be that there or not.
    bool HasTexture() const { return MaterialInstance.HasTexture(blocks::kDiffuseMap); }
    // Null, or an info that is not valid, leaves it without spans.
    void SetNinePatchInfo(const Ref<NinePatchInfo>& info);
    // Finds the OpaqueRegions from the texture's pixels.
    void CalculateRegions();

    virtual SizeI GetSize() const { return Size.Value(); }
    // The Size, times the Scale.
    Vector3 GetBaseSize() const override;
    void SetLayoutSizeOffsetOverride(const Vector3& offset) override;
    AABB GetAABounds(const Matrix4& world) const override { return m_vertices.GetAABounds(world); }

    // ---- The last layout. The triangles of regions that need blending come first.

    const SpriteVertexList& GetVertices() const { return m_vertices; }
    const List<uint16_t>& GetIndices() const { return m_indices; }
    size_t GetTransparentIndexCount() const { return m_transparentIndexCount; }

    using RenderableNode::Update;
    void Update(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    uint32_t GetDrawPasses() const override;

    void Emit(MemoryTracer* tracer) override;

protected:
    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    bool InternalLoad(Deserializer& in) override;

    // Hands the layout to the render object, if there is one.
    virtual void OnVerticesChanged();

private:
    // The vertices of a cell: top left, bottom left, bottom right, top right.
    using Corners = std::array<size_t, 4>;

    void RegisterNinePatchProperties();
    template <class T>
    void OnNeedNinePatchLayout(const T& /*value*/) {
        m_needsLayout = true;
    }

    void CutRegions(const Texture& texture);
    RectangleI GetRegion(size_t column, size_t row) const;

    void LayOutIfNeeded();
    void StretchLayout(const Vector2& size, const Vector2& scale);
    bool TileLayout(const Vector2& size, const Vector2& scale);
    template <class CornersOfCell>
    void IndexCells(size_t cellCount, CornersOfCell cornersOf);
    bool IsCellOpaque(size_t column, size_t row) const;

    NinePatchAxis m_columns;
    NinePatchAxis m_rows;
    SpriteVertexList m_vertices;
    List<uint16_t> m_indices;
    size_t m_transparentIndexCount = 0;
    bool m_needsLayout = true;
};

}
