#include "content/LibraryBase.h"

#include "content/DesignerFolder.h"
#include "core/diagnostics/Trace.h"
#include "core/io/FileUtilities.h"

namespace morvik::tilano {

LibraryBase::LibraryBase(Tag type)
    : m_type(type), m_internalFirst(FileExists(InDesignerFolder(u"InternalAssetFirst.txt"))) {}

void LibraryBase::TraceUnpreparedEntry() {
    Debug::Trace(TraceLevel::Debug, "[Library] - Unable to prepare entry in library, skipping.\n");
}

}
