#pragma once

#include "material/graph/NamedBlocks.h"

// The stages of which the built-in materials are made. Each takes the colour so far and gives the colour after it.
// Nearly all hang on a switch, and a stage that is switched off leaves nothing in the shader.

namespace morvik::tilano::graph {

// What a material knows of the vertex that it draws.
struct Surface {
    Surface();

    Vector3Expression position;      // in the vertex stage
    Vector3Expression normal;        // in the fragment stage
    Vector4Expression projected;     // in clip space, with its true depth whatever the z offset
    Vector4Expression clipPosition;  // the material's position root
};

// The texture in kDiffuseMap at these coordinates or, with the texture switched off, kDiffuseColor.
Vector4Expression TextureOrColor(MaterialTextureSlot& diffuseMap, const Vector2Expression& uv);

// Fades the colour out towards the four edges of a quad.
Vector4Expression AntiAliased(const Vector4Expression& color);

Vector4Expression StandardColor(const Surface& surface, const Vector4Expression& color);

// Fewer stages, for the back of a surface.
Vector4Expression BackFaceColor(const Surface& surface, const Vector4Expression& color);

}
