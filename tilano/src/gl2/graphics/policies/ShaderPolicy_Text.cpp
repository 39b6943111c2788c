/*
 * Draws a text in layers from back to front: shadow, glyphs, underline, strike-through and images.
 * Each layer colours its fragments differently, so DrawLayer stores the layer, gets the matching
 * program variant, sets the uniforms on it and then draws the layer's items. The variant is found
 * from members that Draw and DrawLayer set beforehand, and Compile builds the same variant from
 * the same members. A layer that fails does not stop those after it, but makes Draw return false.
 */
#include "gl2/graphics/policies/ShaderPolicy_Text.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/ProgramLinker.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "scene/TransformNode.h"

namespace morvik::tilano {
namespace {

enum Attribute { kPosition, kColor, kUV };
constexpr std::array kAttributes = {"Position_in_in", "Color_in_in", "UV_in_in"};

// A variant's index is its choices side by side, in these bits.
constexpr size_t kLayerShift = 1;
// Bit 0 is the render order, bits 1 and 2 the layer, 3 and 4 the overlay, 5 the offset and 6 the
// premultiplied image, seven bits for 128 variants. A shadow with the other choices at 0 gives 2 +
// 32 = 34.
constexpr size_t kOverlayShift = 3;
constexpr size_t kOffsetShift = 5;
constexpr size_t kPremultipliedShift = 6;
constexpr size_t kVariantCount = 128;

// Indexed by Layer, so the order must stay glyphs, shadow, images, lines.
constexpr const char* s_renderModeDefine[] = {"#define RENDER_ALPHA_TEXTURE\n", "#define RENDER_SHADOW_TEXTURE\n",
                                              "#define RENDER_COLOR_TEXTURE\n", "#define RENDER_SOLID_COLOR\n"};
// The shader tints straight colours.
constexpr const char* s_premultipliedDefine[] = {
    "",
    "#define texture2D(map, uv) "
    "(texture2D(map, uv) / vec4(vec3(max(texture2D(map, uv).a, 1.0 / 255.0)), 1.0))\n"};
constexpr const char* s_positionOffsetDefine[] = {"#define OFFSET_NONE\n", "#define OFFSET_ENABLE\n"};

// The shadow offset moves x and y only. As main is left open, s_vertexEnding must follow this
// source.
constexpr char s_vertexSource[] = R"(attribute vec3 Position_in_in;
attribute vec4 Color_in_in;
varying vec4 Color_var;
#ifndef RENDER_SOLID_COLOR
attribute vec2 UV_in_in;
varying vec2 UV_var;
#endif
uniform mat4 WorldToView_var;
uniform float ZOffset_var;
#ifdef OFFSET_ENABLE
uniform vec3 ShadowOffset_var;
#endif

void main()
{
#ifdef OFFSET_ENABLE
    vec4 NDCPosition_local = (WorldToView_var * vec4(Position_in_in.x + ShadowOffset_var.x, Position_in_in.y + ShadowOffset_var.y, Position_in_in.z, 1.000000));
#else
    vec4 NDCPosition_local = (WorldToView_var * vec4(Position_in_in, 1.000000));
#endif
    Color_var = Color_in_in;
#ifndef RENDER_SOLID_COLOR
    UV_var = UV_in_in;
#endif
)";

constexpr char s_fragmentDeclarations[] = R"(#ifdef GL_ES
precision mediump float;
#endif

#ifndef RENDER_SOLID_COLOR
varying vec2 UV_var;
#endif
varying vec4 Color_var;
uniform float Opacity_var;
#ifndef OVERLAY_NONE
uniform vec4 ColorOverlay_var;
#endif
#ifdef RENDER_SHADOW_TEXTURE
uniform vec4 ShadowColor_var;
#endif
#ifndef RENDER_SOLID_COLOR
uniform sampler2D DiffuseMap_var;
#endif

)";

// A shadow takes its rgb from ShadowColor_var but its alpha from the vertex colour and the glyph.
// The colours are straight here, so opacity scales alpha alone.
constexpr char s_fragmentSource[] = R"(
void main()
{
#ifdef RENDER_SOLID_COLOR
    vec4 TextColor_local = Color_var;
#else
    vec4 Texture_color = texture2D(DiffuseMap_var, UV_var);

#ifdef RENDER_COLOR_TEXTURE
    vec4 TextColor_local = (Color_var * Texture_color);
#endif
#ifdef RENDER_ALPHA_TEXTURE
    vec4 TextColor_local = vec4(Color_var.rgb, (Color_var.a * Texture_color.a));
#endif
#ifdef RENDER_SHADOW_TEXTURE
    vec4 TextColor_local = vec4(ShadowColor_var.rgb, (Color_var.a * Texture_color.a));
#endif
#endif

#ifdef OVERLAY_NONE

    gl_FragColor = vec4(TextColor_local.rgb, (TextColor_local.a * Opacity_var));

#else

    vec4 ApplyColorOverlay_color = ApplyColorOverlay(ColorOverlay_var, TextColor_local);

    gl_FragColor = vec4(ApplyColorOverlay_color.rgb, (ApplyColorOverlay_color.a * Opacity_var));

#endif
}
)";

// Gives a span of one item, or an empty one for null. The span points at the caller's reference,
// which must therefore outlive it.
std::span<const Ref<RenderItem>> IfAny(const Ref<RenderItem>& item) {
    return {&item, item ? 1u : 0u};
}

}

ShaderPolicy_Text::ShaderPolicy_Text() : ShaderPolicyGL2(kVariantCount, kAttributes.size()) {}

bool ShaderPolicy_Text::Draw(GraphicsDevice& device, TransformNode* node, RenderObject* object) {
    const auto& text = static_cast<TextRenderObjectGL2&>(*object);
    m_renderOrder = text.GetRenderOrder();
    m_overlayType = ConvertToOverlayType(*node);

    bool complete = true;
    const auto draw = [&](Layer layer, Items items) {
        // An empty layer counts as drawn and needs no program.
        complete &= items.empty() || DrawLayer(static_cast<GraphicsDeviceGL2&>(device), *node, text, layer, items);
    };
    // A soft shadow has an item of its own; otherwise the glyphs are drawn a second time, as the
    // shadow.
    if (text.shadow) {
        draw(Shadow, text.softShadowItem ? IfAny(text.softShadowItem) : Items(text.glyphItems));
    }
    draw(Glyphs, text.glyphItems);
    draw(Lines, IfAny(text.underlineItem));
    draw(Lines, IfAny(text.strikeThroughItem));
    for (const Ref<RenderItem>& image : text.imageItems) {
        // Belongs to the variant's index, so it is set for each image before its draw.
        m_hasPremultipliedImage = image->texture && image->texture->IsPremultiplied();
        draw(Images, IfAny(image));
    }
    // Otherwise the next text would draw its shadow, glyphs and lines with the premultiplied
    // variant.
    m_hasPremultipliedImage = false;
    return complete;
}

bool ShaderPolicy_Text::DrawLayer(GraphicsDeviceGL2& device, const TransformNode& node, const TextRenderObject& text,
                                  Layer layer, Items items) {
    m_layer = layer;
    if (!EnsureConfig(device)) {
        return false;
    }
    // GL keeps uniform values per program, and the layer may have switched programs, so they are
    // set again for each layer.
    ConfigMaterial(node, text);
    bool complete = true;
    for (const Ref<RenderItem>& item : items) {
        complete &= DrawItem(device, *item);
    }
    return complete;
}

void ShaderPolicy_Text::ConfigMaterial(const TransformNode& node, const TextRenderObject& text) const {
    ConfigNode(node);
    glUniform1f(GetLocation(Opacity), node.GetOpacity());
    glUniform3f(GetLocation(ShadowOffset), text.shadowOffset.x, text.shadowOffset.y, text.shadowOffset.z);
    SetUniform(ShadowColor, text.shadowColor);
}

size_t ShaderPolicy_Text::GetProgramIndex() const {
    return m_renderOrder | m_layer << kLayerShift | m_overlayType << kOverlayShift |
           HasPositionOffset() << kOffsetShift | m_hasPremultipliedImage << kPremultipliedShift;
}

bool ShaderPolicy_Text::Compile(GLuint program) const {
    const char* renderMode = s_renderModeDefine[m_layer];
    const std::array vertex = {s_positionOffsetDefine[HasPositionOffset()], renderMode,
                               s_renderOrderDefine[m_renderOrder], s_vertexSource, s_vertexEnding};
    // The premultiplied define replaces texture2D and so has to precede the code that samples. It
    // divides rgb by alpha, turning 0.4 at alpha 0.5 into 0.8, and its lower bound of 1/255 avoids
    // a division by zero.
    const std::array fragment = {
        s_overlayDefine[m_overlayType], renderMode,      s_premultipliedDefine[m_hasPremultipliedImage],
        s_fragmentDeclarations,         s_overlaySource, s_fragmentSource};
    return gl::LinkProgram(program, vertex, fragment, kAttributes);
}

void ShaderPolicy_Text::ConfigAttribute(const RenderItem& item) const {
    SetAttribute(kPosition, item.vertexData->positions.data());
    SetAttribute(kColor, item.vertexData->colors.data());
    // Lines are drawn in their vertex colour, and their variant declares no UV attribute.
    if (m_layer != Lines) {
        SetTextureCoordinates(kUV, item);
    }
}

bool ShaderPolicy_Text::ConfigSampler(const TextureGL2* texture) const {
    // Only lines do without a texture; a glyph, shadow or image that lacks one is refused.
    if (!texture) {
        return m_layer == Lines;
    }
    SetSampler(DiffuseMap, 0, texture->GetGLTexture(), *texture);
    return true;
}

}
