#pragma once

#include <cstdint>

namespace morvik::tilano {

// What a timeline does at the end of its range. The numbers are stored in scene files and passed by Java.
struct PlaybackMode {
    enum Enum : int32_t { Once = 0, Loop = 1, PingPong = 2 };
};

// Whether a timeline's own clock runs.
struct PlaybackState {
    enum Enum : int32_t { Stopped = 0, Playing = 1 };
};

// What an AnimationPlayState does at the end of its range, or that it is not playing.
struct AnimationPlayMode {
    enum Enum : int32_t { NotSet = -1, Once = 0, Loop = 1, PingPong = 2, Stopped = 3 };
};

}
