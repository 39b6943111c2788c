#pragma once

#include "drawables/meshes/MeshBase.h"

namespace morvik::tilano {

// Whether the GPU should expect the vertices to be rewritten.
struct MeshBufferType {
    enum Enum : uint32_t { Dynamic = 0, Static = 1 };
};

// A mesh without bones. Made by the class name "StaticMesh".
class StaticMesh : public MeshBase {
public:
    StaticMesh() : MeshBase("StaticMesh") {}
    StaticMesh(const StaticMesh& other) : StaticMesh() {
        CopyFrom(other);
        m_bufferType = other.m_bufferType;
    }

    MeshType::Enum GetType() const override { return MeshType::Static; }

    // Counts if it is set before the first draw. It is not saved.
    void SetBufferType(MeshBufferType::Enum type) { m_bufferType = type; }
    MeshBufferType::Enum GetBufferType() const { return m_bufferType; }

    // Call it after a change of the vertex lists, so that the next draw shows it.
    virtual void UpdateVertices() {}

    void Emit(MemoryTracer* tracer) override {
        MeshBase::Emit(tracer);
        tracer->EmitAllocation(sizeof m_bufferType);
    }

private:
    MeshBufferType::Enum m_bufferType = MeshBufferType::Static;
};

}
