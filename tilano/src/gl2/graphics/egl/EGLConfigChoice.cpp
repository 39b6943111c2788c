/*
 * Picks an EGL config in two stages. The wanted sizes become an attribute list for
 * eglChooseConfig, which is asked again with fewer samples while nothing fits. EGL takes the sizes
 * as minimums, so the configs it returns may be larger; their real sizes are read back and
 * compared with the wanted ones. The first exact match wins, otherwise the first config returned.
 * The sample count is not part of that comparison.
 */
#include "gl2/graphics/egl/EGLConfigChoice.h"

#include "core/diagnostics/Trace.h"
#include "gl2/graphics/device/GpuInfo.h"
#include "graphics/GraphicsDevice.h"

#include <array>
#include <optional>
#include <span>
#include <utility>
#include <vector>

namespace morvik::tilano {
namespace {

constexpr EGLint kDepthBits = 16;
constexpr EGLint kStencilBits = 8;
// EGL returns no more than this, so an exact match further down its list goes unnoticed.
constexpr EGLint kMostConfigs = 64;

struct BitSizes {
    EGLint red = 0, green = 0, blue = 0, alpha = 0, depth = 0, stencil = 0;

    // Compares all six sizes, so a config with an unwanted depth or stencil buffer is no exact
    // match.
    bool operator==(const BitSizes&) const = default;
};

BitSizes GetColorSizes(DeviceFormat format) {
    switch (format) {
        case DeviceFormat::RGB888:
        case DeviceFormat::RGBX8888:
            // The X byte of RGBX8888 carries no alpha, so both formats ask for none. Depth and
            // stencil stay 0 here and are set by GetWantedSizes.
            return {8, 8, 8, 0};
        case DeviceFormat::RGBA8888:
            return {8, 8, 8, 8};
        default:
            Debug::Trace(TraceLevel::Debug, "Invalid surface format, fallback to RGB565!\n");
            [[fallthrough]];
        case DeviceFormat::RGB565:
            return {5, 6, 5, 0};
    }
}

BitSizes GetWantedSizes(DeviceFormat format) {
    BitSizes sizes = GetColorSizes(format);
    if (GraphicsDevice::GetUseDepthBuffer()) {
        sizes.depth = kDepthBits;
    } else {
        Debug::Trace(TraceLevel::Debug, "Depth buffer disabled.\n");
    }
    if (GraphicsDevice::GetUseStencilBuffer()) {
        sizes.stencil = kStencilBits;
    } else {
        Debug::Trace(TraceLevel::Debug, "Stencil buffer disabled.\n");
    }
    return sizes;
}

std::vector<EGLint> ListAttributes(const BitSizes& sizes, EGLint samples, WindowHandle::Kind window,
                                   const GpuInfo& gpu) {
    std::vector<EGLint> attributes;
    // EGL reads the list as names each followed by a value, up to EGL_NONE.
    const auto ask = [&](EGLint name, EGLint value) { attributes.insert(attributes.end(), {name, value}); };

    ask(EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT);
    // A config for a window must serve pbuffers as well; off screen, a pbuffer is all that is
    // needed.
    ask(EGL_SURFACE_TYPE, window == WindowHandle::Kind::OffScreen ? EGL_PBUFFER_BIT : EGL_WINDOW_BIT | EGL_PBUFFER_BIT);
    // The colour bits together: 16 for RGB565, 24 for RGB888 and 32 for RGBA8888.
    ask(EGL_BUFFER_SIZE, sizes.red + sizes.green + sizes.blue + sizes.alpha);
    ask(EGL_RED_SIZE, sizes.red);
    ask(EGL_GREEN_SIZE, sizes.green);
    ask(EGL_BLUE_SIZE, sizes.blue);
    ask(EGL_ALPHA_SIZE, sizes.alpha);
    ask(EGL_DEPTH_SIZE, sizes.depth);
    if (window == WindowHandle::Kind::MediaCodec) {
        // Android's mark for configs whose surfaces can feed a video encoder.
        ask(EGL_RECORDABLE_ANDROID, EGL_TRUE);
    }
    // EGL rejects a list with an attribute it does not know, hence the check. While the extensions
    // are still empty, the encoding is left to EGL.
    if (sizes.depth == kDepthBits && gpu.HasExtension("GL_NV_depth_nonlinear")) {
        ask(EGL_DEPTH_ENCODING_NV, EGL_DEPTH_ENCODING_NONLINEAR_NV);
    }
    // Without samples both attributes are left out, and EGL's default of 0 applies.
    if (samples > 0) {
        Debug::Trace(TraceLevel::Debug, "MSAA is enabled with %d samples\n", samples);
        ask(EGL_SAMPLE_BUFFERS, 1);
        ask(EGL_SAMPLES, samples);
    }
    ask(EGL_STENCIL_SIZE, sizes.stencil);
    attributes.push_back(EGL_NONE);
    return attributes;
}

std::optional<BitSizes> ReadSizes(EGLDisplay display, EGLConfig config) {
    BitSizes sizes;
    const auto read = [&](EGLint name, EGLint& size) { return eglGetConfigAttrib(display, config, name, &size); };
    if (!read(EGL_RED_SIZE, sizes.red) || !read(EGL_GREEN_SIZE, sizes.green) || !read(EGL_BLUE_SIZE, sizes.blue) ||
        !read(EGL_ALPHA_SIZE, sizes.alpha) || !read(EGL_DEPTH_SIZE, sizes.depth) ||
        !read(EGL_STENCIL_SIZE, sizes.stencil)) {
        Debug::Trace(TraceLevel::Debug, "eglGetConfigAttrib failed!\n");
        // An empty result equals no wanted sizes, so the caller passes over this config and goes
        // on with the next.
        return std::nullopt;
    }
    Debug::Trace(TraceLevel::Debug, "RGB=%d%d%d alpha=%d depth=%d stencil=%d\n", sizes.red, sizes.green, sizes.blue,
                 sizes.alpha, sizes.depth, sizes.stencil);
    return sizes;
}

}

EGLConfig ChooseEGLConfig(EGLDisplay display, DeviceFormat format, WindowHandle::Kind window, const GpuInfo& gpu) {
    const BitSizes wanted = GetWantedSizes(format);
    std::array<EGLConfig, kMostConfigs> configs{};
    EGLint count = 0;
    auto samples = static_cast<EGLint>(GraphicsDevice::GetMSAASamples());
    do {
        // The temporary list lives until the call has returned, so its data stays valid that long.
        if (!eglChooseConfig(display, ListAttributes(wanted, samples, window, gpu).data(), configs.data(), kMostConfigs,
                             &count)) {
            Debug::Trace(TraceLevel::Error, "eglChooseConfig failed. Error = 0x%4x.\n", eglGetError());
            return nullptr;
        }
    } while (count == 0 && std::exchange(samples, samples / 2) > 0);
    if (count == 0) {
        Debug::Trace(TraceLevel::Error, "No matching EGL configs found!\n");
        return nullptr;
    }
    for (EGLConfig config : std::span(configs).first(count)) {
        // Needed because EGL sorts deeper colours to the front: a request for RGB565 may list
        // 8-bit channels first.
        if (ReadSizes(display, config) == wanted) {
            return config;
        }
    }
    // At least one config was returned, so the first entry is filled.
    return configs.front();
}

}
