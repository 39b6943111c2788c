#pragma once

#include "core/text/StringEncoded.h"

#include <optional>

namespace morvik::tilano {

// The file that keeps the shader library from one run to the next. Nothing depends on it: what it lacks, or holds in a
// form that GL refuses, is compiled again. Render thread.
class ShaderCache {
public:
    // Without a folder nothing is read or written.
    explicit ShaderCache(const String& folder);

    // Starts the library anew with the file's programs.
    void Load();
    // Only when the library has changed, and nobody else has rewritten the file since it was read.
    void Save();

private:
    bool PrepareFile();

    String m_path;
    std::optional<uint32_t> m_revision;  // of the file as we know it; none unless it was read
};

}
