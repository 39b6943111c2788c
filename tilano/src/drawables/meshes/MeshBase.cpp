#include "drawables/meshes/MeshBase.h"

#include "drawables/meshes/SkeletalMesh.h"
#include "drawables/meshes/StaticMesh.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::tilano {

MeshBase::MeshBase(Tag className) : Asset(className) {
    RegisterMeshBaseProperties();
}

void MeshBase::RegisterMeshBaseProperties() {
    m_properties.Register("Vertices", &Vertices);
    m_properties.Register("Normals", &Normals);
    m_properties.Register("TextureCoords", &TextureCoords);
    m_properties.Register("Tangents", &Tangents);
    m_properties.Register("Indices", &Indices);
    m_properties.Register("UVSetCount", &UVSetCount);
}

void MeshBase::CopyFrom(const MeshBase& other) {
    m_properties.CopyValues(other.m_properties);
    m_bounds = other.m_bounds;
}

StaticMesh* MeshBase::GetStaticMesh() {
    return GetType() == MeshType::Static ? static_cast<StaticMesh*>(this) : nullptr;
}

const StaticMesh* MeshBase::GetStaticMesh() const {
    return const_cast<MeshBase*>(this)->GetStaticMesh();
}

SkeletalMesh* MeshBase::GetSkeletalMesh() {
    return GetType() == MeshType::Skeletal ? static_cast<SkeletalMesh*>(this) : nullptr;
}

const SkeletalMesh* MeshBase::GetSkeletalMesh() const {
    return const_cast<MeshBase*>(this)->GetSkeletalMesh();
}

bool MeshBase::FitsVertices(size_t length, uint32_t perVertex) const {
    const uint64_t expected = uint64_t{perVertex} * Vertices.Value().size();
    if (length != expected && length != 0 && !std::exchange(m_warnedOfLength, true)) {
        Debug::Trace(TraceLevel::Warning, "[Mesh] A list of mesh %u does not fit its vertices, and is left out.\n",
                     GetID());
    }
    return length == expected;
}

bool MeshBase::HasValidIndices() const {
    return std::ranges::all_of(Indices.Value(), [this](uint16_t index) { return index < Vertices.Value().size(); });
}

void MeshBase::RecalculateAABounds() {
    m_bounds = AABB::AroundNothing();
    for (const Vector3& vertex : Vertices.Value()) {
        m_bounds.Include(vertex);
    }
}

AABB MeshBase::GetAABounds(const Matrix4& world) const {
    return {world * m_bounds.min, world * m_bounds.max};
}

bool MeshBase::Init() {
    m_initialized = m_initialized || InternalInit();
    return true;
}

void MeshBase::Draw(GraphicsDevice& /*device*/, MaterialProperty& /*material*/, const DrawParams& /*params*/) {
    Init();
}

bool MeshBase::InternalLoad(Deserializer& /*in*/) {
    if (!HasValidIndices()) {
        Debug::Trace(TraceLevel::Error, "[Mesh] Mesh %u has an index beyond its vertices.\n", GetID());
        return false;
    }
    RecalculateAABounds();
    return true;
}

void MeshBase::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"MeshBase");
    tracer->EmitType(MemoryType::Mesh);
    tracer->EmitAllocation(sizeof(MeshBase));
    tracer->EmitListAllocation(Vertices.Value());
    tracer->EmitListAllocation(Normals.Value());
    tracer->EmitListAllocation(TextureCoords.Value());
    tracer->EmitListAllocation(Tangents.Value());
    tracer->EmitListAllocation(Indices.Value());
    Asset::Emit(tracer);
}

}
