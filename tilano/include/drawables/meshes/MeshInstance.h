#pragma once

#include "scene/RenderableNode.h"

namespace morvik::tilano {

class MeshBase;

// The faces that are left out. A front face runs clockwise on screen.
struct CullMode {
    enum Enum : uint32_t { None = 0, Front = 1, Back = 2 };
};

// The base of the nodes that draw a shared mesh with their own material, which they do not have at first.
// Their triangles hide each other through the depth buffer.
class MeshInstance : public RenderableNode {
    MORVIK_NODE(MeshInstance, RenderableNode)

public:
    MeshInstance();

    SizeTProperty<int> Size;                  // only stored
    PrimitiveProperty<bool> DepthTest{true};  // false leaves it to the timelines around it

    // Not saved.
    void SetCullMode(CullMode::Enum mode) { m_cullMode = mode; }
    CullMode::Enum GetCullMode() const { return m_cullMode; }

    // Whatever its opacity, so that meshes are drawn in the order of the tree.
    uint32_t GetDrawPasses() const override { return DrawPass::Transparent; }

    void Emit(MemoryTracer* tracer) override;

protected:
    void CopyFrom(const MeshInstance& other);

    void InternalDrawSetup(GraphicsDevice& device, DrawParams& params) override;
    // Null draws nothing.
    void DrawMesh(GraphicsDevice& device, const DrawParams& params, MeshBase* mesh);

private:
    CullMode::Enum m_cullMode = CullMode::Back;
};

}
