#pragma once

#include "scene/RenderableNode.h"
#include "text/SoftShadow.h"
#include "text/glyphs/ListGlyphLayout.h"
#include "text/layout/LayoutParameters.h"
#include "text/rich/RichTextSpan.h"

namespace morvik::tilano {

class RichTextStringPropertyBacking;
class Style;

// A node that shows rich text. It is laid out on the layout thread, and shows what it had until the result arrives.
//
// Only a change of String, Color, Size or the content asks for a layout, with all properties as they are then: set the
// others first, or make all changes between SuspendStringUpdate and ResumeStringUpdate. It must be held by a Ref.
class Text : public RenderableNode {
    MORVIK_NODE(Text, RenderableNode)

    // Its attributes are the font and the colour, its child is the content. The properties below keep their values in
    // it.
    Ref<const RichTextSpan> m_root;
    const Ref<RichTextStringPropertyBacking> m_content;

public:
    // What kinds of things the layout draws.
    struct GlyphTypes {
        bool glyphs = false;  // a soft shadow counts
        bool images = false;
        bool lines = false;
    };

    static constexpr RealFloat kFullShadowOpacity = 255;

    Text();
    ~Text() override;

    StringAnimatedProperty String;       // the content without its styles; setting it drops them
    PrimitiveProperty<int> StringID{0};  // only stored
    BaseAnimatedProperty<morvik::Color> Color;
    BaseAnimatedProperty<SizeF> Size{SizeF{200, 200}};
    PrimitiveProperty<int> HorzAlignment{TextHorzAlignment::Left};
    PrimitiveProperty<int> VertAlignment{TextVertAlignment::Top};
    StringAnimatedProperty FontID;  // of a font that is in the library by then
    RealProperty LineHeight{0};     // pixels or a factor, as LineHeightMode says
    PrimitiveProperty<int> Ellipsis{TextEllipsis::CutCharacter};
    PrimitiveProperty<int> FadingDirection{TextFadingDirection::None};
    RealProperty FadingEdgeStrength{1};
    PrimitiveProperty<bool> Multiline{false};
    PrimitiveProperty<bool> Shadow{false};
    BaseAnimatedProperty<Vector2> ShadowDirection;  // towards the light
    RealAnimatedProperty ShadowDistance{0};
    BaseAnimatedProperty<morvik::Color> ShadowColor{morvik::Color::None};  // its alpha is not used
    RealAnimatedProperty ShadowOpacity{0};                                 // up to kFullShadowOpacity
    PrimitiveProperty<int> StyleID{0};                                     // the style that loading applies
    PrimitiveProperty<int> LabelHeightMode{TextHeightMode::MaxHeight};
    PrimitiveProperty<int> MaxLineCount{0};
    PrimitiveProperty<int> LineHeightMode{TextLineHeightMode::Fixed};
    RealProperty ShadowSoftness{0};  // the blur's radius; 0 for a hard shadow. Takes the place of the base's.
    PrimitiveProperty<bool> EnableBackGround{false};   // whether loading reads the background
    PrimitiveProperty<bool> SingleWordFadeOut{false};  // a single word fades out on one line and does not wrap

    // ---- The content

    // Null when it has none.
    const RichTextRef& GetContent() const { return m_root->GetChild(); }
    bool IsContentEqual(const RichTextRef& content) const { return m_root->ContentEquals(content); }

    // Equal content changes nothing.
    void SetContent(const RichTextRef& content);

    RealFloat GetBaseFontSize() const { return m_root->GetAttributes().m_height; }

    // Whether the text has no word boundary inside it. False when it is empty.
    bool IsOneWordOnly() const;

    // A nine-patch that is drawn behind the text and kept around it. Saved with the node; may be null.
    const Ref<Node>& GetBackground() const { return m_background; }
    void SetBackground(const Ref<Node>& background);

    // ---- Asking for layouts

    // Changes between these two ask for one layout, at the end.
    void SuspendStringUpdate() { m_suspended = true; }
    void ResumeStringUpdate();

    // For the layout worker: makes the request, and takes its result on the render thread.
    void LayoutString();
    void SetLayout(const ListGlyphLayout& layout, const SoftShadow& shadow);

    // Raised on the render thread with the size of each layout that arrives.
    event<void(const SizeF&)> OnLayout;

    // ---- The last layout, in the node's own coordinates

    const SizeF& GetLayoutSize() const { return m_layoutSize; }
    // By its first letter.
    bool IsRightToLeft() const { return m_rightToLeft; }

    // Where the text lies in its node: around the glyphs, their lines, and the shadow as it is now. Empty without
    // glyphs. Whatever hits, culls, frames or covers a text goes by this.
    RectangleF GetRenderRect() const;

    // In the order of their batches.
    const List<GlyphInstance>& GetGlyphs() const { return m_glyphs; }
    const List<GlyphBatch>& GetBatches() const { return m_batches; }
    std::span<const GlyphInstance> GetGlyphs(const GlyphBatch& batch) const;
    GlyphTypes GetGlyphTypes() const;

    // What the vertical alignment adds to every place of the layout.
    Vector2 GetPositionAdjustment() const;
    RealFloat GetFirstLineVerticalAdjustment() const;

    // ---- The shadow

    // The opacity of a soft shadow counts twice: it is fainter than a hard one.
    morvik::Color GetShadowColor() const;
    Vector3 GetShadowOffset() const;
    bool IsShadowSoft() const { return ShadowSoftness.Value() > 0; }

    // Null unless the last layout was made with a softness. The rectangle is without the offset.
    const Ref<Texture>& GetSoftShadowTexture() const { return m_softShadow; }
    const RectangleF& GetShadowRect() const { return m_shadowRect; }

    // ---- Drawing

    // False when one of the built-in materials for text is missing.
    bool InitializeMaterials();

    // Texts with more glyphs than this may be drawn from vertex buffers.
    static constexpr int kNeverUseVBuffers = -1;
    static void SetVBufferThreshold(int glyphCount);
    static int GetVBufferThreshold();

    // The shadow, image or glyph texture whose Texture::GetIdentityHash that is, or null.
    Ref<Texture> FindTargetTexture(uint32_t identityHash) const;

    using RenderableNode::Update;
    void Update(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    void Render(GraphicsDevice& device) override;
    void DrawSetup(GraphicsDevice& device) override;
    uint32_t GetDrawPasses() const override { return DrawPass::Transparent; }
    AABB GetAABounds(const Matrix4& world) const override;
    Vector3 GetBaseSize() const override;
    void SetLayoutSizeOffsetOverride(const Vector3& offset) override;
    bool HasColorAttribute() const override { return true; }
    bool Load(Deserializer& in) override;
    void Emit(MemoryTracer* tracer) override;

protected:
    void CopyFrom(const Text& other);

    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    void InternalSelect(GraphicsDevice& device) override;
    void InternalDrawSetup(GraphicsDevice& device, DrawParams& params) override;
    bool InternalSave(Serializer& out) override;
    bool InternalLoad(Deserializer& in) override;

    // A layout has arrived, and everything above tells of it.
    virtual void PostLayout() {}

    // MaterialInstance draws the glyphs.
    MaterialProperty m_imageMaterial;
    MaterialProperty m_lineMaterial;

private:
    void RegisterProperties();
    void OnStringChanged();
    Ref<Font> FindMainFont() const;
    // Of a font that is not installed, that of the one that is drawn in its place.
    RealFloat GetLineHeightOf(const Font& mainFont) const;
    LayoutParameters GetLayoutParameters() const;
    SizeF GetICULayoutSize() const;
    void CalcTextRenderRect();
    List<Vector3> GetCorners() const;
    void TakeSoftShadow(const SoftShadow& shadow, const Vector2& adjustment);

    void ApplyStyle(const Style& style);
    void ApplyShadowStyle(const Style& style);
    void ApplyFontStyle(const Style& style);
    bool LoadBackground(Deserializer& in);
    void LayoutBackgroundSprite();
    void PlaceBackground();
    void SetUpBackground(GraphicsDevice& device);

    List<GlyphInstance> m_glyphs;
    List<GlyphBatch> m_batches;
    SizeF m_layoutSize;
    bool m_rightToLeft = false;
    RectangleF m_glyphArea;  // with the lines
    Ref<Texture> m_softShadow;
    RectangleF m_shadowRect;
    Ref<Node> m_background;
    bool m_backgroundLives = false;  // the last update fell within its own duration
    bool m_suspended = false;
    bool m_layoutPending = false;
};

}
