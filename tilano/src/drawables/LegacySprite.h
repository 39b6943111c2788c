#pragma once

#include <cstdint>

// What content of old versions holds in the place of a sprite's material and vertex list.
namespace morvik::tilano {

class Deserializer;
class MaterialProperty;
class SpriteVertexList;

// Both read from the sprite's element, and do nothing for a version that has the present form.
bool LoadLegacySpriteTexture(Deserializer& in, uint32_t version, MaterialProperty& material);
// The oldest versions have no vertices: the list is emptied.
void LoadLegacySpriteVertices(Deserializer& in, uint32_t version, SpriteVertexList& vertices);

}
