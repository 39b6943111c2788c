#pragma once

#include "core/containers/List.h"
#include "text/fonts/FontIdAttributes.h"

#include <array>
#include <optional>

namespace morvik::tilano {

// One font file of a family.
struct FamilyFileStyle {
    String fileName;  // its whole path
    String name;      // the family's name and the style's, as the file gives them
    FontFlags::Enum flags = FontFlags::Regular;
};

// One family of a device's font family list.
struct FamilySetRecord {
    bool IsNameExist(const String& name) const { return names.Contains(name); }

    // That style, or else the same with the other slant, or else the first that it has. Null when it has none.
    const FamilyFileStyle* GetFamilyStyle(FontFlags::Enum flags) const;

    List<String> names;
    std::array<std::optional<FamilyFileStyle>, FontFlags::kCount> styles;  // indexed by their flags
};

}
