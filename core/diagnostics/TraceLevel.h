#pragma once

namespace morvik {

struct TraceLevel {
    // Info is below Debug.
    enum Enum : int { Verbose, Info, Debug, Warning, Error };
};

}
