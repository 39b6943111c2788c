#include "content/DynamicLibrary.h"

#include "core/Version.h"
#include "core/diagnostics/Trace.h"

#include <dlfcn.h>

namespace morvik::tilano {

namespace {

void* Open(const std::string& fileName, TraceLevel::Enum failureLevel) {
    void* handle = dlopen(fileName.c_str(), RTLD_LAZY | RTLD_GLOBAL);
    if (!handle) {
        Debug::Trace(failureLevel, "%s\n", dlerror());
    }
    return handle;
}

void* OpenGenericGles() {
    Debug::Trace(TraceLevel::Debug, "    Trying a different library \"libGLESv2.so\"\n");
    void* handle = Open("libGLESv2.so", TraceLevel::Warning);
    if (handle) {
        Debug::Trace(TraceLevel::Debug, "    Succeeded loading \"libGLESv2.so\"\n");
    }
    return handle;
}

}

bool DynamicLibrary::Load(const String& name, TraceLevel::Enum failureLevel) {
    Debug::Trace(TraceLevel::Debug, ">>> Enter DynamicLibrary::Load(const String& szLibrary)\n");
    if (name.empty()) {
        return false;
    }
    m_handle = Open("lib" + name.ToStdString() + ".so", failureLevel);
    if (!m_handle && name.Contains(u"GLESv2")) {
        m_handle = OpenGenericGles();
    }
    Debug::Trace(TraceLevel::Debug, "<<< Exit DynamicLibrary::Load(const String& szLibrary)\n");
    return IsLoaded();
}

void DynamicLibrary::Unload() {
    if (m_handle) {
        dlclose(std::exchange(m_handle, nullptr));
    }
}

void* DynamicLibrary::GetFunctionAddress(const StringUTF8& name) const {
    return m_handle ? dlsym(m_handle, name.ToStdString().c_str()) : nullptr;
}

bool DynamicLibrary::VersionCheck() const {
    using VersionFunction = int (*)();
    const auto getMajor = reinterpret_cast<VersionFunction>(GetFunctionAddress("GetMorvikVersionMajor"));
    const auto getMinor = reinterpret_cast<VersionFunction>(GetFunctionAddress("GetMorvikVersionMinor"));
    const auto getBuild = reinterpret_cast<VersionFunction>(GetFunctionAddress("GetMorvikVersionBuild"));
    if (!getMajor || !getMinor || !getBuild) {
        Debug::Trace(TraceLevel::Debug, "Unable to find version functions\n");
        return false;
    }
    // Ours are taken from the constants: a call by name might reach the plug-in's own functions.
    const unsigned major = getMajor();
    const unsigned minor = getMinor();
    const unsigned build = getBuild();
    if (major == kVersionMajor && minor <= kVersionMinor && build <= kVersionBuild) {
        return true;
    }
    Debug::Trace(TraceLevel::Debug, "Version mismatch, Current: %d.%d.%d DLL: %d.%d.%d\n", kVersionMajor, kVersionMinor,
                 kVersionBuild, major, minor, build);
    return false;
}

}
