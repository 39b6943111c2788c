#pragma once

#include "content/DynamicLibrary.h"
#include "platform/Egl.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <string>

namespace morvik::tilano {

struct GpuInfo;

// A function that the driver may lack. Calling it then does nothing and gives `ifMissing`.
template <class Pointer, auto ifMissing = 0>
struct EntryPoint {
    template <class... Arguments>
    auto operator()(Arguments... arguments) const {
        using Result = decltype(address(arguments...));
        return address ? address(arguments...) : Result(ifMissing);
    }

    Pointer address = nullptr;
};

// The functions of EGL's and GL's extensions, which are not exported and must be looked up.
// Filled on the render thread, and only read afterwards.
class EGLExtensions {
public:
    void Initialize(EGLDisplay display) { m_display = display; }
    // Looks up those that this GPU ought to have, and traces each that it has not.
    void RegisterExtensions(const GpuInfo& gpu);
    std::string GenerateExtensionString() const;

    EntryPoint<PFNEGLPRESENTATIONTIMEANDROIDPROC, EGL_TRUE> eglPresentationTimeANDROID;

    EntryPoint<PFNGLGENFENCESNVPROC> GenFences;
    EntryPoint<PFNGLSETFENCENVPROC> SetFence;
    EntryPoint<PFNGLISFENCENVPROC> IsFence;
    EntryPoint<PFNGLGETFENCEIVNVPROC> GetFenceiv;
    EntryPoint<PFNGLFINISHFENCENVPROC> FinishFence;
    EntryPoint<PFNGLDELETEFENCESNVPROC> DeleteFences;
    EntryPoint<PFNGLTESTFENCENVPROC, GL_TRUE> TestFence;

    EntryPoint<PFNEGLCREATESYNCKHRPROC, nullptr> eglCreateSyncKHR;
    EntryPoint<PFNEGLDESTROYSYNCKHRPROC> eglDestroySyncKHR;
    EntryPoint<PFNEGLCLIENTWAITSYNCKHRPROC> eglClientWaitSyncKHR;
    EntryPoint<PFNEGLSIGNALSYNCKHRPROC> eglSignalSyncKHR;
    EntryPoint<PFNEGLGETSYNCATTRIBKHRPROC> eglGetSyncAttribKHR;

    EntryPoint<PFNEGLGETSYSTEMTIMENVPROC> eglGetSystemTimeNV;

private:
    void LoadDriver(const GpuInfo& gpu);
    void RegisterNvFences(bool fromDriver);

    EGLDisplay m_display = EGL_NO_DISPLAY;
    DynamicLibrary m_driver;
};

}
