/*
 * Makes materials by connecting a position and a colour formula to a new Material, and carries
 * them through content bytes and back. Making and loading both return null on failure, so a caller
 * that gets a material has one whose Init or Load succeeded.
 */
#include "testing/engine/Materials.h"

#include "testing/engine/Content.h"

namespace morvik::test {

using namespace tilano;

Ref<Material> MakeMaterial(const MaterialBlockExpression_Vector4& color, uint32_t id) {
    return MakeMaterial(graph::Homogeneous(graph::PerVertex<Vector3>(blocks::kPosition)), color, id);
}

Ref<Material> MakeMaterial(const MaterialBlockExpression_Vector4& position,
                           const MaterialBlockExpression_Vector4& color, uint32_t id) {
    const auto material = ClassFactory::Instance().Create<Material>(Material::s_ClassNameHash);
    material->ID = id;
    // Both inputs are connected before Init, which is to work on the finished graph.
    material->Position_In.Connect(position);
    material->Color_In.Connect(color);
    return material->Init() ? material : nullptr;
}

std::string MaterialBytes(Material& material) {
    return ContentBytes([&](Serializer& out) { material.Save(out); });
}

Ref<Material> LoadMaterial(std::string_view bytes) {
    const Ref<Deserializer> in = ReadContent(bytes);
    // The reader stands in the root at first. It has to step into the material's element before
    // the object is created and loaded from there.
    if (!in || !in->PushNode("Material")) {
        return nullptr;
    }
    const auto material = in->CreateObject<Material>();
    return material && material->Load(*in) ? material : nullptr;
}

void SwitchStandardStagesOff(MaterialProperty& property) {
    for (const MaterialSwitch& stage :
         {switches::kZOffset, switches::kLighting, switches::kShadowMap, switches::kOpacity, switches::kHighlight}) {
        property.SetEnabled(stage, false);
    }
}

}
