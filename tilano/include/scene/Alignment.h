#pragma once

#include <cstdint>

namespace morvik::tilano {

// What a node does, on each axis, when layout makes its parent larger. Stored as it lies in memory.
struct Alignment {
    enum Enum : uint8_t {
        Start = 0,    // stays where it is
        Center = 1,   // moves by half the growth
        End = 2,      // moves by the growth
        Stretch = 3,  // grows too
    };

    Enum x = Start;
    Enum y = Start;
    Enum z = Start;
    uint8_t unused = 0;

    bool operator==(const Alignment&) const = default;
};
static_assert(sizeof(Alignment) == 4);

}
