#pragma once

#include "highlight/theme/SupportedMedia.h"

#include <string>

namespace morvik::zarvo {

// All that the generator knows of a theme's segment. Asked under the host lock.
class ISegment {
public:
    // What a script calls it.
    virtual std::string GetScriptName() const = 0;
    virtual SupportedMediaType::Enum GetSupportedMediaType() const = 0;
    virtual SupportedMediaFormat::Enum GetSupportedMediaFormat() const = 0;
    virtual size_t GetContentSlotCount() = 0;

protected:
    ~ISegment() = default;
};

}
