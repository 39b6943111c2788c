/*
 * Pairs the text under which a setting is looked up with a typed constant for its default, and
 * declares the function that gives the default document. PropertyManager derives from the struct,
 * so callers write the names as its own members and pass one to GetProperty with a fallback. The
 * struct holds no state: values live in the property sources, as text, and are converted when they
 * are read. A default here therefore takes effect through the default document or through a reader
 * that passes it as its fallback.
 */
#pragma once

#include <string>

namespace morvik::tilano {

// The names of the settings, and their values in the default document. That document is consulted only while the
// settings file is monitored; otherwise a setting that no file holds has the fallback that its reader gives.
struct PropertyKeys {
    // These texts are matched against settings files, so changing one orphans the values already
    // stored under it. Each must also be a valid XML name, since PropertySourceXml refuses to
    // store any other key.
    static constexpr char16_t ENABLE_FILE_MONITOR[] = u"EnableFileMonitor";
    static constexpr char16_t MAX_FPS[] = u"MaxFPS";
    static constexpr char16_t ENABLE_TEXT_BATCHING[] = u"TextBatching";
    static constexpr char16_t ENABLE_DEPTH_BUFFER[] = u"EnableDepthBuffer";
    static constexpr char16_t ENABLE_STENCIL_BUFFER[] = u"EnableStencilBuffer";
    static constexpr char16_t ENABLE_VBO[] = u"EnableVBO";
    static constexpr char16_t CLEAR_COLOR_BUFFER_RGBA[] = u"ClearColorBufferRGBA";
    static constexpr char16_t CLEAR_COLOR_BUFFER_RGB[] = u"ClearColorBufferRGB";
    static constexpr char16_t ENABLE_MSAA[] = u"EnableMSAA";
    static constexpr char16_t ENABLE_FRONT_TO_BACK[] = u"EnableFrontToBack";
    static constexpr char16_t ENABLE_MATERIAL[] = u"EnableMaterialSystem";
    static constexpr char16_t ENABLE_BOUNCE_BACK[] = u"EnableBounceBack";
    static constexpr char16_t ENABLE_RELEASE_TEXTURE_ON_PAUSE[] = u"EnableReleaseTextureOnPause";
    static constexpr char16_t GAP_BOUNCING_SPEED[] = u"GapBouncingSpeed";
    static constexpr char16_t GAP_BOUNCING_DELAY_SECONDS[] = u"GapBouncingDelaySeconds";
    static constexpr char16_t GLYPH_PER_TEXTURE_SIDE[] = u"GlyphPerTextureSide";
    static constexpr char16_t LIST_ITEM_TAP_TIMEOUT[] = u"ListItemTapTimeout";
    static constexpr char16_t SWIPE_MIN_VELOCITY[] = u"SwipeMinVelocity";
    static constexpr char16_t SWIPE_MIN_DURATION_MS[] = u"SwipeMinDurationMS";
    static constexpr char16_t FRAGMENT_SHADER_PRECISION_QUALIFIER[] = u"FragmentShaderPrecisionQualifier";
    // The constant's name and its text differ here; files hold the text, and the default below is
    // named after it.
    static constexpr char16_t OVERRIDE_PIXEL_FORMAT[] = u"ForceFormat";
    static constexpr char16_t LAYOUT_FILE_LOCATION[] = u"LayoutFileLocation";
    static constexpr char16_t ENABLE_UNLOCK_FRAMERATE[] = u"UnlockFPS";
    static constexpr char16_t ENABLE_RENDER_ON_DEMAND[] = u"RenderOnDemand";
    static constexpr char16_t ENABLE_PERF_DASHBOARD[] = u"PerfDashboard";
    static constexpr char16_t ENABLE_CHOREOGRAPHER[] = u"EnableChoreographer";
    static constexpr char16_t TEXT_VBO_THRESHOLD[] = u"TextVBOThreshold";

    // Also the fallback when PropertyManager decides whether to monitor. The default document
    // cannot switch monitoring on, as it is not consulted until monitoring runs.
    static constexpr bool DefaultEnableFileMonitor = false;
    // A reader's fallback may differ: GetProperty(MAX_FPS, 60) gives 60 when no file holds the
    // setting and nothing is monitored, not 30.
    static constexpr int DefaultMaxFPS = 30;
    static constexpr bool DefaultTextBatching = true;
    static constexpr bool DefaultEnableDepthBuffer = true;
    static constexpr bool DefaultEnableStencilBuffer = true;
    static constexpr bool DefaultEnableVBO = true;
    static constexpr bool DefaultClearColorBufferRGBA = true;
    static constexpr bool DefaultClearColorBufferRGB = true;
    // An int, unlike the other defaults whose names begin with Enable.
    static constexpr int DefaultEnableMSAA = 0;
    static constexpr bool DefaultEnableFrontToBack = false;
    static constexpr bool DefaultEnableMaterialSystem = true;
    static constexpr bool DefaultEnableBounceBack = true;
    static constexpr bool DefaultEnableReleaseTextureOnPause = true;
    // GetProperty has no float form. Reading this as an int would cut 2.5 to 2, so a reader needs
    // the text and its own conversion.
    static constexpr float DefaultGapBouncingSpeed = 3.0f;
    static constexpr float DefaultGapBouncingDelaySeconds = 0.0f;
    static constexpr int DefaultGlyphPerTextureSide = 10;
    static constexpr int DefaultListItemTapTimeout = 130;
    static constexpr int DefaultSwipeMinVelocity = 75;
    static constexpr int DefaultSwipeMinDurationMS = 10;
    static constexpr char16_t DefaultFragmentShaderPrecisionQualifier[] = u"medium";
    static constexpr int DefaultForceFormat = 1;
    static constexpr char16_t DefaultLayoutFileLocation[] = u"";
    static constexpr bool DefaultUnlockFPS = false;
    static constexpr bool DefaultEnableRenderOnDemand = false;
    static constexpr bool DefaultEnablePerfDashboard = false;
    static constexpr bool DefaultEnableChoreographer = true;
    // The same value as Text::kNeverUseVBuffers. As a threshold there, 100 would let a text of 101
    // glyphs use vertex buffers, but not one of 100.
    static constexpr int DefaultTextVBOThreshold = -1;

    // The default document, in UTF-8.
    static std::string GetDefaultXml();
};

}
