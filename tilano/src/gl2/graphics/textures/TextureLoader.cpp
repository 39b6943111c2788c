/*
 * Gives a TextureGL2 an Image as its delegate, which leaves the upload to the first PreRender.
 * Premultiply is set on the texture beforehand, because the delegate has no answer of its own and
 * asks its owner.
 */
#include "gl2/graphics/textures/TextureLoader.h"

#include "gl2/graphics/textures/ImageTextureDelegate.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "jni/JObject.h"

namespace morvik::tilano {

Texture::FutureTexture TextureLoader::Load(const Ref<const IImage>& image, const Ref<Texture>& texture) {
    const auto* bitmapImage = dynamic_cast<const Image*>(image.get());
    auto* target = dynamic_cast<TextureGL2*>(texture.get());
    if (!bitmapImage || !target) {
        return Future<Ref<Texture>>::Resolved(nullptr);
    }
    // A bitmap's colours are multiplied by its alpha.
    const JavaBitmap& bitmap = bitmapImage->GetBitmap();
    target->Premultiply = bitmap && bitmap.Call<bool>("hasAlpha");
    target->SetDelegate(MakeRef<ImageTextureDelegate>(target, *bitmapImage));
    return Future<Ref<Texture>>::Resolved(texture);
}

}
