/*
 * Finds the addresses of the EGL and GL extension functions that this GPU offers and stores them
 * in typed entries. The extensions in GpuInfo must be filled in beforehand, or most lookups are
 * skipped. The driver library is loaded first, because the fence functions of an Adreno are taken
 * from it. A function that is not found is traced and leaves its entry null, and nothing is
 * returned, so a caller has to check the entry before use.
 */
#include "gl2/graphics/egl/EGLExtensions.h"

#include "core/diagnostics/Trace.h"
#include "gl2/graphics/device/GpuInfo.h"

namespace morvik::tilano {
namespace {

template <class Entry>
void LookUp(Entry& entry, const char* name) {
    // EGL returns a generic function pointer, which is cast to the entry's own type. It may be
    // non-null even for a function that is not supported, so the extension checks matter.
    entry.address = reinterpret_cast<decltype(entry.address)>(eglGetProcAddress(name));
    if (!entry.address) {
        Debug::Trace(TraceLevel::Error, "GraphicsDeviceGL2::InitializeExtensions(): Couldn't find %s\n", name);
    }
}

template <class Entry>
void LookUpIn(const DynamicLibrary& driver, Entry& entry, const char* name) {
    entry.address = reinterpret_cast<decltype(entry.address)>(driver.GetFunctionAddress(name));
    if (!entry.address) {
        Debug::Trace(TraceLevel::Error, "GraphicsDeviceGL2::InitializeExtensions(): Couldn't direct find %s\n", name);
    }
}

}

void EGLExtensions::RegisterExtensions(const GpuInfo& gpu) {
    LoadDriver(gpu);
    LookUp(eglPresentationTimeANDROID, "eglPresentationTimeANDROID");
    if (gpu.HasExtension("GL_NV_fence")) {
        RegisterNvFences(/*fromDriver=*/gpu.IsAdreno());
    }
    if (gpu.HasExtension("GL_OES_EGL_sync")) {
        LookUp(eglCreateSyncKHR, "eglCreateSyncKHR");
        LookUp(eglDestroySyncKHR, "eglDestroySyncKHR");
        LookUp(eglClientWaitSyncKHR, "eglClientWaitSyncKHR");
        LookUp(eglSignalSyncKHR, "eglSignalSyncKHR");
        LookUp(eglGetSyncAttribKHR, "eglGetSyncAttribKHR");
    }
    // A Tegra is asked for the system time even if it does not list the extension.
    if (gpu.HasExtension("EGL_NV_system_time") || gpu.IsTegra()) {
        LookUp(eglGetSystemTimeNV, "eglGetSystemTimeNV");
    }
}

void EGLExtensions::LoadDriver(const GpuInfo& gpu) {
    // Calling again keeps the library that is already loaded. Other GPUs need none, as their
    // functions come from eglGetProcAddress alone.
    if (m_driver.IsLoaded() || !(gpu.IsAdreno() || gpu.IsTegra())) {
        return;
    }
    if (!m_driver.Load(gpu.IsAdreno() ? u"GLESv2_adreno200" : u"GLESv2")) {
        Debug::Trace(TraceLevel::Error,
                     "GraphicsDeviceGL2::InitializeExtensions(): Could not load OpenGL driver library.\n");
    }
}

void EGLExtensions::RegisterNvFences(bool fromDriver) {
    const auto lookUp = [&](auto& entry, const char* name) {
        LookUp(entry, name);
        // On an Adreno the driver's own address replaces the one that EGL gave.
        if (fromDriver) {
            LookUpIn(m_driver, entry, name);
        }
    };
    lookUp(GenFences, "glGenFencesNV");
    lookUp(SetFence, "glSetFenceNV");
    lookUp(IsFence, "glIsFenceNV");
    lookUp(GetFenceiv, "glGetFenceivNV");
    lookUp(FinishFence, "glFinishFenceNV");
    lookUp(DeleteFences, "glDeleteFencesNV");
    lookUp(TestFence, "glTestFenceNV");
}

std::string EGLExtensions::GenerateExtensionString() const {
    const char* names = eglQueryString(m_display, EGL_EXTENSIONS);
    // EGL returns null on failure, and a std::string must not be built from that.
    return names ? names : "";
}

}
