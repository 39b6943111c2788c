#pragma once

#include "core/text/StringEncoded.h"

#include <cstdint>

namespace morvik::tilano {

// Supplies the content that scenes share without holding it themselves.
class PlatformContext {
public:
    // What it stands for is the context's own business; 0 means "not loaded".
    using Payload = uintptr_t;

    virtual ~PlatformContext() = default;

    // May load libraries, and so add further shared assets.
    virtual Payload LoadSharedAsset(const String& name) = 0;
};

// Stands in while no context is registered. It loads nothing, which only a tool, with no host, takes for success.
class DefaultPlatformContext final : public PlatformContext {
public:
    Payload LoadSharedAsset(const String& name) override;
};

}
