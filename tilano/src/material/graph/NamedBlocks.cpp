/*
 * Offers short functions that create the blocks for common steps and connect their inputs. Apart
 * from a texture slot, which is returned as a block, the result is an expression, so calls can be
 * nested and a graph grows from its sources to its result.
 */
#include "material/graph/NamedBlocks.h"

namespace morvik::tilano::graph {

Ref<MaterialTextureSlot> TextureSlot(BlockName name) {
    return MaterialTextureSlot::CreateInstance(name.Text());
}

Vector4Expression Sample(const String& name, MaterialTextureSlot& slot, const Vector2Expression& uv) {
    const auto lookup = MaterialBlock_Texture::CreateInstance(name);
    lookup->Sampler_In.Connect(slot.Variable_Out);
    lookup->UV_In.Connect(uv);
    return lookup->Color_Out;
}

Vector4Expression Blend(BlockName name, const Vector4Expression& layer, const Vector4Expression& backdrop) {
    const auto blender = MaterialBlock_Blender::CreateInstance(name.Text());
    blender->A_In.Connect(layer);
    blender->B_In.Connect(backdrop);
    return blender->Color_Out;
}

Vector4Expression FragmentPosition(const String& name) {
    return MaterialBlock_FragmentPosition::CreateInstance(name)->Value_Out;
}

Vector2Expression InterpolatedUV() {
    return Interpolated(u"UV", PerVertex<Vector2>(blocks::kUV));
}

Vector4Expression Homogeneous(const Vector3Expression& point) {
    // With 1 as the fourth component, the translation of a matrix applies to the point.
    return Join(point, Literal(1.0f));
}

Vector4Expression WorldToView(const Vector3Expression& point) {
    return Transformed(u"WorldToViewXform", VertexUniform<Matrix4>(blocks::kWorldToView), Homogeneous(point));
}

}
