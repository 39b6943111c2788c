#pragma once

#include "content/Asset.h"
#include "content/Library.h"
#include "content/PlatformContext.h"

namespace morvik::tilano {

// Names content that a scene needs and the platform supplies, such as a library file common to several scenes.
class SharedAsset final : public Asset<> {
public:
    SharedAsset();

    StringProperty Name;

    bool Load(Deserializer& in) override;
    void Emit(MemoryTracer* tracer) override;

    // Asks the context, until it has once given a payload other than 0. The assets that this brings live as long as the
    // shared one.
    PlatformContext::Payload EnsureLoaded(PlatformContext& context);

private:
    PlatformContext::Payload m_payload = 0;
    List<Ref<Referenced>> m_content;
};

class SharedAssetLibrary final : public Library<SharedAsset> {
public:
    SharedAssetLibrary() : Library("SharedAssetLibrary") {}

    // Has those supplied that the load names, and those that are named by what this brings. Stops, with a trace, at the
    // first that cannot be supplied.
    bool EnsureLoaded(PlatformContext& context, const AssetHold& load);
};

}
