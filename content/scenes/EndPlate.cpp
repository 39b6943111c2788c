#include "content/scenes/EndPlate.h"

#include "content/scenes/Nodes.h"
#include "highlight/theme/SceneNames.h"

#include <cmath>

namespace morvik::content {

using namespace tilano;

namespace {

constexpr int kFrames = 90;
constexpr int kContentEnd = 9;  // a short video stands still from here on; the film goes on for a bar and a half
constexpr int kDark = 10;
constexpr int kEmblemIn = 10;
constexpr int kEmblemOut = 74;
constexpr int kLast = kFrames - 1;

constexpr Color kGold = Rgb(0xFFE2A8);

Color PaintRing(Vector2 at) {
    return Faded(kGold, 0.85f * SmoothStep(0.018f, 0.006f, std::abs(at.Length() - 0.95f)));
}

// Four points with hollow sides, in a halo.
Color PaintStar(Vector2 at) {
    const float reach = std::pow(std::abs(at.x), 0.56f) + std::pow(std::abs(at.y), 0.56f);
    const float body = SmoothStep(0.9f, 0.87f, reach);
    const float halo = 0.35f * std::pow(SmoothStep(1, 0, at.Length()), 2.0f);
    return Faded(Mix(kGold, Color::White, SmoothStep(0.8f, 0.2f, reach)), std::max(body, halo));
}

// Of about the size at which it is seen, or its edges would be jagged. Each pixel is the mean of what it covers.
Canvas SmallStar() {
    constexpr int kPixels = 64;
    constexpr float kOffsets[] = {-0.75f, -0.25f, 0.25f, 0.75f};  // from the middle of a pixel, whose sides are at 1
    const auto paint = [&](Vector2 at) {
        Color sum{0, 0, 0, 0};
        for (const float x : kOffsets) {
            for (const float y : kOffsets) {
                sum = sum + PaintStar(at + Vector2{x, y} / kPixels);
            }
        }
        return sum * (1.0f / 16);
    };
    return {{kPixels, kPixels}, paint};
}

// It grows into place from that frame on, and fades with the end of the film.
Sprite& AddEmblemPart(Timeline& plate, Vector2 offset, float size, const Canvas& image, uint32_t start) {
    Sprite& part = AddImage(plate, kMiddle + offset, {size, size}, image);
    Animate(
        part.Opacity,
        {{start, 0}, {start + 14, 1, Interpolate::InOutSine}, {kEmblemOut, 1}, {kLast - 1, 0, Interpolate::InOutSine}});
    Animate(part.Scale, {{start, Zoom(0.6f)}, {kLast, Zoom(1), Interpolate::OutQuart}});
    return part;
}

}

Ref<Timeline> MakeEndPlate() {
    const Ref<Timeline> plate = MakeClock(u"End plate", kFrames);
    MarkBegin(*plate);
    plate->Markers.Reference().push_back({.name = zarvo::kMediaEndMarker, .startFrame = kContentEnd});

    Animate(AddContainer(*plate, u"Film").Position, {{kDark, {}}, {kDark + 1, At(kOffstage)}});
    Animate(AddPanel(*plate, kMiddle, kScreen, Color::Black).Opacity, {{0, 0}, {kDark, 1, Interpolate::InOutSine}});

    constexpr SizeI kLarge{320, 320};
    AddEmblemPart(*plate, {}, 340, {kLarge, PaintRing}, kEmblemIn);
    Sprite& star = AddEmblemPart(*plate, {}, 270, {kLarge, PaintStar}, kEmblemIn + 4);
    Animate(star.Rotation, {{kEmblemIn, Turn(-60)}, {kEmblemOut, Turn(0), Interpolate::OutCubic}});
    AddEmblemPart(*plate, {70, -70}, 76, SmallStar(), kEmblemIn + 20);
    return plate;
}

}
