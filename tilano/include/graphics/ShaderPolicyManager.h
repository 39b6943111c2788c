#pragma once

#include "core/memory/Ref.h"
#include "graphics/ShaderPolicy.h"

#include <array>

namespace morvik::tilano {

enum class ShaderPolicyType { Mask, Sprite, Text };

// Holds the shader policies, which all nodes share. Those of this class draw nothing. Any thread.
class ShaderPolicyManager : public Referenced {
public:
    ShaderPolicyManager();

    // Made on first use, by the class name "ShaderPolicyManager", and kept until the engine's shutdown.
    static ShaderPolicyManager& Instance();
    static void ReleaseInstance();

    // The setting "EnableMaterialSystem": when it is off, nodes draw through policies.
    static bool IsMaterialSystemEnabled();

    Ref<ShaderPolicy> GetShaderPolicy(ShaderPolicyType type) const { return m_policies[static_cast<size_t>(type)]; }

protected:
    using Policies = std::array<Ref<ShaderPolicy>, 3>;  // in the order of their types

    explicit ShaderPolicyManager(Policies policies) : m_policies(std::move(policies)) {}

private:
    const Policies m_policies;
};

}
