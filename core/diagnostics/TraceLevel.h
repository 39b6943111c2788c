#pragma once

namespace morvik {

struct TraceLevel {
    // Info is below Debug.
    enum Enum : int { Verbose, Info, Debug, Warning, Error };

    // Any number may be traced as a level. Where it has to be shown, a strange one counts as Info.
    static constexpr Enum KnownOrInfo(Enum level) { return Verbose <= level && level <= Error ? level : Info; }
};

}
