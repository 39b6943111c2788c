/*
 * A text node whose content, colour and font live in one root span, reached through property
 * backings. Changes of text, colour or size ask for a new layout through OnStringChanged. Drawing
 * reads the results: m_glyphs, divided into m_batches, and perhaps a soft shadow. A background
 * node, if there is one, is updated, set up and drawn along with the text.
 */
#include "text/Text.h"

#include "text/TextLayoutWorker.h"
#include "text/node/RootSpanBackings.h"
#include "text/rich/RichTextLayoutRuns.h"

#include "graphics/GraphicsDevice.h"
#include "graphics/ShaderPolicyManager.h"

#include "core/diagnostics/Trace.h"
#include "core/registry/ClassFactory.h"

namespace morvik::tilano {
namespace {

std::atomic<int> s_vBufferThreshold = Text::kNeverUseVBuffers;

}

// The backings refer to the member m_root, not to the span it holds now, so m_root must be
// constructed before they are used. String shares m_content, so that SetContent can hand rich
// content to the same backing.
Text::Text()
    : m_root(MakeRef<RichTextSpan>(RichTextVisualAttributes(), nullptr)),
      m_content(MakeRef<RichTextStringPropertyBacking>(m_root)),
      String(u"", m_content),
      Color(morvik::Color::White, MakeRef<RichTextColorPropertyBacking>(m_root)),
      FontID(u"", MakeRef<RichTextFontFacePropertyBacking>(m_root)) {
    RegisterProperties();
    InitializeMaterials();
    if (!ShaderPolicyManager::IsMaterialSystemEnabled()) {
        m_renderObject = ClassFactory::Instance().Create<TextRenderObject>(NameHash("TextRenderObject"));
        m_shaderPolicy = ShaderPolicyManager::Instance().GetShaderPolicy(ShaderPolicyType::Text);
    }
    TextLayoutWorker::Instance().IncreaseTextNode();
}

Text::~Text() {
    m_glyphs.clear();  // so that the last node's glyphs are free to go
    // Members are destroyed only after this body, which is why the glyphs are cleared by hand
    // before the count goes down.
    TextLayoutWorker::Instance().DecreaseTextNode();
}

void Text::RegisterProperties() {
    m_properties.Register("String", &String);
    m_properties.Register("StringID", &StringID);
    m_properties.Register("Color", &Color);
    m_properties.Register("Size", &Size);
    m_properties.Register("HorzAlignment", &HorzAlignment);
    m_properties.Register("VertAlignment", &VertAlignment);
    m_properties.Register("FontID", &FontID);
    m_properties.Register("LineHeight", &LineHeight);
    m_properties.Register("Ellipsis", &Ellipsis);
    m_properties.Register("FadingDirection", &FadingDirection);
    m_properties.Register("FadingEdgeStrength", &FadingEdgeStrength);
    m_properties.Register("Multiline", &Multiline);
    m_properties.Register("Shadow", &Shadow);
    m_properties.Register("ShadowDirection", &ShadowDirection);
    m_properties.Register("ShadowDistance", &ShadowDistance);
    m_properties.Register("ShadowColor", &ShadowColor);
    m_properties.Register("ShadowOpacity", &ShadowOpacity);
    m_properties.Register("StyleID", &StyleID);
    m_properties.Register("LabelHeightMode", &LabelHeightMode);
    m_properties.Register("MaxLineCount", &MaxLineCount);
    m_properties.Register("LineHeightMode", &LineHeightMode);
    m_properties.Register("ShadowSoftness", &ShadowSoftness);
    m_properties.Register("EnableBackGround", &EnableBackGround);
    m_properties.Register("SingleWordFadeOut", &SingleWordFadeOut);

    // Generic, because the three properties pass values of different types.
    const auto requestLayout = [this](const auto&) { OnStringChanged(); };
    String.GetOnChange().connect(requestLayout);
    Color.GetOnChange().connect(requestLayout);
    Size.GetOnChange().connect(requestLayout);
}

// Stops at the first material that fails, and leaves the later ones unset.
bool Text::InitializeMaterials() {
    return MaterialInstance.SetMaterial(materials::kText) && m_imageMaterial.SetMaterial(materials::kTextImage) &&
           m_lineMaterial.SetMaterial(materials::kTextUnderline);
}

void Text::CopyFrom(const Text& other) {
    // The base copy and SetContent can each change the text, so both run before the resume.
    SuspendStringUpdate();
    RenderableNode::CopyFrom(other);
    // Has to follow the base copy: a string set through the String property becomes plain content
    // and would replace the rich one.
    SetContent(other.GetContent());
    if (other.EnableBackGround.Value() && other.m_background) {
        m_background = other.m_background->CloneRecursive();
    }
    ResumeStringUpdate();
}

void Text::SetContent(const RichTextRef& content) {
    // This is the backing behind String, whose value becomes the plain text of the content.
    m_content->SetContent(content);
}

void Text::SetVBufferThreshold(int glyphCount) {
    Debug::Trace(TraceLevel::Debug, "Text VBuffer Threshold Set to %d\n", glyphCount);
    s_vBufferThreshold = glyphCount;
}

int Text::GetVBufferThreshold() {
    return s_vBufferThreshold;
}

// ---- Size

Vector3 Text::GetBaseSize() const {
    return ScaledSize(Size.Value());
}

// The text is laid out again, not stretched.
void Text::SetLayoutSizeOffsetOverride(const Vector3& offset) {
    TransformNode::SetLayoutSizeOffsetOverride(offset);
    OnStringChanged();
}

// In the node's own space, around the rectangle from the top left. Callers apply the world matrix.
List<Vector3> Text::GetCorners() const {
    const auto [left, top, right, bottom] = GetRenderRect();
    return {{left, top, 0}, {right, top, 0}, {right, bottom, 0}, {left, bottom, 0}};
}

AABB Text::GetAABounds(const Matrix4& world) const {
    // Starts from nothing, so that the origin is not drawn into the box. All four corners count,
    // since a rotation can make any of them the outermost.
    AABB box = AABB::AroundNothing();
    for (const Vector3& corner : GetCorners()) {
        box.Include(world * corner);
    }
    return box;
}

// ---- A frame

void Text::Update(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    RenderableNode::Update(device, dt, time, synchronous);
    if (m_background) {
        // Placed before its own update, which so works with the new place.
        PlaceBackground();
        m_background->Update(device, dt, time, synchronous);
        m_backgroundLives = m_background->InDuration(time);
    }
}

// The culling test comes last, so the matrix and corners are worked out only if rendering is on,
// there is no background and the device culls. Otherwise m_culled is false.
void Text::InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    RenderableNode::InternalUpdate(device, dt, time, synchronous);
    // A background reaches farther than its text.
    m_culled = m_renderEnabled && !m_background && device.IsViewportCullingEnable() &&
               device.IsViewportCulling(GetWorldMatrix(), GetCorners());
    AdjustRenderFlagByCullingState();
}

void Text::Render(GraphicsDevice& device) {
    // Drawn first, so that the text lies on top. In other render modes the node is drawn without
    // it.
    if (m_background && device.GetRenderMode() == RenderMode::Render) {
        m_background->Render(device);
    }
    RenderableNode::Render(device);
}

void Text::InternalSelect(GraphicsDevice& device) {
    SelectArea(device, GetRenderRect());
}

void Text::DrawSetup(GraphicsDevice& device) {
    SetUpBackground(device);
    RenderableNode::DrawSetup(device);
}

void Text::InternalDrawSetup(GraphicsDevice& device, DrawParams& params) {
    RenderableNode::InternalDrawSetup(device, params);  // prepares the glyphs' material
    const GlyphTypes types = GetGlyphTypes();
    if (types.images) {
        ApplyStandardLighting(device, m_imageMaterial);
    }
    if (types.lines) {
        ApplyStandardLighting(device, m_lineMaterial);
    }
}

// ---- What it draws

std::span<const GlyphInstance> Text::GetGlyphs(const GlyphBatch& batch) const {
    // The view is valid only until m_glyphs changes. A batch with first 3 and count 4 covers
    // glyphs 3 to 6.
    return std::span(m_glyphs).subspan(batch.m_first, batch.m_count);
}

Text::GlyphTypes Text::GetGlyphTypes() const {
    // A soft shadow needs the glyph type even when all batches are images.
    GlyphTypes types{.glyphs = m_softShadow != nullptr};
    for (const GlyphBatch& batch : m_batches) {
        // A batch without a font holds images. One whose font is underlined or struck out counts
        // as both glyphs and lines.
        const Font* font = batch.m_font;
        types.glyphs |= font != nullptr;
        types.images |= font == nullptr;
        types.lines |= font && (font->Underline.Value() || font->Strikeout.Value());
    }
    return types;
}

morvik::Color Text::GetShadowColor() const {
    const morvik::Color& color = ShadowColor.Value();
    const RealFloat opacity = ShadowOpacity.Value() / kFullShadowOpacity;
    // The colour's own alpha is not used. At half of the full opacity a hard shadow gets 0.5 and a
    // soft one 0.25; at full opacity both get 1.
    return {color.r, color.g, color.b, IsShadowSoft() ? opacity * opacity : opacity};
}

Vector3 Text::GetShadowOffset() const {
    // The shadow falls away from the light: direction (1, 0) and distance 2 give an offset of (-2,
    // 0, 0).
    const Vector2 towardsLight = ShadowDirection.Value() * ShadowDistance.Value();
    return {-towardsLight.x, -towardsLight.y, 0};
}

// ---- Memory

Ref<Texture> Text::FindTargetTexture(uint32_t identityHash) const {
    // Looks through the soft shadow first, then the images and font textures of the current root
    // span, and returns the first match or null.
    const auto isWanted = [=](const Texture* texture) { return texture && texture->GetIdentityHash() == identityHash; };
    if (isWanted(m_softShadow)) {
        return m_softShadow;
    }
    // Held for the whole loop, so that the runs stay alive while they are searched.
    const Ref<RichTextLayoutRuns> runs = m_root->GetLayoutRuns();
    for (const RichTextLayoutRuns::Run& run : runs->GetRuns()) {
        if (isWanted(run.image)) {
            return run.image;
        }
        if (Ref<Texture> atlas = run.font ? run.font->FindTargetTexture(identityHash) : nullptr) {
            return atlas;
        }
    }
    return nullptr;
}

void Text::Emit(MemoryTracer* tracer) {
    tracer->EmitObject(const_cast<RichTextSpan*>(m_root.get()));
    tracer->EmitAllocation(String.Value());
    tracer->EmitListAllocation(m_glyphs);
    tracer->EmitListAllocation(m_batches);
    if (m_softShadow) {
        // Named before it is emitted, so that the tracer can already see the name.
        m_softShadow->Name = u"Text Soft Shadow";
        tracer->EmitObject(m_softShadow);
    }
    RenderableNode::Emit(tracer);
    tracer->EmitTag(u"Text");
}

}
