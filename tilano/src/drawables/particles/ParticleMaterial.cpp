/*
 * Builds the particle material as a graph of blocks. The vertex side uses the particle's index to
 * place a corner and to fetch a colour; the fragment side chooses between that colour and a global
 * one, brings in the texture and applies the opacity. The graph is built once, and its switches
 * and parameters steer it from then on.
 */
#include "drawables/particles/ParticleMaterial.h"

#include "material/graph/NamedBlocks.h"

namespace morvik::tilano::particles {

using namespace graph;

namespace {

template <class T>
MaterialBlockExpression<T> ElementOf(BlockName arrayName, uint32_t length, const String& name,
                                     const MaterialBlockExpression_Int& index) {
    const auto array = MaterialBlock_ArrayGlobalVariable<T>::CreateInstance(arrayName.Text());
    array->ProgramType = ShaderProgramType::Vertex;
    // The same number sizes the scratch arrays in StaticInit, so one limit governs both.
    array->ElementCount = length;

    const auto element = MaterialBlock_Index<T>::CreateInstance(name);
    element->Variable_In.Connect(array->Variable_Out);
    element->Index_In.Connect(index);
    return element->Variable_Out;
}

MaterialBlockExpression_Int ParticleIndex() {
    // The attribute is a float, but an array index must be an integer.
    const auto whole = MaterialBlock_FloatToInt::CreateInstance(u"ParticleIndexInt");
    whole->Variable_In.Connect(PerVertex<RealFloat>(kParticleIndex));
    return whole->Variable_Out;
}

}

Ref<Material> CreateMaterial(uint32_t particlesPerDraw) {
    const auto index = ParticleIndex();
    const auto transform = ElementOf<Matrix4>(kTransforms, particlesPerDraw, u"TransformIndex", index);
    const auto placed = Transformed(u"PlacedCorner", transform, Homogeneous(PerVertex<Vector3>(kPosition)));
    const auto position = Transformed(u"ClipPosition", VertexUniform<Matrix4>(kLocalToView), placed);

    // The corners of a quad share one index, so interpolation leaves the colour the same all over
    // it.
    const auto own = Interpolated(u"ColorInterp", ElementOf<Vector4>(kColors, particlesPerDraw, u"ColorIndex", index));
    const auto color = Switch(kGlobalColorEnabler, FragmentUniform<Vector4>(kGlobalColor), own);
    const auto texel =
        Sample(u"TexSampler", *TextureSlot(kTexture), Interpolated(u"UVInterp", PerVertex<Vector2>(kUV)));
    const auto shown = Switch(kTextureColorEnabler, OfStraightColor(texel * color), color);
    // Opacity scales alpha alone: an alpha of 0.5 at an opacity of 0.5 gives 0.25.
    const auto faded = Join(shown.rgb(), shown.a() * FragmentUniform<RealFloat>(blocks::kOpacity));

    const auto material = ClassFactory::Instance().Create<Material>(Material::s_ClassNameHash);
    material->ID = NameHash("Particle");
    material->Position_In.Connect(position);
    material->Color_In.Connect(faded);
    return material->Init() ? material : nullptr;
}

}
