#pragma once

namespace morvik::tilano {

// The process-wide flag that says the next frame would differ from the last. Any thread.
class Dirty {
public:
    // The first call after the flag was cleared wakes the host.
    static void SetDirty();
    static void ClearDirty();
    static bool IsDirty();
};

}
