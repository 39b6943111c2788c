#pragma once

#include "core/text/StringEncoded.h"

namespace morvik {

// What Java holds in place of a pointer: a slot of the NativeWeakIdTable, and the code that the slot had when the id
// was made. A code never comes back, so a stale id is noticed instead of followed.
struct NativeWeakId {
    uint32_t index = 0;
    int32_t code = 0;  // 0: no id

    String ToString() const { return Format(u"index=%d, code=%d", index, code); }

    bool operator==(const NativeWeakId&) const = default;
};

}
