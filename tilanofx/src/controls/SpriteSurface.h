#pragma once

#include "drawables/Sprite.h"

// What the controls share whose sprite shows the pictures of a Java producer. Under the host lock; null gives null.
namespace morvik::fx::controls {

// The sprite's texture. If it has none, it first gets one of its own size and that format, without pixels.
Ref<tilano::Texture> EnsureTexture(tilano::Sprite* sprite, tilano::TextureFormat format);

// A new surface texture that fills this texture from now on, in the place of any earlier one.
tilano::JavaSurfaceTexture OpenSurface(tilano::Texture* texture);

}
