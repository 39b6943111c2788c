/*
 * Replaces the texture in one slot of a mesh instance and can resize the mesh to match. The
 * constructor records the size of the slot's first texture, and each change runs later under the
 * host lock. The scale factors applied last are remembered, so a new image replaces their effect
 * and does not add to it.
 */
#include "controls/FxTextureBinding.h"

#include "object/TypeRegistry.h"
#include "scene/Dirty.h"

namespace morvik::fx {

using namespace tilano;

namespace {

const TypeRegistration<FxTextureBinding> registration;

SizeF SizeOf(const Texture* texture) {
    return texture ? ToSizeF(texture->GetDimensions()) : SizeF();
}

bool HasArea(const SizeF& size) {
    return size.width > 0 && size.height > 0;
}

}

Ref<FxTextureBinding> FxTextureBinding::CreateInstance(const Ref<MeshInstance>& instance, uint32_t samplerId) {
    const AutoHostLock lock;
    return MakeRef<NativeWeakIdReferenced<FxTextureBinding>>(instance, samplerId);
}

FxTextureBinding::FxTextureBinding(const Ref<MeshInstance>& instance, uint32_t samplerId)
    : m_meshInstance(instance),
      m_samplerId(samplerId),
      m_initialSize(SizeOf(instance->MaterialInstance.GetTexture(samplerId))) {}

void FxTextureBinding::SetImage(const Ref<FxImage>& image, MeshScale::Enum mode) {
    if (!image || !image->GetTexture()) {
        return;
    }
    Post(Rule::HostLock, Ref(this), [this, image, mode] {
        // Keep matches neither branch, so the mesh retains its scale and the remembered factors
        // stay valid for a later Restore.
        if (mode == MeshScale::Restore) {
            ApplyScale({1, 1, 1});
        } else if (mode == MeshScale::ToImage) {
            ScaleToImage(*image->GetTexture());
        }
        m_meshInstance->MaterialInstance.SetTexture(m_samplerId, image->GetTexture());
        Dirty::SetDirty();
    });
}

// A factor of zero or infinity could never be undone.
void FxTextureBinding::ScaleToImage(const Texture& texture) {
    const SizeF size = SizeOf(&texture);
    if (HasArea(size) && HasArea(m_initialSize)) {
        const RealFloat widthFactor = size.width / m_initialSize.width;
        ApplyScale({widthFactor, size.height / m_initialSize.height, widthFactor});
    }
}

// In the place of the factors that were applied last.
void FxTextureBinding::ApplyScale(const Vector3& factors) {
    const Vector3 old = std::exchange(m_appliedScale, factors);
    const Vector3 scale = m_meshInstance->Scale.Value();
    // Only the share of the old factors is divided out, so scaling from elsewhere survives. With a
    // first texture of 100 x 50, an image of 200 x 200 turns a scale of 1, 1, 1 into 2, 4, 2, and
    // Restore divides it back.
    m_meshInstance->Scale = {scale.x * factors.x / old.x, scale.y * factors.y / old.y, scale.z * factors.z / old.z};
}

}
