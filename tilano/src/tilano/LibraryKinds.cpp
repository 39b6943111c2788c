// The part of the library manager that knows the libraries' classes. It orders them by their tags, not as here.

#include "content/LibraryManager.h"
#include "content/SharedAsset.h"
#include "drawables/meshes/MeshBase.h"
#include "drawables/meshes/SkeletalAnimation.h"
#include "drawables/meshes/Skeleton.h"
#include "drawables/ninepatch/NinePatchInfo.h"
#include "graphics/TextureLibrary.h"
#include "material/MaterialLibrary.h"
#include "media/MediaClip.h"
#include "media/SoundClip.h"
#include "text/fonts/FontLibrary.h"
#include "text/fonts/FontTTFData.h"

namespace morvik::tilano {

// Builds one complete set, with a new library of every kind, owned by the set. A new kind of
// library needs a line here as well as a getter below, or the lookup by its tag finds nothing.
LibraryManager::Set LibraryManager::CreateSet() {
    Set set;
    set.push_back(std::make_unique<SharedAssetLibrary>());
    set.push_back(std::make_unique<TextureLibrary>());
    set.push_back(std::make_unique<FontLibrary>());
    set.push_back(std::make_unique<FontTTFLibrary>());
    set.push_back(std::make_unique<SoundClipLibrary>());
    set.push_back(std::make_unique<MediaClipLibrary>());
    set.push_back(std::make_unique<SkeletonLibrary>());
    set.push_back(std::make_unique<SkeletalAnimationLibrary>());
    set.push_back(std::make_unique<MeshLibrary>());
    set.push_back(std::make_unique<MaterialLibrary>());
    set.push_back(std::make_unique<NinePatchInfoLibrary>());
    return set;
}

// Like the getters that follow, this looks in the current set for the library with the given tag.
// The tag and the type must name the same class, because the string is what selects the library
// and the type is what the caller gets.
SharedAssetLibrary& LibraryManager::GetCurrentSharedAssetLibrary() {
    return Current<SharedAssetLibrary>("SharedAssetLibrary");
}

TextureLibrary& LibraryManager::GetCurrentTextureLibrary() {
    return Current<TextureLibrary>("TextureLibrary");
}

// Returns a Reference built around the library instead of a plain reference, unlike the other
// getters, so callers should keep that object for as long as they work with the fonts.
FontLibrary::Reference LibraryManager::GetCurrentFontLibrary() {
    return FontLibrary::Reference(Current<FontLibrary>("FontLibrary"));
}

FontTTFLibrary& LibraryManager::GetCurrentFontTTFLibrary() {
    return Current<FontTTFLibrary>("FontTTFLibrary");
}

SoundClipLibrary& LibraryManager::GetCurrentSoundClipLibrary() {
    return Current<SoundClipLibrary>("SoundClipLibrary");
}

MediaClipLibrary& LibraryManager::GetCurrentMediaClipLibrary() {
    return Current<MediaClipLibrary>("MediaClipLibrary");
}

SkeletonLibrary& LibraryManager::GetCurrentSkeletonLibrary() {
    return Current<SkeletonLibrary>("SkeletonLibrary");
}

SkeletalAnimationLibrary& LibraryManager::GetCurrentSkeletalAnimationLibrary() {
    return Current<SkeletalAnimationLibrary>("SkeletalAnimationLibrary");
}

MeshLibrary& LibraryManager::GetCurrentMeshLibrary() {
    return Current<MeshLibrary>("MeshLibrary");
}

MaterialLibrary& LibraryManager::GetCurrentMaterialLibrary() {
    return Current<MaterialLibrary>("MaterialLibrary");
}

NinePatchInfoLibrary& LibraryManager::GetCurrentNinePatchInfoLibrary() {
    return Current<NinePatchInfoLibrary>("NinePatchInfoLibrary");
}

// Chooses the set by argument and not by what is current, so Graphics::Initialize can prepare both
// in turn: false is index 0 and true is index 1. The cast is not checked at run time and relies on
// CreateSet having put a MaterialLibrary under this tag into each set.
MaterialLibrary& LibraryManager::GetMaterialLibrary(bool second) {
    return static_cast<MaterialLibrary&>(*Find(m_sets[second], "MaterialLibrary"));
}

}
