#pragma once

#include <string>

namespace morvik::zarvo {

// All that the generator knows of a theme's transition. Asked under the host lock.
class ITransition {
public:
    // What a script calls it.
    virtual std::string GetScriptName() const = 0;
    virtual int GetDurationInFrames() = 0;
    // Where the incoming segment takes over, counted from the transition's start.
    virtual int GetSwitchFrameNumber() = 0;

protected:
    ~ITransition() = default;
};

}
