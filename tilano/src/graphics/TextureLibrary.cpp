/*
 * Gathers textures under the lock, then releases the file-mapped ones after unlocking, while the
 * list's references keep them alive.
 */
#include "graphics/TextureLibrary.h"

namespace morvik::tilano {

void TextureLibrary::ReleaseTexture() {
    AutoMutex lock(GetLock());
    List<Ref<Texture>> textures = GetCollection();
    GetStreamSourceCollection()->AppendLoaded(textures);
    lock.Unlock();
    for (const auto& texture : textures) {
        if (texture->IsFileMapped()) {
            texture->ReleaseTexture();
        }
    }
}

}
