#pragma once

#include "material/BuiltInMaterials.h"
#include "material/Material.h"

// The material that draws a batch of particles from one unchanging buffer of quads: each vertex knows the number of
// its particle, and finds that particle's matrix and colour in two uniform arrays.
namespace morvik::tilano::particles {

// Null when it cannot be initialised.
Ref<Material> CreateMaterial(uint32_t particlesPerDraw);

// Vertex attributes.
inline constexpr BlockName kPosition = u"Position_vtx";            // Vector3
inline constexpr BlockName kUV = u"UV_vtx";                        // Vector2
inline constexpr BlockName kParticleIndex = u"ParticleIndex_vtx";  // RealFloat

// Vertex parameters.
inline constexpr BlockName kLocalToView = u"LocalToView";        // Matrix4, into clip space
inline constexpr BlockName kTransforms = u"ParticleTransforms";  // an array of Matrix4
inline constexpr BlockName kColors = u"ParticleColors";          // an array of Vector4

// Fragment parameters, and the switches that bring them in.
inline constexpr BlockName kGlobalColor = u"GlobalColor";  // Vector4, in the place of kColors
inline constexpr BlockName kTexture = u"Texture";
inline constexpr MaterialSwitch kGlobalColorEnabler{u"GlobalColorEnabler", ChooserChoices::Choice1};
inline constexpr MaterialSwitch kTextureColorEnabler{u"TextureColorEnabler", ChooserChoices::Choice1};

}
