#include "tilano/EngineTypes.h"

#include "core/registry/ClassFactory.h"

namespace morvik::tilano {

void RegisterEngineTypes([[maybe_unused]] IClassFactory& factory) {
    // The scene graph

    // Drawables, text, assets and media

    // Effects

    // Meshes, font data, nine-patches and links

    // Material blocks

    // Render objects

    // Skeletons, particles, nine-patch data and shared assets
}

}
