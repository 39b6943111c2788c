#pragma once

#include "material/MaterialChoices.h"
#include "material/graph/MaterialBlockT.h"

// The blocks that sample, blend and adjust colours.

namespace morvik::tilano {

// One node's values for a blender.
struct BlenderValue {
    BlenderAlgorithm::Enum algorithm = BlenderAlgorithm::Atop;

    // Whether B carries its alpha. It follows from the node's variant, so it is neither compared nor saved.
    bool premultiplied = false;

    bool operator==(const BlenderValue& other) const { return algorithm == other.algorithm; }

    // As a word of a variant's key, and back.
    uint32_t ToKey() const;
    static BlenderValue FromKey(uint32_t key);
};

// Lays colour A over colour B, in a way that each node chooses.
class MaterialBlock_Blender : public MaterialBlockT<MaterialBlock_Blender, MaterialBlockWithInstance<BlenderValue>> {
public:
    static constexpr BlockClassName Name() { return {"Blender"}; }

    void SetAlgorithm(std::byte* instance, BlenderAlgorithm::Enum algorithm) const;
    void SetPremultiplied(std::byte* instance, bool premultiplied) const;

    void CloneInstance(std::byte* unconstructed, const std::byte* source) const override;
    void CopyInstance(std::byte* target, const std::byte* source) const override;
    bool SaveInstance(const std::byte* instance, Serializer& out) const override;
    bool LoadInstance(std::byte* instance, Deserializer& in) const override;
    bool SuppliesBlockConfig() const override { return true; }
    uint32_t GatherBlockConfig(const std::byte* instance) const override { return GetProperty(instance)->ToKey(); }

    Vector4MaterialInput A_In{this, "A_In"};
    Vector4MaterialInput B_In{this, "B_In"};
    Vector4MaterialOutput Color_Out{this, "Color_Out"};
};

// Turns the hue by Adjust.x, in whole turns, and scales saturation and lightness by 1 + Adjust.y and 1 + Adjust.z.
class MaterialBlock_HSL : public MaterialBlockT<MaterialBlock_HSL> {
public:
    static constexpr BlockClassName Name() { return {"HSL"}; }

    Vector3MaterialInput Adjust_In{this, "Adjust_In"};
    Vector4MaterialInput Color_In{this, "Color_In"};
    Vector4MaterialOutput Color_Out{this, "Color_Out"};
};

// The colour of a slot's texture at a coordinate.
class MaterialBlock_Texture : public MaterialBlockT<MaterialBlock_Texture> {
public:
    static constexpr BlockClassName Name() { return {"Texture"}; }

    SamplerMaterialInput Sampler_In{this, "Sampler_In"};
    Vector2MaterialInput UV_In{this, "UV_In"};
    Vector4MaterialOutput Color_Out{this, "Color_Out"};
};

struct ShadowAlgorithm {
    enum Enum : uint32_t { OneTap = 1, FourTaps = 2 };
};

// How much of a light reaches the fragment: from the darkness in full shadow up to 1.
class MaterialBlock_ShadowMap : public MaterialBlockT<MaterialBlock_ShadowMap> {
public:
    static constexpr BlockClassName Name() { return {"ShadowMap"}; }

    bool operator==(const MaterialBlock& other) const override;
    bool Save(Serializer& out) const override;
    bool Load(Deserializer& in) override;
    bool SuppliesBlockConfig() const override { return true; }
    uint32_t GatherBlockConfig(const std::byte* instance) const override;

    ShadowAlgorithm::Enum Algorithm = ShadowAlgorithm::FourTaps;

    SamplerMaterialInput ShadowMap_In{this, "ShadowMap_In"};
    Vector4MaterialInput ShadowMapCoord_In{this, "ShadowMapCoord_In"};
    RealMaterialInput ShadowDarkness_In{this, "ShadowDarkness_In"};
    Vector2MaterialInput ShadowMapTexelSize_In{this, "ShadowMapTexelSize_In"};
    RealMaterialOutput ShadowIntensity_Out{this, "ShadowIntensity_Out"};
};

}
