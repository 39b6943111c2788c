#pragma once

#include "material/MaterialProperty.h"
#include "material/graph/NamedBlocks.h"

#include <string>

// Materials of a test's own, written with the formulas of material/graph. The engine must be running.

namespace morvik::test {

// An initialised material of that colour, whose attribute "Position_in" is taken as clip coordinates.
Ref<tilano::Material> MakeMaterial(const tilano::MaterialBlockExpression_Vector4& color, uint32_t id = 1);
Ref<tilano::Material> MakeMaterial(const tilano::MaterialBlockExpression_Vector4& position,
                                   const tilano::MaterialBlockExpression_Vector4& color, uint32_t id = 1);

// The bytes of a content file with the material in its root; and the material from those, or null.
std::string MaterialBytes(tilano::Material& material);
Ref<tilano::Material> LoadMaterial(std::string_view bytes);

// Switches off all that is on in a new property of a built-in material, apart from its texture.
void SwitchStandardStagesOff(tilano::MaterialProperty& property);

}
