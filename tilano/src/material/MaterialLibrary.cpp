/*
 * Builds the built-in materials out of graph expressions and registers them under fixed ids.
 * InitializeDefaultMaterials runs the builders once. Each builder composes a colour, most send it
 * through the standard lighting helpers, and AddBuiltIn connects the result to a new material and
 * adds it to the library. The graph is merely connected here; copying it is the work of
 * Material::Init.
 */
#include "material/MaterialLibrary.h"

#include "material/StandardStages.h"

namespace morvik::tilano {
namespace {

using namespace graph;

Ref<MaterialTextureSlot> PersistentDiffuseMap() {
    // A property writes the values of persistent blocks alone, so without this the chosen texture
    // would not be saved.
    const auto slot = TextureSlot(blocks::kDiffuseMap);
    slot->SetPersistent(true);
    return slot;
}

}

void MaterialLibrary::InitializeDefaultMaterials() {
    // The flag is set before the work begins, so a second call does nothing.
    if (std::exchange(m_defaultsInitialized, true)) {
        return;
    }
    CreateSpriteMaterials();
    CreateTextMaterials();
    CreateBackFaceLightingMaterial();
}

Ref<Material> MaterialLibrary::AddBuiltIn(uint32_t id, Vector4MaterialOutput& position, Vector4MaterialOutput& color) {
    const auto material = ClassFactory::Instance().Create<Material>(Material::s_ClassNameHash);
    material->ID = id;
    material->SetBuiltIn();
    material->Position_In.Connect(position);
    material->Color_In.Connect(color);
    // The caller gets null if the library does not accept the material.
    return Add(material, true) ? material : nullptr;
}

Ref<Material> MaterialLibrary::CreateMaterialWithStandardLighting(uint32_t id, Vector4MaterialOutput& color) {
    // The position and the lighting are taken from the same surface, so the two halves of the
    // graph share its blocks.
    const Surface surface;
    return AddBuiltIn(id, surface.clipPosition, StandardColor(surface, color));
}

Ref<Material> MaterialLibrary::CreateMaterialWithStandardLightingAntiAliased(uint32_t id,
                                                                             Vector4MaterialOutput& color) {
    return CreateMaterialWithStandardLighting(id, AntiAliased(color));
}

void MaterialLibrary::CreateSpriteMaterials() {
    const auto diffuseMap = PersistentDiffuseMap();
    const Vector2Expression transformedUV = diffuseMap->TransformUV(PerVertex<Vector2>(blocks::kUV));
    const auto textured = TextureOrColor(*diffuseMap, Interpolated(u"UV", transformedUV));
    // The same expression can feed several materials, because each clones the blocks it reaches.
    CreateMaterialWithStandardLighting(materials::kTexture, textured);
    CreateMaterialWithStandardLightingAntiAliased(materials::kTextureAntiAliased, textured);

    const auto shadow = Persistent(FragmentUniform<Color>(blocks::kDropShadowColor));
    const auto shape = Sample(u"DropShadowAlphaTexture", *PersistentDiffuseMap(), InterpolatedUV());
    // The texture gives only the shape: a shadow alpha of 0.5 over a texel alpha of 0.5 becomes
    // 0.25, while the colour comes from the uniform and is not multiplied by alpha.
    const auto cast = Join(shadow.rgb(), shadow.a() * shape.a());
    CreateMaterialWithStandardLighting(materials::kDropShadow, OfStraightColor(cast));

    const auto solid = FragmentUniform<Color>(blocks::kDiffuseColor);
    CreateMaterialWithStandardLighting(materials::kSolid, solid);
    CreateMaterialWithStandardLightingAntiAliased(materials::kSolidAntiAliased, solid);
}

void MaterialLibrary::CreateTextMaterials() {
    const auto color = Interpolated(u"Color", PerVertex<Color>(blocks::kVertexColor));

    const auto image = Sample(u"Texture", *TextureSlot(blocks::kDiffuseMap), InterpolatedUV());
    // All four components are multiplied, so a white, opaque vertex colour leaves the image as it
    // is.
    const auto tinted = (image * color).AsFragmentLocalVariable(u"TextColor");
    CreateMaterialWithStandardLighting(materials::kTextImage, OfStraightColor(tinted));

    // This slot is looked up for coverage, so a premultiplied glyph texture does not make the
    // variant count as premultiplied.
    const auto glyph = Sample(u"Alpha", *TextureSlot(blocks::kAlphaMap), InterpolatedUV());
    const auto text = Join(color.rgb(), color.a() * glyph.a());
    CreateMaterialWithStandardLighting(materials::kText, text.AsFragmentLocalVariable(u"TextColor"));

    CreateMaterialWithStandardLighting(materials::kTextUnderline, color);
}

void MaterialLibrary::CreateBackFaceLightingMaterial() {
    const Surface surface;
    const auto color = TextureOrColor(*TextureSlot(blocks::kDiffuseMap), InterpolatedUV());
    // Goes to AddBuiltIn directly, because the back face colour takes the place of the standard
    // lighting.
    AddBuiltIn(materials::kBackFaceLighting, surface.clipPosition, BackFaceColor(surface, color));
}

void MaterialLibrary::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"MaterialLibrary");
    // Held for the whole loop, so the collection cannot change while it is walked.
    const AutoLock lock(GetLock());
    for (const Ref<Material>& material : GetCollection()) {
        tracer->EmitObject(material.get());
    }
}

}
