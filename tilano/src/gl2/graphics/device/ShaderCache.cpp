/*
 * Carries the shader library between memory and one file in the given folder. Load empties the
 * library, fills it from the file and remembers the file's revision; Save hands that revision back
 * when it writes. Every failure ends in an early return with the library still usable, so callers
 * get no result to check.
 */
#include "gl2/graphics/device/ShaderCache.h"

#include "core/diagnostics/Trace.h"
#include "core/io/FileStream.h"
#include "core/io/FileUtilities.h"
#include "core/io/Path.h"
#include "gl2/material/ShaderLibrary.h"

namespace morvik::tilano {

ShaderCache::ShaderCache(const String& folder) {
    if (folder.empty()) {
        Debug::Trace(TraceLevel::Warning, "Unable to use shader cache because no cache path is set\n");
    } else {
        m_path = ConcatenatePaths(folder, u"morvikshadercache");
    }
}

void ShaderCache::Load() {
    if (m_path.empty()) {
        return;
    }
    // Done before the file is opened, so a missing or unreadable file leaves an empty library and
    // not the previous programs.
    ShaderLibrary::Release();
    const auto in = MakeRef<Deserializer>();
    if (!in->Load(m_path)) {
        Debug::Trace(TraceLevel::Warning, "Unable to open shader cache file '%s'\n", m_path);
        return;
    }
    Debug::Trace(TraceLevel::Debug, "Using shader cache file '%s'\n", m_path);
    ShaderLibrary::Instance().Load(*in, /*prepare=*/true, /*reload=*/false);
    m_revision = in->GetRevision();
}

void ShaderCache::Save() {
    ShaderLibrary& library = ShaderLibrary::Instance();
    if (m_path.empty() || !library.IsDirty() || !PrepareFile()) {
        return;
    }
    Serializer out;
    if (!out.Initialize(m_path) || !out.WriteElement("Root", [&] { return library.Save(out); })) {
        return;
    }
    // After a load at revision 5 this passes true and 5, and the record then becomes 6 for the
    // next save. Without a load it passes false and 0, and the record stays empty.
    if (!out.Save(m_path, m_revision.has_value(), m_revision.value_or(0))) {
        Debug::Trace(TraceLevel::Warning, "Error saving the shader cache '%s'\n", m_path);
        return;
    }
    if (m_revision) {
        ++*m_revision;
    }
    // Reached only after a successful save, so a failed one leaves the library dirty and the next
    // call tries again.
    library.ClearDirty();
    Debug::Trace(TraceLevel::Debug, "Saved shader cache '%s'\n", m_path);
}

// The file that replaces this one inherits its permissions.
bool ShaderCache::PrepareFile() {
    if (!FileExists(m_path)) {
        // Opening is enough to create the file; the temporary stream closes it at once.
        if (!FileStream().Open(m_path, FileMode::AppendOrCreate)) {
            Debug::Trace(TraceLevel::Warning, "Unable to create cache file '%s'\n", m_path);
            return false;
        }
        Debug::Trace(TraceLevel::Warning, "Created cache file '%s'\n", m_path);
        // A revision read from an earlier file says nothing about this new one.
        m_revision.reset();
    }
    // Owner and group may read and write, others may do neither.
    if (!ChangeFilePermission(m_path, u"660")) {
        Debug::Trace(TraceLevel::Warning, "Unable to set permissions on cache file '%s'\n", m_path);
        return false;
    }
    return true;
}

}
