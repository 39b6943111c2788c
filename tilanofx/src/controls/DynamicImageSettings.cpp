/*
 * Fills the settings of a dynamic image from the attributes of its scene node. Missing keys never
 * stop the load: each value has a fallback, and the missing shadow values are traced as errors.
 * The shadow's details are read only when the shadow is on.
 */
#include "controls/DynamicImageSettings.h"

#include "controls/PictureFit.h"
#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "object/FxControl.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

bool IsOn(const ControlAttributes& attributes, const String& key) {
    return FindInteger(attributes, key).value_or(0) > 0;
}

void LoadName(const ControlAttributes& attributes, const String& key, String& name) {
    if (const String* text = attributes.Find(key)) {
        name = *text;
    }
}

// Returns the null as well, so that the caller picks the fallback. The trace speaks of a failed
// OnLoad, but loading goes on.
const String* FindOrTrace(const ControlAttributes& attributes, const String& key, const char* complaint) {
    const String* text = attributes.Find(key);
    if (!text) {
        Debug::Trace(TraceLevel::Error, "%s", complaint);
    }
    return text;
}

void LoadShadow(const ControlAttributes& attributes, DynamicImageSettings::Shadow& shadow) {
    shadow.enabled = IsOn(attributes, u"Enable Shadow");
    // The early return leaves the other fields as they were and keeps scenes without a shadow free
    // of complaints about its keys.
    if (!shadow.enabled) {
        return;
    }
    LoadName(attributes, u"Image Stub Shadow Name", shadow.stubName);
    const String* color =
        FindOrTrace(attributes, u"Shadow Color", "[FxDynamicImage] OnLoad failed. Shadow color not found\n");
    const String* opacity =
        FindOrTrace(attributes, u"Shadow Opacity", "[FxDynamicImage] OnLoad failed. Shadow opacity not found\n");
    const String* softness =
        FindOrTrace(attributes, u"Shadow Softness", "[FxDynamicImage] OnLoad failed. Shadow softness not found\n");
    // With the shadow on, a missing colour gives Color::None and not the white that the struct
    // starts with.
    shadow.color = color ? FxControl::ParseColorProperty(*color) : Color::None;
    shadow.opacity = opacity ? static_cast<uint8_t>(SaturatingCast<uint32_t>(opacity->ToReal())) : 0;
    shadow.softness = softness ? softness->ToInteger(/*base=*/0) : 0;
}

}

void DynamicImageSettings::Load(const ControlAttributes& attributes) {
    LoadName(attributes, u"Image Stub Name", stubName);
    // Set anew on each load, so the type from an earlier Load is not the starting point for this
    // one.
    scaleType = ScaleType::Stretch;
    LoadPictureFit(attributes, scaleType, horizontalAlignment, verticalAlignment);
    antialias = AntiAliasSettings::Load(attributes, /*defaultLevel=*/1,
                                        "FxDynamicImage::OnLoad can NOT getFXDYNAMICIMAGE_ANTIALIAS_LEVEL_NAME, "
                                        "m_enableAntialias: %d, m_levelAntialias: %d\n");
    LoadShadow(attributes, shadow);
}

}
