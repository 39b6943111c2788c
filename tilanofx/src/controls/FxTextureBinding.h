#pragma once

#include "controls/FxStreamingTexture.h"
#include "controls/FxVideoTexture.h"
#include "drawables/meshes/MeshInstance.h"
#include "host/FxType.h"
#include "image/FxImage.h"

namespace morvik::fx {

// What a new image does to the scale of its mesh. Java passes these numbers.
struct MeshScale {
    enum Enum : int32_t {
        Keep = -1,
        Restore = 0,  // undoes what ToImage has done
        ToImage = 1,  // by the image's size over that of the slot's first texture; the depth follows the width
    };
};

// Puts images into one texture slot of a mesh instance. Any thread may call it.
class FxTextureBinding : public FxType<FxTextureBinding, FxBase> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxTextureBinding, u"morvik::fx::FxTextureBinding"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxTextureBinding"> s_javaWrapperClass{};

    // The slot is named by the id of its block in the instance's material.
    static Ref<FxTextureBinding> CreateInstance(const Ref<tilano::MeshInstance>& instance, uint32_t samplerId);

    // Returns at once. Null changes nothing.
    void SetImage(const Ref<FxImage>& image, MeshScale::Enum mode);

    // A slot cannot be turned into a control: both answer null.
    Ref<controls::FxStreamingTexture> ConvertToStreamingTexture() { return nullptr; }
    Ref<controls::FxVideoTexture> ConvertToVideoTexture() { return nullptr; }

protected:
    FxTextureBinding(const Ref<tilano::MeshInstance>& instance, uint32_t samplerId);

private:
    void ScaleToImage(const tilano::Texture& texture);
    void ApplyScale(const Vector3& factors);

    const Ref<tilano::MeshInstance> m_meshInstance;
    const uint32_t m_samplerId;
    const SizeF m_initialSize;  // in pixels; zeros when the slot's texture was missing
    Vector3 m_appliedScale{1, 1, 1};
};

}
