/*
 * Makes a texture slot usable by a shader, whatever kind of texture it holds. The texture's traits
 * are folded into a key; WriteGLSL turns that key into a sampling function, and BindToProgram sets
 * the matching samplers at each draw. PreRender compares the key of the built variant with that of
 * the texture now held and reports a change. The code written and the uniforms bound must follow
 * from the same key, which both find in the block's record.
 */
#include "gl2/material/blocks/TextureSlotGL2.h"

#include "core/diagnostics/Trace.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "gl2/material/ShaderProgramGL2.h"

#include <GLES2/gl2ext.h>

namespace morvik::tilano {
namespace {

// Null when the slot is empty. The cast relies on every texture put in a slot being a TextureGL2.
TextureGL2* HeldTexture(const TextureSlotGL2& slot, const std::byte* instance) {
    return static_cast<TextureGL2*>(slot.GetProperty(instance)->texture.get());
}

// An external image is sampled as a whole, whatever its format says.
bool HasAlphaSampler(uint32_t key) {
    return (key & TextureSamplerConfig::SeparateAlpha) && !(key & TextureSamplerConfig::External);
}

}

uint32_t GetTextureSamplerConfig(Texture* texture) {
    if (!texture) {
        return TextureSamplerConfig::NoTexture;
    }
    uint32_t key = 0;
    if (texture->IsPremultiplied()) {
        key |= TextureSamplerConfig::Premultiplied;
    }
    // ETC1 has no alpha channel, so the alpha comes as a second image.
    if (texture->GetTextureFormat() == TextureFormat::ETC1WithAlpha) {
        key |= TextureSamplerConfig::SeparateAlpha;
    }
    const GLenum target = static_cast<TextureGL2*>(texture)->GetGLTextureType();
    if (target == GL_TEXTURE_EXTERNAL_OES) {
        key |= TextureSamplerConfig::External;
    } else if (target != GL_TEXTURE_2D) {
        // Such a target is only traced; the key is then the same as for a 2D texture.
        Debug::Trace(TraceLevel::Error, "Unsupported texture format (%d).\n", target);
    }
    return key;
}

uint32_t TextureSlotGL2::GatherBlockConfig(const std::byte* instance) const {
    const uint32_t key = GetTextureSamplerConfig(HeldTexture(*this, instance));
    const bool divides = (key & TextureSamplerConfig::Premultiplied) && GetProperty(instance)->straightened;
    // The exclusive or swaps one flag for the other: Premultiplied is known to be set here, and
    // GetTextureSamplerConfig never sets Straightened. Other flags stay as they are.
    return divides ? key ^ (TextureSamplerConfig::Premultiplied | TextureSamplerConfig::Straightened) : key;
}

bool TextureSlotGL2::IsPremultiplied(const std::byte* config) const {
    // Answers for the variant's key and not for the texture now held. A slot that divides by alpha
    // counts as not premultiplied.
    return GetConfig(config).key & TextureSamplerConfig::Premultiplied;
}

void TextureSlotGL2::PreRender(std::byte* instance, const std::byte* config) const {
    TextureGL2* texture = HeldTexture(*this, instance);
    if (texture) {
        // This comes first so that the transform and the key below are read from the texture as
        // the call leaves it.
        texture->PreRender();
    }
    SetUVTransform(instance, texture ? texture->GetUVTransform() : nullptr);
    // Without a config there is no variant to compare with. A differing key means that the
    // sampling function written no longer suits the texture.
    if (config && GetConfig(config).key != GatherBlockConfig(instance)) {
        BlockConfigChanged(instance);
    }
}

void TextureSlotGL2::PostRender(std::byte* instance) const {
    if (TextureGL2* texture = HeldTexture(*this, instance)) {
        texture->PostRender();
    }
}

void WriteGLSL(const TextureSlotGL2&, BlockWriterGL2& out) {
    const BlockScopeGL2 fragment = out.Fragment();
    // The uniform keeps the full, prefixed name that the builder returns, since the program is
    // later asked for its location by that name.
    const auto declareSampler = [&](const String& type, const String& name) {
        return UniformGL2(fragment->DeclareGlobalVariable(VariableQualifier::Uniform, type, name));
    };
    auto& record = static_cast<VariableConfigGL2&>(out.GetRecord());
    if (out.GetKey() & TextureSamplerConfig::External) {
        // GLSL ES knows samplerExternalOES only with this extension turned on.
        fragment->DeclareExtension(ExtensionBehavior::Require, u"GL_OES_EGL_image_external");
        record.uniform = declareSampler(u"samplerExternalOES", u"var");
    } else {
        record.uniform = declareSampler(u"sampler2D", u"var");
    }

    std::vector<String> body = {u"vec4 $color = texture2D($var, $uv);"};
    // Holds the expression to return; each step below may wrap it in a further one.
    String result = u"$color";
    if (HasAlphaSampler(out.GetKey())) {
        record.alphaUniform = declareSampler(u"sampler2D", u"alpha_var");
        body.push_back(u"vec4 $alpha = texture2D($alpha_var, $uv);");
        // The second image carries alpha in its red channel and is read at the same coordinates as
        // the colour.
        result = u"vec4($color.rgb, $alpha.r)";
    }
    if (out.GetKey() & TextureSamplerConfig::Straightened) {
        // This follows the alpha step so that it divides by the final alpha: 0.25 at alpha 0.5
        // becomes 0.5. The lower bound of 1/255, the smallest alpha above zero in 8 bits, avoids
        // dividing by zero.
        body.push_back(Format(u"vec4 $premultiplied = %s;", result));
        result = u"vec4($premultiplied.rgb / max($premultiplied.a, 1.0 / 255.0), $premultiplied.a)";
    }
    body.push_back(Format(u"return %s;", result));
    out.Yield(fragment.Function(u"vec4", u"sampleTexture", {{u"vec2", u"uv"}}, body));
}

void BindToProgram(const TextureSlotGL2& block, const std::byte* instance, VariableConfigGL2& record,
                   ShaderProgramGL2& program) {
    const GLint location = record.uniform.LocationIn(program);
    TextureGL2* texture = HeldTexture(block, instance);
    if (!texture) {
        // An empty slot sets texture 0 and stops, as there is no texture to ask for wrap modes or
        // an alpha image.
        program.SetSampler(location, 0, GL_TEXTURE_2D, TextureWrapMode::Clamp, TextureWrapMode::Clamp);
        return;
    }
    const TextureWrapMode wrapS = block.OverrideWrapMode ? block.WrapModeU : texture->GetWrapMode();
    const TextureWrapMode wrapT = block.OverrideWrapMode ? block.WrapModeV : texture->GetWrapMode();
    program.SetSampler(location, texture->GetGLTexture(), texture->GetGLTextureType(), wrapS, wrapT);
    // The record's key decides, not the texture's format, because alphaUniform has a name only if
    // the variant declared it. Both images get the same wrap modes so that colour and alpha stay
    // aligned.
    if (HasAlphaSampler(record.key)) {
        program.SetSampler(record.alphaUniform.LocationIn(program), texture->GetGLTextureAlpha(),
                           texture->GetGLTextureAlphaType(), wrapS, wrapT);
    }
}

}
