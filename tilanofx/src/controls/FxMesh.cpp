/*
 * Hands out objects for the animations and the diffuse texture of a mesh. They are looked up under
 * the host lock, made when first asked for and then kept, so asking again gives the same object
 * until OnUnload drops them. All lookups start from the current mesh instance and give null or 0
 * without a suitable one.
 */
#include "controls/FxMesh.h"

#include "drawables/meshes/SkeletalMeshInstance.h"
#include "object/TypeRegistry.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

const TypeRegistration<FxMesh> registration;

// What modelling tools call the slot of the diffuse texture. The first that holds one counts.
constexpr uint32_t kDiffuseSlots[] = {NameHash("Map2"), NameHash("map7"), NameHash("DiffuseMap0")};

}

Ref<FxMesh> FxMesh::CreateInstance(FxObject* parent) {
    return CreateControl<FxMesh>(parent);
}

// ---- Animations

int FxMesh::GetMeshAnimationCount() const {
    return CallAndWait(Rule::HostLock, [this] {
        const auto instance = GetMeshInstance<SkeletalMeshInstance>();
        return instance ? static_cast<int>(instance->GetAsyncTrackCount()) : 0;
    });
}

Ref<FxMeshAnimation> FxMesh::GetMeshAnimationByIndex(int index) {
    return CallAndWait(Rule::HostLock, [&] {
        const Ref<AsyncAnimTrack> track = GetTrack(index);
        return track ? GetAnimationOf(track) : nullptr;
    });
}

Ref<FxMeshAnimation> FxMesh::GetMeshAnimationByName(const String& name) {
    return CallAndWait(Rule::HostLock, [&]() -> Ref<FxMeshAnimation> {
        // The count goes through CallAndWait again while this call is already inside one, so the
        // host lock has to allow nesting. If several tracks share the name, the one with the
        // lowest index is returned.
        for (int index = 0; index < GetMeshAnimationCount(); ++index) {
            if (const Ref<AsyncAnimTrack> track = GetTrack(index); track && track->GetName() == name) {
                return GetAnimationOf(track);
            }
        }
        return nullptr;
    });
}

Ref<AsyncAnimTrack> FxMesh::GetTrack(int index) const {
    const auto instance = GetMeshInstance<SkeletalMeshInstance>();
    // Only negative indices are stopped here; one past the end goes on to GetAsyncTrack.
    return instance && index >= 0 ? instance->GetAsyncTrack(index) : nullptr;
}

Ref<FxMeshAnimation> FxMesh::GetAnimationOf(const Ref<AsyncAnimTrack>& track) {
    // Keyed by the address of the track, so a lookup by index and one by name share one animation
    // object.
    if (const Ref<FxMeshAnimation>* known = m_animations.Find(track.get())) {
        return *known;
    }
    const Ref<FxMeshAnimation> animation = FxMeshAnimation::CreateInstance(track);
    m_animations.Add(track.get(), animation);
    animation->EndWith(*this);
    return animation;
}

// ---- Textures

Ref<FxTextureBinding> FxMesh::GetTextureBindingByType(TextureMaps::Enum type) {
    // Other types get their null at once, without waiting for the lock.
    if (type != TextureMaps::Diffuse) {
        return nullptr;
    }
    return CallAndWait(Rule::HostLock, [this] {
        // Only a binding that was found is kept. After a null, the next call searches the slots
        // again and finds a texture that has come since.
        if (!m_diffuseBinding) {
            m_diffuseBinding = BindDiffuseMap();
        }
        return m_diffuseBinding;
    });
}

Ref<FxTextureBinding> FxMesh::BindDiffuseMap() const {
    const auto instance = GetMeshInstance<MeshInstance>();
    for (const uint32_t slot : kDiffuseSlots) {
        if (instance && instance->MaterialInstance.HasTexture(slot)) {
            return FxTextureBinding::CreateInstance(instance, slot);
        }
    }
    return nullptr;
}

void FxMesh::OnUnload() {
    FxNodeControl::OnUnload();
    // Both belong to the mesh instance of the scene that ends; the next request builds them from
    // the instance present then.
    m_diffuseBinding = nullptr;
    m_animations.RemoveAll();
}

void FxMesh::Emit(MemoryTracer* tracer) {
    FxNodeControl::Emit(tracer);
    tracer->EmitAllocation(sizeof(FxMesh) - sizeof(FxNodeControl), MemoryType::Control);
}

}
