#include "content/LibraryManager.h"

#include "content/Deserializer.h"
#include "content/IHostInterface.h"
#include "content/SharedAsset.h"

#include <algorithm>
#include <ranges>

namespace morvik::tilano {

namespace {

constexpr Tag kFileOrder[] = {
    "SharedAssetLibrary", "TextureLibrary",   "FontLibrary",          "FontTTFLibrary",
    "SoundClipLibrary",   "MediaClipLibrary", "SkeletonLibrary",      "SkeletalAnimationLibrary",
    "MeshLibrary",        "MaterialLibrary",  "NinePatchInfoLibrary",
};

// Meshes go before the skeletons they hold, so that one collection takes both.
constexpr Tag kReleaseOrder[] = {
    "SharedAssetLibrary",       "TextureLibrary",   "FontLibrary",          "FontTTFLibrary",
    "SoundClipLibrary",         "MediaClipLibrary", "MeshLibrary",          "SkeletonLibrary",
    "SkeletalAnimationLibrary", "MaterialLibrary",  "NinePatchInfoLibrary",
};

struct LoadStep {
    Tag library;
    bool required = false;  // its failure ends the load
    bool reloads = true;
    uint32_t firstVersionStamp = 0;
};

// An asset loads after those it names: a font after its data, a mesh after its skeleton.
constexpr LoadStep kLoadOrder[] = {
    {.library = "SharedAssetLibrary", .firstVersionStamp = 20},
    {.library = "TextureLibrary", .required = true},
    {.library = "FontTTFLibrary", .required = true},
    {.library = "FontLibrary", .required = true},
    {.library = "SoundClipLibrary", .required = true},
    {.library = "MediaClipLibrary", .required = true},
    {.library = "SkeletonLibrary", .reloads = false},
    {.library = "SkeletalAnimationLibrary", .reloads = false},
    {.library = "MeshLibrary", .reloads = false},
    {.library = "MaterialLibrary"},
    {.library = "NinePatchInfoLibrary", .required = true},
};

}

LibraryManager& LibraryManager::Instance() {
    if (!m_pInstance) {
        m_pInstance = new LibraryManager;
    }
    return *m_pInstance;
}

void LibraryManager::Release() {
    if (m_pInstance) {
        m_pInstance->ClearAllLibraries();
        delete m_pInstance;
        m_pInstance = nullptr;
    }
}

void LibraryManager::StaticallyGarbageCollectSafely(bool collectSources) {
    if (m_pInstance) {
        m_pInstance->GarbageCollection(collectSources);
    }
}

LibraryManager::LibraryManager() : m_sets{CreateSet(), CreateSet()} {}

LibraryManager::~LibraryManager() {
    for (Set& set : m_sets | std::views::reverse) {
        while (!set.empty()) {
            set.pop_back();
        }
    }
}

bool LibraryManager::LoadLibraries(Deserializer& in, bool prepare, bool reload) {
    for (const LoadStep& step : kLoadOrder) {
        if (in.GetVersionStamp() < step.firstVersionStamp) {
            continue;
        }
        if (!Find(CurrentSet(), step.library)->Load(in, prepare, reload && step.reloads) && step.required) {
            return false;
        }
    }
    return true;
}

bool LibraryManager::SaveLibraries(Serializer& out) {
    bool saved = true;
    ForEachLibrary({&CurrentSet(), 1}, kFileOrder, [&](LibraryBase& library) { saved = saved && library.Save(out); });
    return saved;
}

void LibraryManager::ClearCurrentLibraries() {
    ForEachLibrary({&CurrentSet(), 1}, kReleaseOrder, [](LibraryBase& library) { library.Clear(); });
}

void LibraryManager::GarbageCollection(bool collectSources) {
    ForEachLibrary(m_sets, kReleaseOrder, [&](LibraryBase& library) { library.GarbageCollection(collectSources); });
}

void LibraryManager::ClearAllLibraries() {
    ForEachLibrary(m_sets, kReleaseOrder, [](LibraryBase& library) { library.Clear(); });
}

void LibraryManager::RegisterPlatform(std::unique_ptr<PlatformContext> context) {
    const AutoMutex lock(m_contextMutex);
    m_context = std::move(context);
}

PlatformContext& LibraryManager::GetCurrentContext() {
    return m_context ? *m_context : m_defaultContext;
}

bool LibraryManager::EnsureSharedAssetsLoaded(const AssetHold& load) {
    const AutoMutex lock(m_contextMutex);
    return GetCurrentSharedAssetLibrary().EnsureLoaded(GetCurrentContext(), load);
}

LibraryBase* LibraryManager::Find(const Set& set, Tag type) {
    return std::ranges::find(set, type.Hash(), &LibraryBase::GetType)->get();  // every set has every kind
}

const LibraryManager::Set& LibraryManager::CurrentSet() const {
    return m_sets[IsHostInMode(HOST_MODE_SECOND_LIBRARIES) ? 1 : 0];
}

void LibraryManager::ForEachLibrary(std::span<const Set> sets, std::span<const Tag> order,
                                    const std::function<void(LibraryBase&)>& visit) {
    for (const Tag type : order) {
        for (const Set& set : sets) {
            visit(*Find(set, type));
        }
    }
}

}
