// The GL state that the device sets and remembers.

#include "gl2/graphics/GraphicsDeviceGL2.h"

#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/device/Stencil.h"
#include "gl2/graphics/device/StencilMasks.h"
#include "gl2/material/ShaderProgramGL2.h"

namespace morvik::tilano {
namespace {

// Records the value; true when GL must be told.
template <class T>
bool Change(T& record, const T& value) {
    // The exchange stores the new value and hands back the old one for the comparison, so a
    // repeated request costs no GL call. This holds only while GL state is changed together with
    // its record.
    return std::exchange(record, value) != value;
}

void Switch(GLenum capability, bool& record, bool enable) {
    if (Change(record, enable)) {
        enable ? glEnable(capability) : glDisable(capability);
    }
}

void SendBlendFunction(const BlendFuncData& function) {
    glBlendFuncSeparate(function.sourceRGB, function.destinationRGB, function.sourceAlpha, function.destinationAlpha);
}

}

// A new context differs from these records only in what is sent here.
void GraphicsDeviceGL2::InitializeState() {
    m_state = {};
    m_depthTest = false;
    m_depthWrite = false;
    m_stencilWrite = true;
    m_blending = false;

    // GL starts with depth writes on and counterclockwise front faces, so both have to be sent.
    // Its stencil mask starts with all bits set, which m_stencilWrite = true already says.
    glDepthMask(GL_FALSE);
    glFrontFace(GL_CW);
    glClearColor(m_state.clearColor.r, m_state.clearColor.g, m_state.clearColor.b, m_state.clearColor.a);
    SendBlendFunction(m_state.blendFunction);
}

// ---- Clearing

// Only masks use the stencil buffer, most frames have none, and without a GPU a clear touches every pixel.
// Depth and stencil share their words, and to clear half of each takes longer than to clear it all.
void GraphicsDeviceGL2::Clear() {
    // Must be read before Forget, which resets HasStamped. With no mask drawn, a clear mask of
    // colour and stencil shrinks to colour; one that also has depth stays whole.
    const bool sparesStencil = !m_masks->HasStamped() && !(m_clearMask & GL_DEPTH_BUFFER_BIT);
    m_masks->Forget();
    ClearBuffers(sparesStencil ? m_clearMask & ~GL_STENCIL_BUFFER_BIT : m_clearMask, GetClearColor());
}

// Clears all three buffers, whatever m_clearMask says and whether or not a mask was drawn.
void GraphicsDeviceGL2::ForceClear() {
    m_masks->Forget();
    ClearBuffers(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT, GetClearColor());
}

void GraphicsDeviceGL2::ClearBuffers(GLbitfield buffers, const Color& color) {
    SetStencilTestEnabled(false);
    // A scissor rectangle would confine glClear to its inside. Neither this switch nor the stencil
    // test is turned back on here, so StencilMasks enables its test after clearing.
    Switch(GL_SCISSOR_TEST, m_state.scissorTest, false);
    if ((buffers & GL_COLOR_BUFFER_BIT) && Change(m_state.clearColor, color)) {
        glClearColor(color.r, color.g, color.b, color.a);
    }

    // GL clears only what may be written.
    const bool depthIsMasked = (buffers & GL_DEPTH_BUFFER_BIT) && !m_depthWrite;
    const bool wroteStencil = m_stencilWrite;
    // Sent past m_depthWrite, which keeps the wanted state while GL briefly differs from it. The
    // second glDepthMask brings the two together again.
    if (depthIsMasked) {
        glDepthMask(GL_TRUE);
    }
    // The stencil mask goes through its record instead, so the old value is saved first and put
    // back after the clear.
    SetStencilWriteEnabled(true);
    glClear(buffers);
    SetStencilWriteEnabled(wroteStencil);
    if (depthIsMasked) {
        glDepthMask(GL_FALSE);
    }
}

// ---- Which pixels a draw reaches

void GraphicsDeviceGL2::ApplyViewport(const RectangleI& viewport) {
    glViewport(viewport.left, viewport.top, viewport.Width(), viewport.Height());
    SetViewport(viewport);
}

bool GraphicsDeviceGL2::SetScissorEnabled(bool enable) {
    return gl::Succeeds([&] { Switch(GL_SCISSOR_TEST, m_state.scissorTest, enable); });
}

bool GraphicsDeviceGL2::SetScissorRect(const RectangleI& rectangle) {
    return gl::Succeeds([&] { glScissor(rectangle.left, rectangle.bottom, rectangle.Width(), rectangle.Height()); });
}

// Outside RenderMode::Render the request is dropped, not kept for later: after a return to that
// mode it has to be made again.
void GraphicsDeviceGL2::SetDepthTestEnabled(bool enable) {
    if (GetRenderMode() == RenderMode::Render) {
        Switch(GL_DEPTH_TEST, m_depthTest, enable && GetUseDepthBuffer());
    }
}

void GraphicsDeviceGL2::SetStencilTestEnabled(bool enable) {
    Switch(GL_STENCIL_TEST, m_state.stencilTest, enable);
}

// ---- What it writes there

void GraphicsDeviceGL2::SetDepthWriteEnabled(bool enable) {
    if (GetRenderMode() == RenderMode::Render && Change(m_depthWrite, enable && GetUseDepthBuffer())) {
        // Sends the record and not the argument, since a request to enable is recorded as false
        // when the depth buffer is unused.
        glDepthMask(m_depthWrite);
    }
}

// Skips the checks of render mode and GetUseDepthBuffer that the two setters make, so depth works
// here even where they would ignore or refuse the request.
void GraphicsDeviceGL2::EnableDepthOfTarget() {
    Switch(GL_DEPTH_TEST, m_depthTest, true);
    if (Change(m_depthWrite, true)) {
        glDepthMask(GL_TRUE);
    }
}

void GraphicsDeviceGL2::SetStencilWriteEnabled(bool enable) {
    if (Change(m_stencilWrite, enable)) {
        glStencilMask(enable ? kAllStencilBits : 0);
    }
}

void GraphicsDeviceGL2::SetColorWriteEnabled(bool enable) {
    // While a shadow map goes into a depth texture, colour stays masked even if a caller asks for
    // it. StencilMasks, for one, asks for colour after each stamping.
    const bool depthOnly = GetRenderMode() == RenderMode::ShadowMap && SupportsDepthTexture();
    if (const bool write = enable && !depthOnly; Change(m_state.colorWrite, write)) {
        glColorMask(write, write, write, write);
    }
}

void GraphicsDeviceGL2::SetRenderMode() {
    // The base class goes first, because SetColorWriteEnabled decides by the render mode in force.
    GraphicsDevice::SetRenderMode();
    SetColorWriteEnabled(true);
}

void GraphicsDeviceGL2::SetShadowMapMode() {
    GraphicsDevice::SetShadowMapMode();
    SetColorWriteEnabled(!SupportsDepthTexture());
}

void GraphicsDeviceGL2::SetBlendingEnabled(bool enable) {
    Switch(GL_BLEND, m_blending, enable);
}

void GraphicsDeviceGL2::SetBlendFuncSeparate(const BlendFuncData& function) {
    if (Change(m_state.blendFunction, function)) {
        SendBlendFunction(function);
    }
}

void GraphicsDeviceGL2::SetBlendEquationSeparate(const BlendEquationData& equation) {
    if (equation.rgb != m_state.blendEquation.rgb) {
        m_state.blendEquation = equation;
        glBlendEquationSeparate(equation.rgb, equation.alpha);
    }
}

// ---- The current program

void GraphicsDeviceGL2::SetActiveShader(ShaderProgramGL2* program) {
    if (program == m_activeShader) {
        return;
    }
    // The old program is unbound before the new one is bound. With null nothing takes its place,
    // and SetActiveShaderProgram uses that to make way for a bare GL program.
    if (m_activeShader) {
        m_activeShader->Unbind();
    }
    m_activeShader = program;
    if (program) {
        program->Bind();
        // Binding made the recorded number stale. After program 7, a material's shader and 7
        // again, the record holds 0, so the last request differs and glUseProgram is called.
        m_state.policyProgram = 0;
    }
}

void GraphicsDeviceGL2::SetActiveShaderProgram(GLuint program) {
    if (Change(m_state.policyProgram, program)) {
        // The shader object has to be unbound before glUseProgram, or its Unbind would run with
        // the new program already current. Passing null leaves policyProgram as just recorded.
        SetActiveShader(nullptr);
        glUseProgram(program);
    }
}

}
