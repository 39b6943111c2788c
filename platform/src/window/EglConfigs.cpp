// The choice of a config, for a display that has pbuffers only.

#define MORVIK_PLATFORM_REAL_EGL
#include "platform/Egl.h"

#include "window/Extensions.h"

#include <algorithm>
#include <array>
#include <map>
#include <vector>

namespace morvik::platform::egl {
namespace {

using Attributes = std::map<EGLint, EGLint>;

// Turns the caller's list into a map and fits it to this display. A null list counts as empty, and
// of a name given twice the last value stays.
Attributes ForPbuffers(EGLDisplay display, const EGLint* list) {
    Attributes attributes;
    for (; list && list[0] != EGL_NONE; list += 2) {
        attributes[list[0]] = list[1];
    }
    // A type that is missing becomes 0 here and then a pbuffer. Left out, it would mean windows,
    // which is EGL's default.
    EGLint& surfaceType = attributes[EGL_SURFACE_TYPE];
    if (surfaceType != EGL_DONT_CARE) {
        surfaceType = (surfaceType & ~EGL_WINDOW_BIT) | EGL_PBUFFER_BIT;
    }
    // eglChooseConfig fails on an attribute it does not know, so this one is dropped where the
    // extension is missing.
    if (!ListsExtension(eglQueryString(display, EGL_EXTENSIONS), "EGL_ANDROID_recordable")) {
        attributes.erase(EGL_RECORDABLE_ANDROID);
    }
    return attributes;
}

std::vector<EGLint> ToList(const Attributes& attributes) {
    std::vector<EGLint> list;
    for (const auto& [name, value] : attributes) {
        list.insert(list.end(), {name, value});
    }
    list.push_back(EGL_NONE);
    return list;
}

// A colour that was not asked for must have 0 bits: a wish for red, green and blue alone is not
// met exactly by a config with alpha.
bool HasJustTheColours(EGLDisplay display, EGLConfig config, const Attributes& wanted) {
    return std::ranges::all_of(std::array{EGL_RED_SIZE, EGL_GREEN_SIZE, EGL_BLUE_SIZE, EGL_ALPHA_SIZE},
                               [&](EGLint name) {
                                   EGLint size = 0;
                                   eglGetConfigAttrib(display, config, name, &size);
                                   return size == (wanted.contains(name) ? wanted.at(name) : 0);
                               });
}

}

EGLBoolean ChooseConfig(EGLDisplay display, const EGLint* attributes, EGLConfig* configs, EGLint room, EGLint* count) {
    const Attributes wanted = ForPbuffers(display, attributes);
    const std::vector<EGLint> list = ToList(wanted);
    // Only counts the matches, which is also the whole answer for a caller without an array.
    if (!eglChooseConfig(display, list.data(), nullptr, 0, count)) {
        return EGL_FALSE;
    }
    if (!configs) {
        return EGL_TRUE;
    }

    // EGL puts the deepest colours first: who asks for 8 bits and finds no exact match would take 10.
    std::vector<EGLConfig> all(*count);
    // Fetches all of them, whatever the caller's room: cut to one, the list might lack the exact
    // match.
    eglChooseConfig(display, list.data(), all.data(), *count, count);
    std::vector<EGLConfig> ordered;
    std::vector<EGLConfig> others;
    for (const EGLConfig config : all) {
        (HasJustTheColours(display, config, wanted) ? ordered : others).push_back(config);
    }
    // Both parts keep EGL's order. For a wish of 8, 8, 8 and 0 bits, the list 10-10-10-2, 8-8-8-8,
    // 8-8-8-0 becomes 8-8-8-0, 10-10-10-2, 8-8-8-8.
    ordered.insert(ordered.end(), others.begin(), others.end());
    *count = std::clamp(room, 0, *count);
    std::copy_n(ordered.begin(), *count, configs);
    return EGL_TRUE;
}

}
