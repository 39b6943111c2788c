/*
 * Converts the texture reference and vertices of older sprite content into the present material
 * and vertex list. The content version decides which stored form is read, if any.
 * Sprite::InternalLoad calls the texture part before its base class loads and the vertex part
 * afterwards.
 */
#include "drawables/LegacySprite.h"

#include "drawables/SpriteVertexList.h"

#include "material/MaterialProperty.h"
#include "material/blocks/TextureVariableBlock.h"
#include "scene/properties/PrimitiveProperty.h"
#include "scene/properties/PropertyList.h"

namespace morvik::tilano {

namespace {

// The first content versions with each of these.
constexpr uint32_t kVersionWithVertices = 3;
constexpr uint32_t kVersionWithShortVertices = 5;
constexpr uint32_t kVersionWithMaterials = 8;
constexpr uint32_t kVersionWithVertexLists = 14;

// The record's layout must match the stored bytes: 12 + 4 + 8 + 12 = 36, with four bytes that are
// read but not passed on.
struct LegacySpriteVertex {
    Vector3 position;
    RealFloat unused;
    Vector2 uv;
    Vector3 normal;
};
static_assert(sizeof(LegacySpriteVertex) == 36);

struct LegacySpriteVertex2 {
    Vector3 position;
    Vector2 uv;
    Vector3 normal;
};
static_assert(sizeof(LegacySpriteVertex2) == 32);

template <class Record>
void LoadRecords(Deserializer& in, SpriteVertexList& vertices) {
    ListProperty<Record> records;
    // If the records cannot be read or the list cannot be resized, no vertex is set.
    if (!PropertyList::LoadProperty(in, "Vertices", &records) || !vertices.Resize(records.Value().size())) {
        return;
    }
    for (size_t index = 0; const Record& record : records.Value()) {
        vertices.SetAt(index++, record.position, record.uv, record.normal);
    }
}

}

bool LoadLegacySpriteTexture(Deserializer& in, uint32_t version, MaterialProperty& material) {
    if (version >= kVersionWithMaterials) {
        return true;
    }
    PrimitiveProperty<uint32_t> textureId;
    // The result is not checked: without the property the id keeps its default.
    PropertyList::LoadProperty(in, "DiffuseMap", &textureId);

    material.SetMaterial(materials::kTexture);
    // The slot is looked up after the material is set, since it belongs to that material; without
    // it the sprite's load fails.
    const auto* slot = material.GetMaterialBlock<MaterialTextureSlot>(blocks::kDiffuseMap);
    if (!slot) {
        return false;
    }
    slot->GetProperty(material.GetInstanceHandle())->textureId = textureId.Value();
    material.ReloadTexture(blocks::kDiffuseMap);
    return true;
}

void LoadLegacySpriteVertices(Deserializer& in, uint32_t version, SpriteVertexList& vertices) {
    // Versions 3 and 4 hold the 36-byte records, 5 to 13 the 32-byte ones. From 14 on the list is
    // left as it is.
    if (version < kVersionWithVertices) {
        vertices.Clear();
    } else if (version < kVersionWithShortVertices) {
        LoadRecords<LegacySpriteVertex>(in, vertices);
    } else if (version < kVersionWithVertexLists) {
        LoadRecords<LegacySpriteVertex2>(in, vertices);
    }
}

}
