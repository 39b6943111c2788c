#pragma once

#include "core/text/NameHash.h"
#include "material/MaterialChoices.h"

#include <cstdint>
#include <string_view>

// The ids of the built-in materials, and the blocks through which nodes, effects and passes give them values.
// A stored material that names its blocks alike is driven alike.

namespace morvik::tilano {

// The name of a block, which stands for the block's id wherever one is asked for.
class BlockName {
public:
    consteval BlockName(const char16_t* text) : m_text(text), m_id(NameHash(std::u16string_view(text))) {}

    constexpr const char16_t* Text() const { return m_text; }
    constexpr operator uint32_t() const { return m_id; }

private:
    const char16_t* m_text;
    uint32_t m_id;
};

// A chooser that turns one stage of a material on or off. A new node has Choice0, whichever of the two that means.
struct MaterialSwitch : BlockName {
    consteval MaterialSwitch(const char16_t* text, ChooserChoices::Enum on) : BlockName(text), on(on) {}

    constexpr ChooserChoices::Enum ChoiceFor(bool enabled) const {
        return enabled == (on == ChooserChoices::Choice0) ? ChooserChoices::Choice0 : ChooserChoices::Choice1;
    }

    ChooserChoices::Enum on;
};

namespace materials {

// In every material library. All but the last run their colour through the standard stages.
inline constexpr uint32_t kTexture = NameHash("Texture");
inline constexpr uint32_t kTextureAntiAliased = NameHash("Texture_AA");
inline constexpr uint32_t kDropShadow = NameHash("DropShadow");
inline constexpr uint32_t kSolid = NameHash("Solid");
inline constexpr uint32_t kSolidAntiAliased = NameHash("Solid_AA");
inline constexpr uint32_t kTextImage = NameHash("TextImage");
inline constexpr uint32_t kText = NameHash("Text");
inline constexpr uint32_t kTextUnderline = NameHash("TextUnderline");
inline constexpr uint32_t kBackFaceLighting = NameHash("BackFaceLighting");

// Added by the graphics device, for its own passes.
inline constexpr uint32_t kMask = NameHash("Mask");
inline constexpr uint32_t kPost = NameHash("Post");
inline constexpr uint32_t kMip = NameHash("MIP");
inline constexpr uint32_t kGaussianBlurMip = NameHash("GaussianBlurMIP");

}

// For MaterialProperty::SetEnabled.
namespace switches {

// On in a new node.
inline constexpr MaterialSwitch kTexture{u"TextureEnabler", ChooserChoices::Choice0};  // off: kDiffuseColor
inline constexpr MaterialSwitch kZOffset{u"ZEnabler", ChooserChoices::Choice0};
inline constexpr MaterialSwitch kLighting{u"LightingEnabler", ChooserChoices::Choice0};
inline constexpr MaterialSwitch kAmbient{u"AmbientEnabler", ChooserChoices::Choice0};
inline constexpr MaterialSwitch kDiffuse{u"DiffuseEnabler", ChooserChoices::Choice0};
inline constexpr MaterialSwitch kSpecular{u"SpecularEnabler", ChooserChoices::Choice0};
inline constexpr MaterialSwitch kShadowMap{u"ShadowMapEnabler", ChooserChoices::Choice0};
inline constexpr MaterialSwitch kOpacity{u"OpacityEnabler", ChooserChoices::Choice0};
inline constexpr MaterialSwitch kHighlight{u"HighlightEnabler", ChooserChoices::Choice0};

// Off in a new node.
inline constexpr MaterialSwitch kColorHSLAdjust{u"ColorHSLAdjustEnabler", ChooserChoices::Choice1};
inline constexpr MaterialSwitch kColorCurve{u"ColorCurveEnabler", ChooserChoices::Choice1};
inline constexpr MaterialSwitch kColorOverlay{u"ColorOverlayEnabler", ChooserChoices::Choice1};
inline constexpr MaterialSwitch kShadowWrite{u"ShadowWriteEnabler", ChooserChoices::Choice1};
inline constexpr MaterialSwitch kAlphaTexture{u"AlphaTextureEnabler", ChooserChoices::Choice1};
inline constexpr MaterialSwitch kBlendColor{u"BlendEnabler", ChooserChoices::Choice1};         // "BackFaceLighting"
inline constexpr MaterialSwitch kUVTransform{u"UVTransformEnabler", ChooserChoices::Choice1};  // "MIP"

// The material property sets these itself.
inline constexpr MaterialSwitch kEdgePremultiply{u"EdgePremultiplyEnabler", ChooserChoices::Choice1};  // "..._AA"
inline constexpr MaterialSwitch kOpacityPremultiply{u"OpacityPremultiplyEnabler", ChooserChoices::Choice1};
inline constexpr MaterialSwitch kLayerBlendPremultiply{u"LayerBlendPremultiplyAlphaEnabler", ChooserChoices::Choice1};
inline constexpr MaterialSwitch kAlphaTexturePremultiply{u"AlphaTexPremultiplyEnabler", ChooserChoices::Choice1};

}

namespace blocks {

// Vertex attributes.
inline constexpr BlockName kPosition = u"Position_in";                // Vector3
inline constexpr BlockName kNormal = u"Normal_in";                    // Vector3
inline constexpr BlockName kUV = u"UV0_in";                           // Vector2
inline constexpr BlockName kAlphaTextureUV = u"AlphaTexture_UV0_in";  // Vector2
inline constexpr BlockName kVertexColor = u"Color_in";                // Color
inline constexpr BlockName kEdges[] = {u"E0", u"E1", u"E2", u"E3"};   // Vector3: a quad's edges as lines in pixels

// Vertex parameters.
inline constexpr BlockName kWorldToView = u"WorldToView";                            // Matrix4
inline constexpr BlockName kShadowMapTransform = u"ShadowMapTransformToLightSpace";  // Matrix4
inline constexpr BlockName kCameraPosition = u"CameraPos";                           // Vector3
inline constexpr BlockName kSingleStepOffset = u"SingleStepOffset";                  // Vector2
inline constexpr BlockName kZOffset = u"ZOffset";                                    // RealFloat

// Fragment parameters: colours.
inline constexpr BlockName kDiffuseColor = u"DiffuseColor";
inline constexpr BlockName kDropShadowColor = u"DropShadowColor";
inline constexpr BlockName kBlendColor = u"BlendColor";
inline constexpr BlockName kColorOverlay = u"ColorOverlay";
inline constexpr BlockName kHighlight = u"Highlight";
inline constexpr BlockName kDiffuseLightColor = u"DiffuseLightColor";
inline constexpr BlockName kAmbientLightColor = u"AmbientLightColor";

// Fragment parameters: reals.
inline constexpr BlockName kOpacity = u"Opacity";
inline constexpr BlockName kDiffuseIntensity = u"DiffuseIntensity";
inline constexpr BlockName kSpecularIntensity = u"SpecularIntensity";
inline constexpr BlockName kShininess = u"Shininess";
inline constexpr BlockName kMetal = u"Metal";
inline constexpr BlockName kShadowDarkness = u"ShadowDarkness";
inline constexpr BlockName kViewportHeight = u"VPHeight";

// Fragment parameters: vectors.
inline constexpr BlockName kLightDirection = u"Light1Position_in";       // Vector3, towards the light
inline constexpr BlockName kColorHSLAdjust = u"ColorHSLAdjust";          // Vector3
inline constexpr BlockName kShadowMapTexelSize = u"ShadowMapTexelSize";  // Vector2

// Texture slots.
inline constexpr BlockName kDiffuseMap = u"DiffuseMap";
inline constexpr BlockName kAlphaMap = u"AlphaMap";
inline constexpr BlockName kAlphaTextureMap = u"AlphaTextureMap";
inline constexpr BlockName kCurveMap = u"CurveMap";
inline constexpr BlockName kShadowMap = u"ShadowMap";
inline constexpr BlockName kDistribution = u"Distribution";
inline constexpr BlockName kColorMap = u"ColorMap";

// Blenders.
inline constexpr BlockName kApplyColorOverlay = u"ApplyColorOverlay";
inline constexpr BlockName kApplyHighlight = u"ApplyHighlight";

}

}
