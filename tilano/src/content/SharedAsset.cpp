/*
 * Fetches the content of shared assets through the platform, once for each asset. The library
 * walks its entries under its lock, picks those that the given load holds and stops at the first
 * that cannot be supplied. A payload of 0 means not loaded, so an asset that failed is asked for
 * again next time.
 */
#include "content/SharedAsset.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

SharedAsset::SharedAsset() : Asset("SharedAsset") {
    m_properties.Register("Name", &Name);
}

bool SharedAsset::Load(Deserializer& in) {
    if (!Asset::Load(in)) {
        Debug::Trace(TraceLevel::Error, "[SharedAsset] Failed to load its properties\n");
        return false;
    }
    return true;
}

void SharedAsset::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"SharedAsset");
    tracer->EmitAllocation(sizeof(SharedAsset));
    Asset::Emit(tracer);
}

PlatformContext::Payload SharedAsset::EnsureLoaded(PlatformContext& context) {
    if (m_payload == 0) {
        // Opened before the platform call, so that the assets loaded during it can be copied into
        // m_content, which ties them to this asset.
        const AssetHold hold;
        m_payload = context.LoadSharedAsset(String(Name.Value()));
        m_content = hold.GetAssets();
        m_content.RemoveIf([](Referenced* asset) { return dynamic_cast<SharedAsset*>(asset); });  // such as this one
    }
    return m_payload;
}

bool SharedAssetLibrary::EnsureLoaded(PlatformContext& context, const AssetHold& load) {
    const AutoMutex lock(GetLock());
    for (size_t index = 0; index < Size(); ++index) {  // the context may lengthen the list, and so move it
        const Ref<SharedAsset> asset = GetCollection()[index];
        if (load.GetAssets().Contains(asset) && asset->EnsureLoaded(context) == 0) {
            Debug::Trace(TraceLevel::Error, "Failed to load shared asset: %s\n", asset->Name.Value());
            return false;
        }
    }
    return true;
}

}
