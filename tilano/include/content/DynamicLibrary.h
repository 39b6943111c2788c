#pragma once

#include "core/diagnostics/Trace.h"
#include "core/text/StringEncoded.h"

namespace morvik::tilano {

// A shared library that is opened while the program runs, and closed when this ends. Belongs to one thread.
class DynamicLibrary {
public:
    DynamicLibrary() = default;
    DynamicLibrary(const DynamicLibrary&) = delete;
    DynamicLibrary& operator=(const DynamicLibrary&) = delete;
    ~DynamicLibrary() { Unload(); }

    // Opens lib<name>.so on the loader's search path. A vendor's GLESv2 library falls back to the generic one.
    // Why it could not be opened is traced at `failureLevel`.
    bool Load(const String& name, TraceLevel::Enum failureLevel = TraceLevel::Warning);
    void Unload();
    bool IsLoaded() const { return m_handle != nullptr; }

    // Null when no library is open or it has no such symbol.
    void* GetFunctionAddress(const StringUTF8& name) const;

    // Whether the library was built for our major version, and for no later minor version or build than ours.
    bool VersionCheck() const;

private:
    void* m_handle = nullptr;
};

}
