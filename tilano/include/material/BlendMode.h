#pragma once

#include <cstdint>

namespace morvik::tilano {

// How a node's colour meets what is drawn already. Stored in files; a value not named here blends normally.
struct BlendMode {
    enum Enum : int32_t { Unset = -1, Normal = 2, Add = 4, Multiply = 5, Screen = 6, Exclusion = 25 };

    // These modes blend with factors that leave the source's alpha out, so the colour must carry it.
    static constexpr bool NeedsPremultipliedColor(Enum mode) {
        return mode == Add || mode == Multiply || mode == Screen || mode == Exclusion;
    }
};

}
