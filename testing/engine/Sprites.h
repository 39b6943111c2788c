#pragma once

// Small scenes of sprites. An engine must be running. Colours are 0xRRGGBBAA, as in a Picture.

#include "drawables/Sprite.h"
#include "drawables/effects/WipeEffect.h"
#include "scene/timeline/Timeline.h"

#include <functional>
#include <vector>

namespace morvik::test {

namespace colors {

inline constexpr uint32_t kBlack = 0x000000ff;
inline constexpr uint32_t kWhite = 0xffffffff;
inline constexpr uint32_t kRed = 0xff0000ff;
inline constexpr uint32_t kGreen = 0x00ff00ff;
inline constexpr uint32_t kBlue = 0x0000ffff;

}

// A texture of the current library, so that it is saved with a scene.
Ref<tilano::Texture> MakeTexture(int width, int height, const std::function<uint32_t(int x, int y)>& colorAt);
Ref<tilano::Texture> MakePlainTexture(int width, int height, uint32_t color);
// One row of texels, in no library.
Ref<tilano::Texture> MakeTexture(const std::vector<uint32_t>& row, bool premultiplied = false);
// Red and green above, blue and white below.
Ref<tilano::Texture> MakeQuadrants(int width, int height);

// A timeline of that size that loops over the frames 0 to 99, one a second. It is attached if there is a parent.
Ref<tilano::Timeline> MakeScene(int width, int height, tilano::Node* parent = nullptr);
// What a file of the scene loads as.
Ref<tilano::Timeline> Reloaded(tilano::Timeline& scene);

// As the parent's last child: behind the others.
Ref<tilano::Sprite> AddSprite(tilano::Node& parent, const RectangleI& area, const Ref<tilano::Texture>& texture);
Ref<tilano::Sprite> AddSprite(tilano::Node& parent, const RectangleI& area, uint32_t color);

// Lets `describe` fill in a new effect, and adds that. A wipe has its texture made.
template <class E, class Function>
void AddEffect(tilano::TransformNode& node, Function describe) {
    const auto effect = MakeRef<E>();
    describe(*effect);
    if constexpr (std::is_base_of_v<tilano::WipeEffect, E>) {
        effect->SetNode(&node);
        effect->Initialize();
    }
    node.AddEffect(effect);
}

// A turn in the plane of the screen, clockwise.
Quaternion Turn(RealFloat degrees);

}
