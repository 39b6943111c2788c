#pragma once

#include "core/math/Color.h"
#include "core/math/Matrix4.h"
#include "core/math/Vector2.h"
#include "gl2/graphics/GLName.h"
#include "graphics/ShaderPolicy.h"

#include <array>
#include <vector>

namespace morvik::tilano {

class GraphicsDeviceGL2;
class TextureGL2;
struct RenderItem;

// What the GLES2 policies share. A policy has one pair of shaders; each set of #define lines in front of them makes a
// variant, which is compiled when it is first drawn with, and again in a new context.
class ShaderPolicyGL2 : public ShaderPolicy {
public:
    struct OverlayType {
        enum Enum { None, Multiply, Normal, Highlight };
    };

    static OverlayType::Enum ConvertToOverlayType(const TransformNode& node);

protected:
    // Of all policies. Setting one that the variant lacks does nothing.
    enum Uniform {
        WorldToView,
        ZOffset,
        Opacity,
        ColorOverlay,
        DiffuseColor,
        ShadowOffset,
        ShadowColor,
        DiffuseMap,
        DiffuseMapAlpha,
        kUniformCount,
    };

    static constexpr const char* s_overlayDefine[] = {"#define OVERLAY_NONE\n", "#define OVERLAY_MULTIPLY\n",
                                                      "#define OVERLAY_NORMAL\n", "#define OVERLAY_HIGHLIGHT\n"};
    static constexpr const char* s_renderOrderDefine[] = {"#define BACK_TO_FRONT\n", "#define FRONT_TO_BACK\n"};
    // The rest of a vertex shader's main(): from NDCPosition_local to gl_Position, by the render order.
    static const char s_vertexEnding[];
    // ApplyColorOverlay, for each type but None.
    static const char s_overlaySource[];

    ShaderPolicyGL2(size_t variantCount, size_t attributeCount)
        : m_variants(variantCount), m_attributeCount(attributeCount) {}

    // Both concern the variant that the members select.
    virtual size_t GetProgramIndex() const = 0;
    virtual bool Compile(GLuint program) const = 0;

    // With the variant's program current. ConfigSampler is false when the item lacks a texture that it needs.
    virtual void ConfigAttribute(const RenderItem& item) const = 0;
    virtual bool ConfigSampler(const TextureGL2* texture) const = 0;

    // Makes the selected variant's program current. False when it does not compile; the next call tries again.
    bool EnsureConfig(GraphicsDeviceGL2& device);
    bool DrawItem(GraphicsDeviceGL2& device, const RenderItem& item) const;

    // The node's matrix, depth and overlay colour.
    void ConfigNode(const TransformNode& node) const;
    GLint GetLocation(Uniform uniform) const { return m_variants[GetProgramIndex()].locations[uniform]; }
    void SetUniform(Uniform uniform, const Color& color) const;
    void SetUniform(Uniform uniform, const Matrix4& matrix) const;
    void SetSampler(Uniform sampler, GLint unit, GLuint name, const TextureGL2& texture) const;

    template <class Element>
    static void SetAttribute(GLuint location, const Element* elements) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, sizeof(Element) / sizeof(GLfloat), GL_FLOAT, GL_FALSE, 0, elements);
    }
    // The item's texture coordinates, put through its texture's UV transform: photos may be stored on their side.
    void SetTextureCoordinates(GLuint location, const RenderItem& item) const;

    OverlayType::Enum m_overlayType = OverlayType::None;
    bool m_premultiplied = false;

private:
    struct Variant {
        GLName program;
        std::array<GLint, kUniformCount> locations{};
    };

    bool ConfigShader(GraphicsDeviceGL2& device, const RenderItem& item, const TextureGL2* texture) const;

    std::vector<Variant> m_variants;
    const size_t m_attributeCount;
    mutable std::vector<Vector2> m_transformedUVs;  // of the item that is being drawn
};

}
