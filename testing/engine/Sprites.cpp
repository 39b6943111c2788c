/*
 * Makes textures from colours given as numbers, and timelines and sprites to show them. Textures
 * made from a colour function get an ID and enter the current library, so that they survive the
 * trip through bytes that Reloaded makes; those made from a row do neither. Channels is the one
 * place where a colour is taken apart, for texels and sprites alike.
 */
#include "testing/engine/Sprites.h"

#include "content/LibraryManager.h"
#include "graphics/TextureLibrary.h"
#include "testing/engine/SceneFiles.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

namespace morvik::test {

using namespace tilano;

namespace {

// Shifts give the same byte order on any machine: 0x11223344 becomes 0x11, 0x22, 0x33, 0x44, which
// is red first, as RGBA8888 wants it.
std::array<uint8_t, 4> Channels(uint32_t color) {
    return {uint8_t(color >> 24), uint8_t(color >> 16), uint8_t(color >> 8), uint8_t(color)};
}

}

Ref<Texture> MakeTexture(int width, int height, const std::function<uint32_t(int x, int y)>& colorAt) {
    std::vector<std::array<uint8_t, 4>> pixels;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            pixels.push_back(Channels(colorAt(x, y)));
        }
    }
    static uint32_t lastId = 0;
    // Bytes from one row to the next, with no padding: a width of 3 gives 12.
    const int stride = width * static_cast<int>(sizeof pixels[0]);
    const auto texture = Texture::CreateTexture(width, height, TextureFormat::RGBA8888, pixels.data(), stride);
    texture->ID = ++lastId;
    texture->CalculateTransparency();
    LibraryManager::Instance().GetCurrentTextureLibrary().Add(texture, false);
    return texture;
}

Ref<Texture> MakePlainTexture(int width, int height, uint32_t color) {
    return MakeTexture(width, height, [=](int, int) { return color; });
}

Ref<Texture> MakeTexture(const std::vector<uint32_t>& row, bool premultiplied) {
    std::vector<std::array<uint8_t, 4>> pixels(row.size());
    std::ranges::transform(row, pixels.begin(), Channels);
    const int width = static_cast<int>(row.size());
    const int stride = width * static_cast<int>(sizeof pixels[0]);
    const auto texture = Texture::CreateTexture(width, 1, TextureFormat::RGBA8888, pixels.data(), stride);
    // This only marks the texture. The texels stay as given, so the caller passes colours that are
    // already multiplied.
    texture->Premultiply = premultiplied;
    return texture;
}

Ref<Texture> MakeQuadrants(int width, int height) {
    return MakeTexture(width, height, [=](int x, int y) {
        using namespace colors;
        // Halves round down: a width of 5 has two columns on the left and three on the right.
        const bool left = x < width / 2;
        return y < height / 2 ? (left ? kRed : kGreen) : (left ? kBlue : kWhite);
    });
}

Ref<Timeline> MakeScene(int width, int height, Node* parent) {
    const auto scene = AddNode<Timeline>(parent, u"Scene");
    scene->Dimensions = {width, height};
    // At one frame a second, a time step in seconds is also the number of frames.
    scene->FramesPerSecond = 1;
    scene->InFrame = 0;
    scene->TimelineInFrame = 0;
    scene->TimelineDuration = 100;
    return scene;
}

Ref<Timeline> Reloaded(Timeline& scene) {
    return LoadScene(SceneBytes(scene));
}

Ref<Sprite> AddSprite(Node& parent, const RectangleI& area, const Ref<Texture>& texture) {
    const auto sprite = AddNode<Sprite>(&parent, u"Sprite");
    sprite->Position = {static_cast<RealFloat>(area.left), static_cast<RealFloat>(area.top), 0};
    sprite->Size = {area.Width(), area.Height()};
    sprite->SetTexture(texture);
    return sprite;
}

Ref<Sprite> AddSprite(Node& parent, const RectangleI& area, uint32_t color) {
    const auto [r, g, b, a] = Channels(color);
    // The typed empty reference selects the overload for textures, and the sprite shows its colour
    // alone.
    const auto sprite = AddSprite(parent, area, Ref<Texture>());
    // Bytes become fractions: 0xff0000ff gives (1, 0, 0, 1), and a channel of 0x80 about 0.502.
    sprite->SetColor({r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f});
    return sprite;
}

Quaternion Turn(RealFloat degrees) {
    // A quaternion holds half the angle: for 90 degrees, z and w are both about 0.707.
    const RealFloat half = degrees * Camera::kRadiansPerDegree / 2;
    return {.x = 0, .y = 0, .z = std::sin(half), .w = std::cos(half)};
}

}
