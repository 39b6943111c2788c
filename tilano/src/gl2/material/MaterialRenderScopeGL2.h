#pragma once

namespace morvik::tilano {

class GraphicsDeviceGL2;
class IndexBuffer;
class MaterialProperty;
class ShaderProgramGL2;
class VertexBuffer;

// Stands around one draw call: binds the buffers and the program of the property's variant, hands over the property's
// values and sets the blend functions. Whether blending is on is the caller's matter. Render thread only.
//
//     if (const MaterialRenderScopeGL2 scope(device, material); scope) {
//         glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
//     }
class MaterialRenderScopeGL2 {
public:
    // Without a vertex buffer the attributes are read from the caller's memory.
    MaterialRenderScopeGL2(GraphicsDeviceGL2& device, MaterialProperty& property, VertexBuffer* vertices = nullptr,
                           IndexBuffer* indices = nullptr);
    ~MaterialRenderScopeGL2();
    MaterialRenderScopeGL2(const MaterialRenderScopeGL2&) = delete;
    MaterialRenderScopeGL2& operator=(const MaterialRenderScopeGL2&) = delete;

    // False, after a trace, when there is no material or its program cannot be built. The caller then draws nothing.
    explicit operator bool() const { return m_program; }

private:
    void SetBlending() const;

    GraphicsDeviceGL2& m_device;
    MaterialProperty& m_property;
    VertexBuffer* m_vertices;
    IndexBuffer* m_indices;
    ShaderProgramGL2* m_program = nullptr;
};

}
