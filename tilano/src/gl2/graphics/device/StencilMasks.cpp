/*
 * Clips draws by drawing mask shapes into the stencil buffer and then letting pixels pass only
 * where it equals m_reference. Push stamps just the new mask on top of the others; Pop clears the
 * buffer and stamps the remaining ones from the first. The reference therefore has to survive from
 * one Push to the next and restarts only with a full stamping. State changes that the device
 * records go through its setters, so its records stay right.
 */
#include "gl2/graphics/device/StencilMasks.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/device/Stencil.h"
#include "gl2/material/DrawArrays.h"
#include "graphics/ShaderPolicyManager.h"

namespace morvik::tilano {
namespace {

// A mask counts wherever it lies, whether or not it passes the depth test.
void SetStencil(StencilTest test, GLint reference, GLenum onFail, GLenum onPass) {
    glStencilFunc(GetStencilTest(test), reference, kAllStencilBits);
    glStencilOp(onFail, onPass, onPass);
}

}

bool StencilMasks::Initialize() {
    // Stamp draws with colour writes off, so the white itself does not reach the target.
    return m_material.SetMaterial(materials::kMask) &&
           m_material.SetFragmentParameter(blocks::kDiffuseColor, Color::White);
}

void StencilMasks::Push(Mask& mask, const DrawParams& params) {
    // Matrix and viewport are kept with the mask because Pop has to draw it again without any
    // DrawParams.
    m_applied.push_back({&mask, params.modelViewProjection, params.viewport});
    Stamp(m_applied.size() - 1);
}

void StencilMasks::Pop() {
    if (m_applied.size() > 1) {
        m_applied.pop_back();
        Stamp(0);
    } else {
        // The last mask's values stay in the buffer and m_hasStamped stays true, so the device's
        // next Clear still includes the stencil.
        m_applied.clear();
        m_device.SetStencilTestEnabled(false);
    }
}

void StencilMasks::Forget() {
    m_applied.clear();
    m_hasStamped = false;
}

void StencilMasks::Stamp(size_t first) {
    m_hasStamped = true;
    if (first == 0) {
        m_reference = 1;
        // Filled with 1, everything passes until a mask cuts some of it away. Filled with 0,
        // nothing passes until a shape has written the reference.
        glClearStencil(m_device.IsClippedLater() || m_applied.front().mask->TakesAway() ? m_reference : 0);
        m_device.ClearBuffers(GL_STENCIL_BUFFER_BIT, m_device.GetClearColor());
        // Other clears expect zero, and GL keeps the clear value until it is changed.
        glClearStencil(0);
    }
    const RectangleI viewport = m_device.GetViewport();
    const bool wroteDepth = m_device.IsDepthWriteEnabled();
    // Has to follow ClearBuffers, which turns the test off.
    m_device.SetStencilTestEnabled(true);
    m_device.SetDepthWriteEnabled(false);
    m_device.SetColorWriteEnabled(false);

    for (const AppliedMask& applied : std::span(m_applied).subspan(first)) {
        m_device.ApplyViewport(applied.viewport);
        SetStencilRule(applied.mask->Mode.Value());
        DrawShape(*applied.mask, applied.matrix);
    }

    // From here on draws are tested but leave the stencil values alone, so the next Push can build
    // on them.
    SetStencil(StencilTest::Equal, m_reference, GL_KEEP, GL_KEEP);
    m_device.SetColorWriteEnabled(true);
    m_device.SetDepthWriteEnabled(wroteDepth);
    m_device.ApplyViewport(viewport);
}

void StencilMasks::SetStencilRule(MaskMode::Enum mode) {
    switch (mode) {
        case MaskMode::Intersect:
            // With reference 1, pixels of value 1 inside the shape become 2 and pass the new
            // reference 2. Those outside stay 1 and fail, and a 0 stays 0.
            ++m_reference;
            return SetStencil(StencilTest::NotEqual, 0, GL_KEEP, GetStencilMode(StencilMode::Increment));
        case MaskMode::Difference:
            // Inside the shape this turns visibility round. With reference 2, a 2 becomes 1 and is
            // hidden, while a 0 or 1 is replaced by 2 and shows.
            return SetStencil(StencilTest::Equal, m_reference, GL_REPLACE, GetStencilMode(StencilMode::Decrement));
        case MaskMode::Subtract:
            // Whatever is not yet 0 inside the shape becomes 0, which no reference equals, as that
            // starts at 1.
            return SetStencil(StencilTest::NotEqual, 0, GL_KEEP, GetStencilMode(StencilMode::Zero));
        default:
            // Adds the shape: pixels that already equal the reference keep it, and the others
            // inside are set to it.
            return SetStencil(StencilTest::Equal, m_reference, GL_REPLACE, GL_KEEP);
    }
}

void StencilMasks::DrawShape(const Mask& mask, const Matrix4& matrix) {
    const bool isFan = mask.Type.Value() == MaskType::ConvexPolygon;
    // Once the render object exists, later masks keep to the policy, even if the material system
    // is enabled by then.
    if (!m_renderObject && ShaderPolicyManager::IsMaterialSystemEnabled()) {
        DrawWithMaterial(mask.GetMaskVertices(), isFan, matrix);
    } else {
        DrawWithPolicy(mask.GetMaskVertices(), isFan, matrix);
    }
}

void StencilMasks::DrawWithMaterial(const List<Vector3>& vertices, bool isFan, const Matrix4& matrix) {
    m_material.SetVertexParameter(blocks::kWorldToView, matrix);
    // Only the address of the vertices is passed, so the list must stay unchanged until DrawArrays
    // is done.
    m_material.SetPerVertexAttribute<Vector3>(blocks::kPosition, vertices.data());
    DrawArrays(m_device, m_material, isFan ? GL_TRIANGLE_FAN : GL_TRIANGLES, vertices.size());
}

void StencilMasks::DrawWithPolicy(const List<Vector3>& vertices, bool isFan, const Matrix4& matrix) {
    if (!m_renderObject) {
        m_renderObject = MakeRef<MaskRenderObjectGL2>();
    }
    VertexData& shape = *m_renderObject->item->vertexData;
    shape.positions = vertices;
    shape.primitive = isFan ? PrimitiveType::TriangleFan : PrimitiveType::Triangles;
    m_renderObject->matrix = matrix;
    ShaderPolicyManager::Instance().GetShaderPolicy(ShaderPolicyType::Mask)->Draw(m_device, nullptr, m_renderObject);
}

void StencilMasks::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"StencilMasks");
    tracer->EmitAllocation(sizeof(StencilMasks) + m_applied.capacity() * sizeof(AppliedMask));
    tracer->EmitObject(&m_material);
}

}
