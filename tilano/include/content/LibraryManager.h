#pragma once

#include "content/LibraryBase.h"
#include "content/PlatformContext.h"

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace morvik::tilano {

class AssetHold;
class FontLibrary;
class FontTTFLibrary;
class MaterialLibrary;
class MediaClipLibrary;
class MeshLibrary;
class NinePatchInfoLibrary;
class SharedAssetLibrary;
class SkeletalAnimationLibrary;
class SkeletonLibrary;
class SoundClipLibrary;
class TextureLibrary;

// Owns two sets of all the asset libraries. The first is current, unless the host is in the mode for the second.
// It is made, collected and released on the render thread or under the host lock. Any thread may load.
class LibraryManager {
public:
    // Made on first use.
    static LibraryManager& Instance();

    // Ends the manager, its libraries and its platform context. The next use makes a new one.
    static void Release();

    // Collects if there is a manager, and never makes one.
    static void StaticallyGarbageCollectSafely(bool collectSources);

    SharedAssetLibrary& GetCurrentSharedAssetLibrary();
    TextureLibrary& GetCurrentTextureLibrary();
    LockedLibrary<FontLibrary> GetCurrentFontLibrary();
    FontTTFLibrary& GetCurrentFontTTFLibrary();
    SoundClipLibrary& GetCurrentSoundClipLibrary();
    MediaClipLibrary& GetCurrentMediaClipLibrary();
    SkeletonLibrary& GetCurrentSkeletonLibrary();
    SkeletalAnimationLibrary& GetCurrentSkeletalAnimationLibrary();
    MeshLibrary& GetCurrentMeshLibrary();
    MaterialLibrary& GetCurrentMaterialLibrary();
    NinePatchInfoLibrary& GetCurrentNinePatchInfoLibrary();
    MaterialLibrary& GetMaterialLibrary(bool second);

    // These act on the current set, and on the libraries' elements below the reader's or writer's current one.
    bool LoadLibraries(Deserializer& in, bool prepare, bool reload);
    bool SaveLibraries(Serializer& out);
    void ClearCurrentLibraries();

    // These act on both sets.
    void GarbageCollection(bool collectSources);
    void ClearAllLibraries();

    // Ends the context registered before.
    void RegisterPlatform(std::unique_ptr<PlatformContext> context);
    PlatformContext& GetCurrentContext();

    // Has the context supply the shared assets that the load names. False after a trace for the first that it cannot
    // supply.
    bool EnsureSharedAssetsLoaded(const AssetHold& load);

    static inline LibraryManager* m_pInstance = nullptr;

private:
    using Set = std::vector<std::unique_ptr<LibraryBase>>;

    LibraryManager();
    ~LibraryManager();

    static Set CreateSet();
    static LibraryBase* Find(const Set& set, Tag type);
    static void ForEachLibrary(std::span<const Set> sets, std::span<const Tag> order,
                               const std::function<void(LibraryBase&)>& visit);
    const Set& CurrentSet() const;

    template <typename L>
    L& Current(Tag type) const {
        return static_cast<L&>(*Find(CurrentSet(), type));
    }

    Mutex m_contextMutex;  // held while the context is in use, or is changed
    std::unique_ptr<PlatformContext> m_context;
    DefaultPlatformContext m_defaultContext;
    std::array<Set, 2> m_sets;
};

}
