#pragma once

#include "text/fallback/FamilySetRecord.h"

namespace morvik::tilano {

// The families of one font family list. The styles that it gives are null when there is none, and live as long as it.
class FontsFamilyRecord {
public:
    bool Initiate(const String& path);

    // From the first family that has the face's name.
    const FamilyFileStyle* FindContainAttribute(const FontIdAttributes& request) const;

    // The same, or else from the first family of all.
    const FamilyFileStyle* GetFitesetFont(const FontIdAttributes& request) const;

    // One from each family: first from those that have the name or the very style.
    List<const FamilyFileStyle*> GetFitesetFontList(const FontIdAttributes& request) const;

    // Fills in the request's file name, if a family has the face's name.
    bool FindFontFile(FontIdAttributes& request) const;

private:
    List<FamilySetRecord> m_records;
};

}
