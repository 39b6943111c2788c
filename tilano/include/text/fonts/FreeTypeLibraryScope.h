#pragma once

#include "core/memory/Binary.h"
#include "core/memory/Referenced.h"
#include "core/text/StringEncoded.h"

#include <memory>

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace morvik::tilano {

// A FreeType library, which must outlive the faces that it opens. One thread at a time opens and closes them.
class FreeTypeLibraryScope final : public Referenced {
public:
    struct FaceCloser {
        void operator()(FT_FaceRec_* face) const;
    };
    using Face = std::unique_ptr<FT_FaceRec_, FaceCloser>;

    FreeTypeLibraryScope();
    FreeTypeLibraryScope(const FreeTypeLibraryScope&) = delete;
    FreeTypeLibraryScope& operator=(const FreeTypeLibraryScope&) = delete;
    ~FreeTypeLibraryScope() override;

    // Null when it is no font file.
    Face OpenFile(const String& path);

    // The bytes must outlive the face. Null with FreeType's `error` when they are no font.
    Face OpenMemory(const Binary& bytes, int& error);

private:
    FT_LibraryRec_* m_library = nullptr;
};

}
