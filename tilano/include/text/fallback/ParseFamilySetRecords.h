#pragma once

#include "text/fallback/FamilySetRecord.h"

#include <string_view>

namespace morvik::tilano {

// Reads a device's font family list. Families of which no file can be opened are left out.
//
//     <familyset><family>
//         <nameset><name>sans-serif</name></nameset>
//         <fileset><file>Roboto-Regular.ttf</file></fileset>
//     </family></familyset>
//
// Both are false, after a trace and with the records left alone, for a list that is broken or of no use.
struct ParseFamilySetRecords {
    // Prefers the file's variant for the device's locale.
    static bool ParseFile(const String& path, List<FamilySetRecord>& records);
    static bool ParseDocument(std::string_view text, List<FamilySetRecord>& records);
};

}
