#pragma once

#include "core/text/StringEncoded.h"

namespace morvik::tilano {

// Where a designer's tool puts the file that is to be shown in place of the packaged one.
inline String InDesignerFolder(const String& relativePath) {
    return String(u"/data/designer/") + relativePath;
}

}
