#pragma once

#include "gl2/graphics/policies/ShaderPolicy_Mask.h"
#include "gl2/graphics/policies/ShaderPolicy_Sprite.h"
#include "gl2/graphics/policies/ShaderPolicy_Text.h"
#include "graphics/ShaderPolicyManager.h"

namespace morvik::tilano {

// Hands out the policies that draw with GLES2. Making it calls no GL.
class ShaderPolicyManagerGL2 final : public ShaderPolicyManager {
public:
    ShaderPolicyManagerGL2()
        : ShaderPolicyManager(
              {MakeRef<ShaderPolicy_Mask>(), MakeRef<ShaderPolicy_Sprite>(), MakeRef<ShaderPolicy_Text>()}) {}
};

}
