#pragma once

#include "drawables/ScaleType.h"
#include "object/ControlAttributes.h"

// What a scene file says about how a control's picture lies in its sprite.
namespace morvik::fx::controls {

inline constexpr String kScaleType = u"Scale Type";
inline constexpr String kVertical = u"Vertical";  // counts from 1

// Each stays as it is unless the attributes name it.
void LoadPictureFit(const ControlAttributes& attributes, tilano::ScaleType::Enum& scaleType, RealFloat& horizontal,
                    RealFloat& vertical);

}
