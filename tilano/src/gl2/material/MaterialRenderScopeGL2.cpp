/*
 * Sets up the GL state for one draw call and takes it down again. The constructor binds the
 * buffers, lets the property prepare its config, asks the material for the program of that config,
 * makes it the device's active one and only then uploads values and sets the blend functions. If
 * no program results, those last two steps are skipped, but the destructor still closes the
 * property and unbinds the buffers.
 */
#include "gl2/material/MaterialRenderScopeGL2.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/buffers/IndexBuffer.h"
#include "gl2/graphics/buffers/VertexBuffer.h"
#include "gl2/material/MaterialGL2.h"
#include "material/MaterialProperty.h"

#include <GLES2/gl2.h>

namespace morvik::tilano {
namespace {

struct ColorFactors {
    GLenum source;
    GLenum destination;
};

// The default case is plain "over" blending. A colour of 0.8 with alpha 0.5 is already 0.4 when
// premultiplied, so it is added as it is; otherwise GL_SRC_ALPHA scales it to 0.4 here.
ColorFactors GetColorFactors(BlendMode::Enum mode, bool premultiplied) {
    switch (mode) {
        case BlendMode::Add:
            return {GL_ONE, GL_ONE};
        case BlendMode::Multiply:
            return {GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA};
        case BlendMode::Screen:
            return {GL_ONE_MINUS_DST_COLOR, GL_ONE};
        case BlendMode::Exclusion:
            return {GL_ONE_MINUS_DST_COLOR, GL_ONE_MINUS_SRC_COLOR};
        default:
            return {GLenum(premultiplied ? GL_ONE : GL_SRC_ALPHA), GL_ONE_MINUS_SRC_ALPHA};
    }
}

}

MaterialRenderScopeGL2::MaterialRenderScopeGL2(GraphicsDeviceGL2& device, MaterialProperty& property,
                                               VertexBuffer* vertices, IndexBuffer* indices)
    : m_device(device), m_property(property), m_vertices(vertices), m_indices(indices) {
    if (m_vertices) {
        m_vertices->Bind();
    }
    if (m_indices) {
        m_indices->Bind();
    }
    // The destructor asks for the mode again to decide on PostRender, so the mode must not change
    // while the scope stands.
    if (property.GetMode() == MaterialPropertyMode::Own) {
        property.PreRender(device);
    } else {
        property.EnsureConfig();
    }

    const auto* material = static_cast<const MaterialGL2*>(property.GetMaterial());
    m_program = material ? material->GetShader(property) : nullptr;
    // Must come before ConfigureShader, because glUniform calls write to the program in use.
    device.SetActiveShader(m_program);
    if (m_program) {
        material->ConfigureShader(property, *m_program);
        SetBlending();
    }
}

MaterialRenderScopeGL2::~MaterialRenderScopeGL2() {
    if (m_property.GetMode() == MaterialPropertyMode::Own) {
        m_property.PostRender(m_device);
    }
    if (m_vertices) {
        m_vertices->Unbind();
    }
    if (m_indices) {
        m_indices->Unbind();
    }
}

void MaterialRenderScopeGL2::SetBlending() const {
    const auto [source, destination] =
        GetColorFactors(m_property.GetBlendMode(), m_property.GetConfig()->IsPremultiplied());
    // Alpha accumulates as coverage in each colour mode: 0.5 drawn over 0.5 gives 0.5 + 0.5 * (1 -
    // 0.5) = 0.75.
    m_device.SetBlendFuncSeparate({source, destination, GL_ONE, GL_ONE_MINUS_SRC_ALPHA});
    m_device.SetBlendEquationSeparate({GL_FUNC_ADD, GL_FUNC_ADD});
}

}
