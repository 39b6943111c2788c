#pragma once

#include "gl2/material/ShaderSourceBuilder.h"
#include "material/Material.h"

#include <optional>

namespace morvik::tilano {

class IMaterialBlockImplGL2;
class ShaderProgramGL2;

// From the setting "FragmentShaderPrecisionQualifier"; medium unless that says "high" or "low".
PrecisionQualifier::Enum GetFragmentShaderDefaultPrecisionQualitfier();

// A material that turns each of its variants into a GLSL program. Render thread only; see MaterialRenderScopeGL2.
class MaterialGL2 final : public Material {
public:
    struct Sources {
        String vertex;
        String fragment;
        std::vector<ShaderSourceBuilder::Attribute> attributes;
    };

    // Adds the materials of the device's own passes to the current library: "Mask", "Post", "MIP", "GaussianBlurMIP".
    static bool InitializeDefaultMaterials();

    bool Init() override;

    // The program of the property's variant, from the shader library or newly compiled. Null, after a trace, when it
    // cannot be built; the next call tries again.
    ShaderProgramGL2* GetShader(MaterialProperty& property) const;

    // Hands the property's values to that program, which is current.
    void ConfigureShader(MaterialProperty& property, ShaderProgramGL2& program) const;

    // Has the blocks that the variant uses write their GLSL. Nothing, after a trace, when one of them cannot.
    std::optional<Sources> GenerateSources(MaterialConfig& config) const;

private:
    struct NotifiedBlock {
        const MaterialBlock* block;
        const IMaterialBlockImplGL2* impl;
    };

    void InitializeBlocks();
    Ref<ShaderProgramGL2> BuildShader(MaterialConfig& config) const;

    std::vector<NotifiedBlock> m_notifiedBlocks;
};

}
