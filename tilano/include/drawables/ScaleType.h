#pragma once

#include <cstdint>

namespace morvik::tilano {

// How a sprite shows a texture whose shape is not its own. Stored in files; any other value acts as FullTexture.
struct ScaleType {
    enum Enum : int32_t {
        FullTexture = 0,  // as Stretch, but with the padding of the stored data
        Fill = 1,         // covers the sprite, and is cropped
        Fit = 2,          // lies wholly inside the sprite
        FitWidth = 3,     // as wide as the sprite, cropped if that makes it too high
        FitHeight = 4,    // as high as the sprite, cropped if that makes it too wide
        Stretch = 5,
        Repeat = 6,      // as often as the node is scaled, also by layout
        Center = 7,      // as ActualSize, and sets both alignments to Center
        ActualSize = 8,  // one texel a unit
    };
};

// Where a texture lies in the room that is left, or which part of it survives cropping. A number between two of these
// is a place between them.
struct HorizontalAlignment {
    enum Enum : int32_t { Left = 0, Center = 1, Right = 2 };
};

struct VerticalAlignment {
    enum Enum : int32_t { Top = 0, Center = 1, Bottom = 2 };
};

}
