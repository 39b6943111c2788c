#pragma once

#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"

#include <cstdint>

namespace morvik::tilano {

// A mark among the GL commands that tells when the GPU has carried out all before it. A fence that is not set counts
// as passed. Render thread; it may be waited for and released on any.
class FenceSyncGL2 : public Referenced {
public:
    // The best kind that the device has. Where it has none, every fence passes at once.
    static Ref<FenceSyncGL2> Create();

    virtual void Reset() = 0;
    // After the commands issued so far, in place of an earlier mark.
    virtual void Set() = 0;

    // Both are true when it has passed. Not every GPU keeps to the limit, which may be kWaitForever.
    virtual bool Wait(uint32_t milliseconds) const = 0;
    virtual bool Test() const = 0;
};

}
