/*
 * Owns one FreeType library handle and opens faces from files or memory as owning handles that
 * close themselves. Shutting the library down also destroys the faces still open in it, so the
 * handles must be gone before this object is.
 */
#include "text/fonts/FreeTypeLibraryScope.h"

#include "core/diagnostics/Trace.h"

#include "platform/FontPath.h"

#include <freetype/freetype.h>

namespace morvik::tilano {

void FreeTypeLibraryScope::FaceCloser::operator()(FT_Face face) const {
    FT_Done_Face(face);
}

FreeTypeLibraryScope::FreeTypeLibraryScope() {
    if (FT_Init_FreeType(&m_library) != FT_Err_Ok) {
        Debug::Trace(TraceLevel::Error, "Unable to init freetype library\n");
    }
}

FreeTypeLibraryScope::~FreeTypeLibraryScope() {
    if (m_library && FT_Done_FreeType(m_library) != FT_Err_Ok) {
        Debug::Trace(TraceLevel::Error, "Unable to shutdown freetype library\n");
    }
}

// The error code is dropped here: a file that cannot be opened shows as an empty handle. Index 0
// picks the first face of the file.
FreeTypeLibraryScope::Face FreeTypeLibraryScope::OpenFile(const String& path) {
    FT_Face face = nullptr;
    FT_New_Face(m_library, platform::FontPath(path.ToStdString()).c_str(), 0, &face);
    return Face(face);
}

// FreeType reads from the bytes as long as the face is open and makes no copy, so they must
// outlive the returned handle.
FreeTypeLibraryScope::Face FreeTypeLibraryScope::OpenMemory(const Binary& bytes, int& error) {
    FT_Face face = nullptr;
    error = FT_New_Memory_Face(m_library, bytes.Pointer(), static_cast<FT_Long>(bytes.Length()), 0, &face);
    return Face(face);
}

}
