#pragma once

#include "core/math/Polygon.h"
#include "drawables/SpriteVertexList.h"
#include "drawables/TextureFit.h"
#include "scene/RenderableNode.h"

#include <optional>

namespace morvik::tilano {

// Shows a texture, or one colour, on a flat convex polygon: at first the rectangle from the origin to its Size.
// Made by the class name "Sprite", so that it is the back end's subclass, which draws. It starts with the built-in
// material "Texture".
class Sprite : public RenderableNode {
    MORVIK_NODE(Sprite, RenderableNode)

public:
    Sprite();
    // Of the texture's size.
    explicit Sprite(const Ref<Texture>& texture);
    ~Sprite() override;

    // A change stretches what is shown; UpdateGeometry fits the texture anew. While a side is 0 nothing is drawn, but a
    // stored polygon that never had a size is drawn as it is.
    SizeTAnimatedProperty<int> Size;
    PrimitiveProperty<Color> DiffuseColor{Color::White};  // shows without a texture; change it with SetColor
    PrimitiveProperty<bool> AntiAliased{false};
    ExtendedProperty<tilano::ScaleType::Enum> ScaleType{tilano::ScaleType::Stretch};
    SpriteVertexList Vertices;  // as it is drawn: a fan, with the texture fitted in

    // ---- What it shows

    // Null shows the colour. With a Gaussian blur among its effects, the sprite takes a blurred copy instead.
    virtual void SetTexture(const Ref<Texture>& texture) { SetTextureInner(texture, true); }
    void SetTextureInner(const Ref<Texture>& texture, bool applyEffects);
    Ref<Texture> GetTexture() const { return MaterialInstance.GetTexture(blocks::kDiffuseMap); }
    // Whether it names a texture of the library, be that there or not.
    bool HasTexture() const { return MaterialInstance.HasTexture(blocks::kDiffuseMap); }
    // Looks the texture up in the current library again. A sprite that was hidden as it loaded, for lack of its
    // texture, appears with it, unless SetVisible has been called since.
    virtual void RelinkTexture();
    void SetVisible(bool visible) override;

    virtual void SetColor(const Color& color);

    // ---- How the texture is fitted in. `update` calls UpdateGeometry. The alignments are neither saved nor cloned.

    void SetScaleType(tilano::ScaleType::Enum type, bool update);
    void SetTextureHorizontalAlignment(RealFloat alignment, bool update);
    void SetTextureVerticalAlignment(RealFloat alignment, bool update);
    tilano::ScaleType::Enum GetScaleType() const { return ScaleType.Value(); }
    RealFloat GetTextureHorizontalAlignment() const { return m_horizontalAlignment; }
    RealFloat GetTextureVerticalAlignment() const { return m_verticalAlignment; }

    // The part of the texture that shows.
    RectangleF GetTextureCoordinates() const;
    // How it is fitted into the size that layout gives the sprite.
    TextureFit GetTextureFit() const;

    // ---- The polygon

    void UpdateGeometry();
    // Makes it the whole rectangle again.
    void SetDefaultGeometry();

    // Cut away, for good, what lies outside convex masks. A mask that would leave nothing leaves it as it is.
    Math::ClipResult::Enum ClipToMask(const Mask& mask);
    Math::ClipResult::Enum ClipToMasks();

    // The Size, times the Scale.
    Vector3 GetBaseSize() const override;
    void SetLayoutSizeOffsetOverride(const Vector3& offset) override;
    AABB GetAABounds(const Matrix4& world) const override;

    // ---- Drawing and files

    uint32_t GetDrawPasses() const override;
    // Whether it needs blending, its anti-aliased edges aside.
    bool IsBaseSpriteTransparent() const { return NeedsBlending(); }

    bool Save(Serializer& out) override;
    void Emit(MemoryTracer* tracer) override;

protected:
    void CopyFrom(const Sprite& other);

    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    void InternalSelect(GraphicsDevice& device) override;
    bool IsSeeThrough() const override;
    bool InternalLoad(Deserializer& in) override;

    // What to show in the texture's place; null for the texture itself.
    virtual Ref<Texture> ApplyTextureEffects(const Ref<Texture>& /*texture*/) { return nullptr; }
    // Hands the vertices to the render object, if there is one.
    virtual void OnVerticesChanged();

private:
    void RegisterSpriteProperties();

    void ChooseTextureOrColor(bool textured);
    void LetTextureRepeat();  // if the scale type says so
    void WatchTexture(const Ref<Texture>& texture);
    RealFloat GetBlurDiameter() const;  // of all blurs among its effects together
    void OnTextureDimensionsChanged();

    void OnChangeSize(const SizeI& size);
    void OnChangeScale(const Vector3& scale);
    void CalculateGeometry();
    bool IsStoredWithoutSize() const;  // but with a polygon

    SpriteVertexList m_basePolygon;  // before the texture is fitted in
    SpriteTransformer m_fitted;      // what leads from there to the Vertices
    SizeI m_builtSize;               // that both polygons have: the last Size without a side of 0
    RealFloat m_horizontalAlignment = HorizontalAlignment::Center;
    RealFloat m_verticalAlignment = VerticalAlignment::Center;
    bool m_awaitsTexture = false;              // and is invisible only for that
    Ref<Texture> m_watchedTexture;             // whose changes of size it follows
    Ref<Texture> m_original;                   // what it was given, while a processed copy shows; or else null
    std::optional<RealFloat> m_shownBlur = 0;  // the GetBlurDiameter of what shows; none when that is to be made anew
};

}
