#pragma once

#include "content/ContentFormat.h"
#include "material/MaterialChoices.h"
#include "material/graph/MaterialBlockT.h"

// The blocks by which a node selects its shader variant. What is not selected costs nothing: it is not in the shader.

namespace morvik::tilano {

// Keeps one word for each node, which is also its word in the key of the variant.
class MaterialSelector : public MaterialBlockWithInstance<uint32_t> {
public:
    bool SuppliesBlockConfig() const override { return true; }
    uint32_t GatherBlockConfig(const std::byte* instance) const override { return *GetProperty(instance); }

protected:
    void Select(std::byte* instance, uint32_t word) const;
    bool LoadWord(std::byte* instance, Deserializer& in, Tag tag) const;
};

class MaterialChooser : public MaterialSelector {
public:
    void SetChoice(std::byte* instance, ChooserChoices::Enum choice) const { Select(instance, choice); }

    // Null for a number that is no choice.
    const MaterialInput* GetChosenInput(uint32_t choice) const;

    bool SaveInstance(const std::byte* instance, Serializer& out) const override;
    bool LoadInstance(std::byte* instance, Deserializer& in) const override;

protected:
    uint32_t StartInstance() const override { return ChooserChoices::Choice0; }
    bool UsesInput(const MaterialInput& input, uint32_t key) const override { return &input == GetChosenInput(key); }
};

// Passes one of its two inputs on.
template <typename T>
class MaterialBlock_Chooser : public MaterialBlockT<MaterialBlock_Chooser<T>, MaterialChooser> {
public:
    static constexpr BlockClassName Name() { return {"Chooser", kMaterialTypeWord<T>}; }

    MaterialInputOf<T> Choice0_In{this, "Choice0_In"};
    MaterialInputOf<T> Choice1_In{this, "Choice1_In"};
    MaterialOutputOf<T> Result_Out{this, "Result_Out"};
};

class MaterialBoneSelector : public MaterialSelector {
public:
    void SetConfig(std::byte* instance, BoneTransformConfig::Enum config) const { Select(instance, config); }

    bool SaveInstance(const std::byte* instance, Serializer& out) const override;
    bool LoadInstance(std::byte* instance, Deserializer& in) const override;
};

// Skinning: the sum of a value as each of its vertex's bones moves it, weighted.
template <typename TValueIn>
class MaterialBlock_BoneTransform : public MaterialBlockT<MaterialBlock_BoneTransform<TValueIn>, MaterialBoneSelector> {
public:
    static constexpr BlockClassName Name() { return {"BoneTransform", kMaterialTypeWord<TValueIn>, "TValueIn"}; }

    // The inputs that serve a number of influences. Null where there is none: a single bone has no weight.
    const MaterialInput* GetIndices(int influences) const {
        const MaterialInput* inputs[] = {nullptr, &BoneIndices1, &BoneIndices2, &BoneIndices3, &BoneIndices4};
        return inputs[influences];
    }
    const MaterialInput* GetWeights(int influences) const {
        const MaterialInput* inputs[] = {nullptr, nullptr, &BoneWeights2, &BoneWeights3, &BoneWeights4};
        return inputs[influences];
    }

    MaterialInputOf<TValueIn> Value_In{this, "Value_In"};
    RealMaterialInput BoneIndices1{this, "BoneIndices1"};
    Vector2MaterialInput BoneWeights2{this, "BoneWeights2"};
    Vector2MaterialInput BoneIndices2{this, "BoneIndices2"};
    Vector3MaterialInput BoneWeights3{this, "BoneWeights3"};
    Vector3MaterialInput BoneIndices3{this, "BoneIndices3"};
    Vector4MaterialInput BoneWeights4{this, "BoneWeights4"};
    Vector4MaterialInput BoneIndices4{this, "BoneIndices4"};
    MaterialInputArray<Matrix4> BoneSpaces{this, "BoneSpaces"};
    MaterialOutputOf<TValueIn> Value_Out{this, "Value_Out"};

protected:
    bool UsesInput(const MaterialInput& input, uint32_t key) const override {
        const int influences = BoneTransformConfig::Influences(key);
        return &input == &Value_In || (&input == &BoneSpaces && influences > 0) || &input == GetIndices(influences) ||
               &input == GetWeights(influences);
    }
};

}
