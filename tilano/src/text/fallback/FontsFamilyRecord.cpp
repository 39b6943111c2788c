/*
 * Answers font requests from the family records parsed out of one file. A search by face name
 * takes the first record that lists the name. Without such a record, FindFontFile fails and leaves
 * the request as it was, while GetFitesetFont turns to the first record.
 */
#include "text/fallback/FontsFamilyRecord.h"

#include "text/fallback/ParseFamilySetRecords.h"

namespace morvik::tilano {

bool FontsFamilyRecord::Initiate(const String& path) {
    return ParseFamilySetRecords::ParseFile(path, m_records);
}

const FamilyFileStyle* FontsFamilyRecord::FindContainAttribute(const FontIdAttributes& request) const {
    for (const FamilySetRecord& record : m_records) {
        if (record.IsNameExist(request.m_faceName)) {
            return record.GetFamilyStyle(request.GetFlags());
        }
    }
    return nullptr;
}

const FamilyFileStyle* FontsFamilyRecord::GetFitesetFont(const FontIdAttributes& request) const {
    const FamilyFileStyle* named = FindContainAttribute(request);
    return named || m_records.empty() ? named : m_records.front().GetFamilyStyle(request.GetFlags());
}

List<const FamilyFileStyle*> FontsFamilyRecord::GetFitesetFontList(const FontIdAttributes& request) const {
    List<const FamilyFileStyle*> styles;
    // Preferred styles go to the front and both groups keep their order: if A and C of A, B, C are
    // preferred, the result is A, C, B.
    size_t preferredCount = 0;
    for (const FamilySetRecord& record : m_records) {
        const FamilyFileStyle* style = record.GetFamilyStyle(request.GetFlags());
        // The style is not null, as parsing drops records without one.
        const bool preferred = record.IsNameExist(request.m_faceName) || style->flags == request.GetFlags();
        styles.insert(preferred ? preferredCount++ : styles.size(), style);
    }
    return styles;
}

bool FontsFamilyRecord::FindFontFile(FontIdAttributes& request) const {
    const FamilyFileStyle* style = FindContainAttribute(request);
    if (style) {
        request.m_fileName = style->fileName;
    }
    return style != nullptr;
}

}
