#pragma once

#include "animation/FxMeshAnimation.h"
#include "controls/FxTextureBinding.h"
#include "core/containers/Map.h"
#include "object/FxNodeControl.h"

namespace morvik::fx::controls {

// Java passes these numbers.
struct TextureMaps {
    enum Enum : int32_t { None = -1, Diffuse = 0 };
};

// A control whose node is a mesh instance. It hands out an animation for each of the mesh's free-running tracks and a
// binding for its diffuse texture, and the same one whenever it is asked again. What the node lacks is null.
//
// Any thread may call it, and waits for the render thread.
class FxMesh : public FxType<FxMesh, FxNodeControl> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxMesh, u"morvik::fx::FxMesh"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/controls/FxMesh"> s_javaWrapperClass{};

    static Ref<FxMesh> CreateInstance(FxObject* parent);

    int GetMeshAnimationCount() const;
    Ref<FxMeshAnimation> GetMeshAnimationByIndex(int index);
    // Case counts.
    Ref<FxMeshAnimation> GetMeshAnimationByName(const String& name);

    Ref<FxTextureBinding> GetTextureBindingByType(TextureMaps::Enum type);

    // ---- Under the host lock

    void OnUnload() override;
    void Emit(tilano::MemoryTracer* tracer) override;

protected:
    explicit FxMesh(FxObject* parent = nullptr) : FxType(parent) {}

private:
    template <class Instance>
    Ref<Instance> GetMeshInstance() const {
        return tilano::tilano_cast<Instance>(GetNode());
    }

    Ref<tilano::AsyncAnimTrack> GetTrack(int index) const;
    Ref<FxMeshAnimation> GetAnimationOf(const Ref<tilano::AsyncAnimTrack>& track);
    Ref<FxTextureBinding> BindDiffuseMap() const;

    Ref<FxTextureBinding> m_diffuseBinding;
    Map<const tilano::AsyncAnimTrack*, Ref<FxMeshAnimation>> m_animations;  // each keeps its track alive
};

}
