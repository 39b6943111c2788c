/*
 * Picks a family's file by the exact style, then by the same style with italic toggled, then
 * whichever style comes first, else null.
 */
#include "text/fallback/FamilySetRecord.h"

namespace morvik::tilano {

const FamilyFileStyle* FamilySetRecord::GetFamilyStyle(FontFlags::Enum flags) const {
    for (const uint32_t wanted : {uint32_t{flags}, flags ^ FontFlags::Italic}) {
        if (styles[wanted]) {
            return &*styles[wanted];
        }
    }
    const auto first = std::ranges::find_if(styles, [](const auto& style) { return style.has_value(); });
    return first == styles.end() ? nullptr : &**first;
}

}
