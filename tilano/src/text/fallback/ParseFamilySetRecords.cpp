/*
 * Reads an XML family set into records of names and font files. ParseFile loads the text and hands
 * it to ParseDocument, which opens the listed files with FreeType to learn their styles. The new
 * records are gathered in a list of their own and swapped in at the very end, so a failure leaves
 * the caller's records unchanged.
 */
#include "text/fallback/ParseFamilySetRecords.h"

#include "text/fonts/FreeTypeLibraryScope.h"

#include "content/FilenameGenerator.h"
#include "content/Resource.h"
#include "content/StreamReader.h"
#include "content/XmlDocument.h"

#include "core/diagnostics/Trace.h"

#include <freetype/freetype.h>

namespace morvik::tilano {
namespace {

std::optional<FamilyFileStyle> GetNameAndStyle(FreeTypeLibraryScope& library, const String& path) {
    const FreeTypeLibraryScope::Face face = library.OpenFile(path);
    if (!face) {
        return std::nullopt;
    }
    // The style comes from the font file itself, not from the XML.
    const auto flags = FontFlags::Of(face->style_flags & FT_STYLE_FLAG_BOLD, face->style_flags & FT_STYLE_FLAG_ITALIC);
    // Family and style are joined without a space, so Foo and Bold give FooBold.
    return FamilyFileStyle{path, String(face->family_name) + face->style_name, flags};
}

FamilySetRecord parseFamileNode(FreeTypeLibraryScope& library, XmlElement family) {
    FamilySetRecord record;
    for (const XmlElement name : family.Child("nameset").Children()) {
        record.names.push_back(name.Text());
    }
    for (const XmlElement file : family.Child("fileset").Children()) {
        const auto style = GetNameAndStyle(library, FontGetPath(file.Text()));
        // The first file of a style wins. Later ones and files that do not open are passed over.
        if (style && !record.styles[style->flags]) {
            record.styles[style->flags] = style;
        }
    }
    return record;
}

}

bool ParseFamilySetRecords::ParseFile(const String& path, List<FamilySetRecord>& records) {
    LocaleFilenameGenerator variants;
    variants.Initialize(path);
    StreamReader file;
    if (!file.ReadFromFile(variants)) {
        Debug::Trace(TraceLevel::Debug, "[LocalFileReader] Failed to load file: %s\n", path);
        Debug::Trace(TraceLevel::Debug, "[ParseFamilySetRecords] open file failed: %s\n", path);
        return false;
    }
    if (!ParseDocument(file.GetText(), records)) {
        Debug::Trace(TraceLevel::Debug, "[ParseFamilySetRecords] parse file failed: %s\n", path);
        return false;
    }
    return true;
}

bool ParseFamilySetRecords::ParseDocument(std::string_view text, List<FamilySetRecord>& records) {
    XmlDocument document;
    document.Parse(text);
    const XmlElement familySet = document.Top().Child("familyset");
    if (!familySet) {
        Debug::Trace(TraceLevel::Debug, "[ParseFamilySetRecords] ParserDocument failed\n");
        return false;
    }
    std::vector<XmlElement> families = familySet.Children();
    // Drops what precedes the first family, or everything if there is none. Elements after it stay
    // whatever their name, so they need a fileset too.
    families.erase(families.begin(), std::ranges::find(families, "family", &XmlElement::Name));

    FreeTypeLibraryScope library;
    List<FamilySetRecord> parsed;
    for (const XmlElement family : families) {
        if (!family.Child("fileset")) {
            Debug::Trace(TraceLevel::Debug, "[ParseFamilySetRecords] parserFamileNode failed\n");
            // One family without a fileset rejects the whole document.
            return false;
        }
        // GetFamilyStyle falls back to any style present, so this drops just the families without
        // a usable file. FontsFamilyRecord relies on that when it dereferences styles.
        if (FamilySetRecord record = parseFamileNode(library, family); record.GetFamilyStyle(FontFlags::Regular)) {
            parsed.push_back(std::move(record));
        }
    }
    if (parsed.empty()) {
        Debug::Trace(TraceLevel::Debug, "[ParseFamilySetRecords] ParserDocument: Don't exist usable information\n");
        return false;
    }
    records.swap(parsed);
    return true;
}

}
