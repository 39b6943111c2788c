/*
 * Draws a sprite with one of 32 variants of a GLES2 program, picked by render order, kind of
 * texture and overlay. Draw first stores these choices in members, and GetProgramIndex, Compile,
 * ConfigAttribute and ConfigSampler all read them from there, so they must be set before
 * EnsureConfig. Uniforms follow once the program is ready, and the item is drawn last.
 * Premultiplied pictures get their opacity and overlay colour in premultiplied form.
 */
#include "gl2/graphics/policies/ShaderPolicy_Sprite.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/ProgramLinker.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "scene/TransformNode.h"

namespace morvik::tilano {
namespace {

enum Attribute { kPosition, kUV };
constexpr std::array kAttributes = {"Position_in_in", "UV_in_in"};

// A variant's index is its choices side by side, in these bits.
constexpr size_t kTextureTypeShift = 1;
// Bit 0 is the render order, bits 1 and 2 the texture type, bits 3 and 4 the overlay. Texture type
// 2 with overlay 1 and order 0 gives 4 + 8 = 12.
constexpr size_t kOverlayShift = 3;
constexpr size_t kVariantCount = 32;

// Indexed by SpriteTextureType, so the order has to follow that enum.
constexpr const char* s_textureTypeDefine[] = {"#define NORMAL_TEXTURE\n", "#define NO_TEXTURE\n",
                                               "#define ETC_TEXTURE\n", "#define OES_TEXTURE\n"};

// The source leaves main open: s_vertexEnding comes after it in Compile and has to finish the
// function.
constexpr char s_vertexSource[] = R"(attribute vec3 Position_in_in;
#ifndef NO_TEXTURE
attribute vec2 UV_in_in;
varying vec2 UV_var;
#endif
uniform mat4 WorldToView_var;
uniform float ZOffset_var;

void main()
{
    vec4 NDCPosition_local = (WorldToView_var * vec4(Position_in_in, 1.000000));
#ifndef NO_TEXTURE
    UV_var = UV_in_in;
#endif
)";

// GLSL wants #extension ahead of all code but preprocessor lines, so in Compile only the defines
// come before this part.
constexpr char s_fragmentDeclarations[] = R"(#ifdef OES_TEXTURE
#extension GL_OES_EGL_image_external : require
#endif

#ifdef GL_ES
precision mediump float;
#endif

#ifndef NO_TEXTURE
varying vec2 UV_var;
#endif
uniform vec4 Opacity_var;
#ifndef OVERLAY_NONE
uniform vec4 ColorOverlay_var;
#endif

#ifdef NO_TEXTURE
uniform vec4 DiffuseColor_var;
#endif
#ifdef ETC_TEXTURE
uniform sampler2D DiffuseMap_var;
uniform sampler2D DiffuseMap_alpha_var;
#endif
#ifdef OES_TEXTURE
uniform samplerExternalOES DiffuseMap_var;
#endif
#ifdef NORMAL_TEXTURE
uniform sampler2D DiffuseMap_var;
#endif

)";

constexpr char s_fragmentSource[] = R"(
#ifdef ETC_TEXTURE
vec4 SampleETCTexture(vec2 DiffuseMap_uv)
{
    vec4 DiffuseMap_color = texture2D(DiffuseMap_var, DiffuseMap_uv);
    vec4 DiffuseMap_alpha = texture2D(DiffuseMap_alpha_var, DiffuseMap_uv);
    return vec4(DiffuseMap_color.rgb, DiffuseMap_alpha.r);
}
#endif

void main()
{
#ifdef NO_TEXTURE
    vec4 Texture_color = DiffuseColor_var;
#endif
#ifdef ETC_TEXTURE
    vec4 Texture_color = SampleETCTexture(UV_var);
#endif
#ifdef OES_TEXTURE
    vec4 Texture_color = texture2D(DiffuseMap_var, UV_var);
#endif
#ifdef NORMAL_TEXTURE
    vec4 Texture_color = texture2D(DiffuseMap_var, UV_var);
#endif

#ifdef OVERLAY_NONE

    gl_FragColor = (Texture_color * Opacity_var);

#else
    vec4 ApplyColorOverlay_color = ApplyColorOverlay(ColorOverlay_var, Texture_color);

    gl_FragColor = (ApplyColorOverlay_color * Opacity_var);

#endif
}
)";

}

ShaderPolicy_Sprite::ShaderPolicy_Sprite() : ShaderPolicyGL2(kVariantCount, kAttributes.size()) {}

bool ShaderPolicy_Sprite::Draw(GraphicsDevice& device, TransformNode* node, RenderObject* object) {
    auto& deviceGL2 = static_cast<GraphicsDeviceGL2&>(device);
    const auto& sprite = static_cast<SpriteRenderObjectGL2&>(*object);
    m_textureType = sprite.GetTextureType();
    m_renderOrder = sprite.GetRenderOrder();
    m_overlayType = ConvertToOverlayType(*node);
    m_premultiplied = sprite.HasPremultiply();
    // Decided before the overlay type is replaced below, as ConfigMaterial must still know that
    // the overlay was a normal one.
    m_overlaysPremultiplied = m_premultiplied && m_overlayType == OverlayType::Normal;
    if (m_overlaysPremultiplied) {
        m_overlayType = OverlayType::Highlight;
    }
    if (!EnsureConfig(deviceGL2)) {
        return false;
    }
    ConfigMaterial(*node, sprite);
    return DrawItem(deviceGL2, *sprite.item);
}

void ShaderPolicy_Sprite::ConfigMaterial(const TransformNode& node, const SpriteRenderObjectGL2& sprite) const {
    const RealFloat opacity = node.GetOpacity();
    // Premultiplied colours fade in all four channels, straight ones in alpha alone. At opacity
    // 0.5 a premultiplied (0.8, 0.4, 0, 0.8) becomes (0.4, 0.2, 0, 0.4).
    const RealFloat brightness = m_premultiplied ? opacity : 1;
    ConfigNode(node);
    // An overlay of (1, 0.5, 0, 0.5) is sent as (0.5, 0.25, 0, 0.5).
    if (m_overlaysPremultiplied) {
        const Color& overlay = node.GetOverlayColor();
        SetUniform(ColorOverlay, Color{overlay.r * overlay.a, overlay.g * overlay.a, overlay.b * overlay.a, overlay.a});
    }
    SetUniform(Opacity, Color{brightness, brightness, brightness, opacity});
    SetUniform(DiffuseColor, sprite.GetSolidColor());
}

size_t ShaderPolicy_Sprite::GetProgramIndex() const {
    return m_renderOrder | m_textureType << kTextureTypeShift | m_overlayType << kOverlayShift;
}

bool ShaderPolicy_Sprite::Compile(GLuint program) const {
    const char* textureType = s_textureTypeDefine[m_textureType];
    const std::array vertex = {textureType, s_renderOrderDefine[m_renderOrder], s_vertexSource, s_vertexEnding};
    const std::array fragment = {s_overlayDefine[m_overlayType], textureType, s_fragmentDeclarations, s_overlaySource,
                                 s_fragmentSource};
    return gl::LinkProgram(program, vertex, fragment, kAttributes);
}

void ShaderPolicy_Sprite::ConfigAttribute(const RenderItem& item) const {
    SetAttribute(kPosition, item.vertexData->positions.data());
    // The variant without a texture declares no UV attribute.
    if (m_textureType != SpriteTextureType::None) {
        SetTextureCoordinates(kUV, item);
    }
}

bool ShaderPolicy_Sprite::ConfigSampler(const TextureGL2* texture) const {
    // Without a texture only the solid colour variant can draw; for the others false reports that
    // there is nothing to sample.
    if (!texture) {
        return m_textureType == SpriteTextureType::None;
    }
    SetSampler(DiffuseMap, 0, texture->GetGLTexture(), *texture);
    // This variant takes its alpha from the red channel of a second texture, on unit 1.
    if (m_textureType == SpriteTextureType::ETC) {
        SetSampler(DiffuseMapAlpha, 1, texture->GetGLTextureAlpha(), *texture);
    }
    return true;
}

}
