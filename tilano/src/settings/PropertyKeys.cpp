/*
 * Builds the default property document as one string, with one element per key and the built-in
 * default as its text. The C++ type of each default selects the Element overload and so the way
 * the value is written. Keys and values go in without escaping, so they must already be legal XML.
 */
#include "settings/PropertyKeys.h"

#include "core/text/StringEncoded.h"

namespace morvik::tilano {

namespace {

std::string Element(const String& key, const char16_t* text) {
    return Format("<%s>%s</%s>", key, text, key).ToStdString();
}

std::string Element(const String& key, bool value) {
    // The pointer matches the char16_t overload exactly. Without that overload it would convert to
    // bool and this function would call itself without end.
    return Element(key, value ? u"true" : u"false");
}

std::string Element(const String& key, int value) {
    return Format("<%s>%d</%s>", key, value, key).ToStdString();
}

std::string Element(const String& key, float value) {
    return Format("<%s>%1f</%s>", key, value, key).ToStdString();
}

}

std::string PropertyKeys::GetDefaultXml() {
    // PropertySourceXml::ValidateFormat requires the text encoding="utf-8", and FindRoot looks for
    // MorvikProperties, so this head has to stay in step with both.
    std::string xml = R"(<?xml version="1.0" encoding="utf-8"?> <MorvikProperties>)";
    xml += Element(ENABLE_FILE_MONITOR, DefaultEnableFileMonitor);
    xml += Element(MAX_FPS, DefaultMaxFPS);
    xml += Element(ENABLE_TEXT_BATCHING, DefaultTextBatching);
    xml += Element(ENABLE_DEPTH_BUFFER, DefaultEnableDepthBuffer);
    xml += Element(ENABLE_STENCIL_BUFFER, DefaultEnableStencilBuffer);
    xml += Element(ENABLE_VBO, DefaultEnableVBO);
    xml += Element(CLEAR_COLOR_BUFFER_RGBA, DefaultClearColorBufferRGBA);
    xml += Element(CLEAR_COLOR_BUFFER_RGB, DefaultClearColorBufferRGB);
    xml += Element(ENABLE_MSAA, DefaultEnableMSAA);
    xml += Element(ENABLE_FRONT_TO_BACK, DefaultEnableFrontToBack);
    xml += Element(ENABLE_MATERIAL, DefaultEnableMaterialSystem);
    xml += Element(ENABLE_BOUNCE_BACK, DefaultEnableBounceBack);
    xml += Element(ENABLE_RELEASE_TEXTURE_ON_PAUSE, DefaultEnableReleaseTextureOnPause);
    xml += Element(GAP_BOUNCING_SPEED, DefaultGapBouncingSpeed);
    xml += Element(GAP_BOUNCING_DELAY_SECONDS, DefaultGapBouncingDelaySeconds);
    xml += Element(GLYPH_PER_TEXTURE_SIDE, DefaultGlyphPerTextureSide);
    xml += Element(LIST_ITEM_TAP_TIMEOUT, DefaultListItemTapTimeout);
    xml += Element(SWIPE_MIN_VELOCITY, DefaultSwipeMinVelocity);
    xml += Element(SWIPE_MIN_DURATION_MS, DefaultSwipeMinDurationMS);
    xml += Element(FRAGMENT_SHADER_PRECISION_QUALIFIER, DefaultFragmentShaderPrecisionQualifier);
    xml += Element(OVERRIDE_PIXEL_FORMAT, DefaultForceFormat);
    xml += Element(LAYOUT_FILE_LOCATION, DefaultLayoutFileLocation);
    xml += Element(ENABLE_UNLOCK_FRAMERATE, DefaultUnlockFPS);
    xml += Element(ENABLE_RENDER_ON_DEMAND, DefaultEnableRenderOnDemand);
    xml += Element(ENABLE_PERF_DASHBOARD, DefaultEnablePerfDashboard);
    xml += Element(ENABLE_CHOREOGRAPHER, DefaultEnableChoreographer);
    // Must close the root opened in the head, since every setting above is written as its child.
    return xml + "</MorvikProperties>";
}

}
