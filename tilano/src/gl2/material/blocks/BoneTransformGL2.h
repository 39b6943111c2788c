#pragma once

#include "gl2/material/blocks/BlockWriterGL2.h"
#include "material/blocks/SelectorBlocks.h"

namespace morvik::tilano {

// Writes the function of the vertex shader that skins one value.
struct BoneTransformVertexShaderFunc {
    // Returns the function's name.
    String Write(ShaderSourceBuilder& vertex, const String& blockName) const;

    bool isPosition;  // or else a direction, which bones turn and do not move
    int influences;
    String boneSpaces;
    String indices;
    String weights;  // empty for a single bone

private:
    void OutputTransform(ShaderSourceBuilder& vertex, int bone) const;
};

// Only positions (Vector4) and directions (Vector3) can be skinned. Other values pass through, as do all without bones.
template <typename T>
void WriteGLSL(const MaterialBlock_BoneTransform<T>& block, BlockWriterGL2& out) {
    const String value = out.Read(block.Value_In);
    const int influences = BoneTransformConfig::Influences(out.GetKey());
    if (influences == 0 || kComponentCount<T> < 3) {
        return out.Yield(value);
    }
    const MaterialInput* weights = block.GetWeights(influences);
    const BoneTransformVertexShaderFunc function{.isPosition = std::is_same_v<T, Vector4>,
                                                 .influences = influences,
                                                 .boneSpaces = out.Read(block.BoneSpaces),
                                                 .indices = out.Read(*block.GetIndices(influences)),
                                                 .weights = weights ? out.Read(*weights) : String()};
    out.Yield(Format(u"%s(%s)", function.Write(out.UnscopedVertex(), block.GetName()), value));
}

}
