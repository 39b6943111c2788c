#pragma once

#include "content/Library.h"
#include "material/Material.h"

namespace morvik::tilano {

// The materials by their ids: those from content files, and the built-in ones, which are never cleared or collected.
// Adding a material with preparation initialises it.
class MaterialLibrary : public Library<Material> {
public:
    MaterialLibrary() : Library("MaterialLibrary") {}

    // Builds the materials that sprites, text and meshes draw with; a second call does nothing.
    // Their blocks come from the class registry, so the back end must have registered its classes.
    void InitializeDefaultMaterials();

    // Makes a built-in material of two outputs. Null when the id is taken or the graph is incomplete.
    Ref<Material> AddBuiltIn(uint32_t id, Vector4MaterialOutput& position, Vector4MaterialOutput& color);

    // The same for a colour that runs through the standard stages: adjustment, curves, lighting, overlay, shadow,
    // opacity, highlight and alpha texture. The second first softens the edges of a quad.
    Ref<Material> CreateMaterialWithStandardLighting(uint32_t id, Vector4MaterialOutput& color);
    Ref<Material> CreateMaterialWithStandardLightingAntiAliased(uint32_t id, Vector4MaterialOutput& color);

    void Emit(MemoryTracer* tracer) override;

protected:
    bool PrepareEntry(Material& material) override { return material.Init(); }
    bool IsPermanent(const Material& material) const override { return material.IsBuiltIn(); }

private:
    void CreateSpriteMaterials();
    void CreateTextMaterials();
    void CreateBackFaceLightingMaterial();

    bool m_defaultsInitialized = false;
};

}
