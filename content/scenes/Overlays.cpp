/*
 * Makes the ornaments that lie over a theme's pictures. Each public function only packs its
 * settings into a function, and the nodes come into being when that is called with a root
 * timeline. The moving ones put their sprites on a clock of one round and write the keyframes for
 * it in advance, so what is seen at the end of a round has to match its start. Random values are
 * drawn while building, not during playback.
 */
#include "content/scenes/Overlays.h"

#include "content/Chance.h"
#include "content/scenes/Nodes.h"
#include "drawables/effects/LayerBlendEffect.h"
#include "highlight/controls/ZarvoBase.h"
#include "highlight/theme/SceneNames.h"

#include <cmath>

namespace morvik::content {

using namespace tilano;

namespace {

constexpr int kBarsPerRound = 8;
// 432 frames, or 14.4 seconds at 30 a second.
constexpr int kRoundFrames = kBarsPerRound * 54;

// The player finds the layers that it is to start and to repeat by their names.
Timeline& AddLoop(Timeline& root, const String& name) {
    return AddClock(root, name + u" " + zarvo::kLoop, kRoundFrames);
}

Timeline& AddMotionLayer(Timeline& root, const String& name) {
    return AddClock(root, zarvo::ZarvoBase::GetGlobalMotionSuppressionDefaultPrefix() + name, kRoundFrames);
}

// `valueAt` is given the share of the round, and must end as it starts.
template <class T, class Function>
void Repeat(BaseAnimatedProperty<T>& property, Function valueAt) {
    AnimateByShare(property, kRoundFrames, valueAt);
}

float Wave(float turns) {
    // It is back at its start when `turns` has grown by a whole number, so a share of the round
    // has to be multiplied by one.
    return std::sin(2 * kPi * turns);
}

float Fraction(float value) {
    return value - std::floor(value);
}

Canvas Glow(Color color) {
    return {{128, 128}, [=](Vector2 at) { return Faded(color, std::pow(SmoothStep(1, 0, at.Length()), 1.5f)); }};
}

// Lets it fall through the screen `falls` times a round. It is hidden while it goes back up.
void LetFall(Sprite& flake, Chance& chance, float x, int falls) {
    constexpr float kMargin = 60;
    const float head = chance.Between(0, 1);
    const float sway = chance.Between(15, 50);
    const float wind = chance.Between(-60, 140);
    // With a head of 0.7 and 3 falls, a share of 0.2 gives 1.3 and so 0.3 of the way. As `falls`
    // is whole, share 1 is back where share 0 began.
    const auto fallen = [=](float share) { return Fraction(head + share * falls); };
    Repeat(flake.Position, [=](float share) {
        const float way = fallen(share);
        return At({x + wind * way + sway * Wave(2 * way + head), std::lerp(-kMargin, kScreen.y + kMargin, way)});
    });
    // Seen from 0.02 to 0.98 of the way, which is from 36 above the screen to 36 below it, so the
    // switch happens out of sight.
    Repeat(flake.Opacity, [=](float share) { return std::abs(fallen(share) - 0.5f) < 0.48f ? 1.0f : 0.0f; });
}

// Mostly to the sides, away from faces.
float SidewardPlace(Chance& chance) {
    const float even = chance.Between(-1, 1);
    // An exponent below 1 pushes values outwards: 0.25 becomes about 0.54, which is x = 1474
    // instead of 1200.
    return kMiddle.x * (1 + std::copysign(std::pow(std::abs(even), 0.45f), even));
}

// Shows it once a round, for that many frames.
void Blink(Sprite& sprite, Chance& chance, float frames, float opacity) {
    // Keeps the first and the last frame of the round dark, so nothing shows where it starts
    // again.
    const float start = chance.Between(1, kRoundFrames - frames - 1);
    Animate(sprite.Opacity, 0, kRoundFrames, [&](float frame) {
        // A fresh draw for each visible frame makes it flicker between half and full `opacity`.
        return start <= frame && frame < start + frames ? opacity * chance.Between(0.5f, 1) : 0;
    });
}

}

Overlay Vignette(Color color) {
    return [=](Timeline& root) {
        // A corner lies at about 1.41 and gets some 93% of the colour's opacity.
        const auto paint = [=](Vector2 at) { return Faded(color, SmoothStep(0.7f, 1.55f, at.Length())); };
        AddImage(root, kMiddle, kScreen, {{320, 180}, paint});
    };
}

Overlay NeonTubes(Color upper, Color lower) {
    return [=](Timeline& root) {
        constexpr float kInset = 34;
        constexpr Vector2 kTubeSize{kScreen.x * 0.8f, 110};
        Timeline& layer = AddLoop(root, u"Tubes");
        for (const auto& [color, side] : {std::pair{upper, -1.0f}, {lower, 1.0f}}) {
            const auto paint = [=](Vector2 at) {
                const float core = SmoothStep(0.08f, 0.02f, std::abs(at.y));
                const float halo = 0.8f * std::pow(1 - std::abs(at.y), 3.0f);
                return Faded(Mix(color, Color::White, 0.75f * core), std::max(core, halo) * (1 - at.x * at.x));
            };
            Sprite& tube = AddImage(layer, kMiddle, kTubeSize, {{128, 110}, paint});
            // The upper tube stays at y = 34 and the lower at 1046. `side` also flips the sway, so
            // they move in opposite directions.
            Repeat(tube.Position, [=](float share) {
                return At(kMiddle + Vector2{0.4f * kMiddle.x * Wave(2 * share), kMiddle.y - kInset} * side);
            });
            // The quarter turn puts the peak of 1 on the first frame of each bar, with 0.6 halfway
            // through.
            Repeat(tube.Opacity, [](float share) { return 0.8f + 0.2f * Wave(kBarsPerRound * share + 0.25f); });
        }
    };
}

Overlay LightLeaks(Color left, Color right) {
    return [=](Timeline& root) {
        Timeline& layer = AddMotionLayer(root, u"Light");
        for (const auto& [color, side] : {std::pair{left, -1.0f}, {right, 1.0f}}) {
            Sprite& leak = AddImage(layer, kMiddle, {1300, 1700}, Glow(color));
            AddEffect<LayerBlendEffect>(leak, [](auto& blend) { blend.BlendMode = BlendMode::Screen; });
            Repeat(leak.Position, [=](float share) {
                // Centred on the side edges, at x = 0 and 1920 give or take 90, so about half of
                // each glow is seen.
                return At(kMiddle + Vector2{kMiddle.x + 90 * Wave(2 * share), 330 * Wave(share + 0.2f)} * side);
            });
            // `side` sets the two against each other: one is at 1 when the other is at 0.2.
            Repeat(leak.Opacity, [=](float share) { return 0.6f + 0.4f * side * Wave(2 * share + 0.6f); });
        }
    };
}

Overlay Snow() {
    return [](Timeline& root) {
        constexpr int kFlakes = 48;
        const Canvas image({32, 32}, [](Vector2 at) { return Rgb(0xFFFFFF, 0.8f * SmoothStep(1, 0.2f, at.Length())); });
        Timeline& layer = AddLoop(root, u"Snow");
        Chance chance;
        for (int flake = 0; flake < kFlakes; ++flake) {
            // Squaring favours small flakes: 0.5 becomes 0.25 and a size of 16.75. The large ones
            // also fall faster, which gives depth.
            const float nearness = std::pow(chance.Between(0, 1), 2.0f);
            const float size = std::lerp(11.0f, 34.0f, nearness);
            const float x = chance.Between(-50, kScreen.x);
            LetFall(AddImage(layer, kMiddle, {size, size}, image), chance, x, nearness > 0.4f ? 3 : 2);
        }
    };
}

Overlay Confetti(std::vector<Color> colors) {
    return [=](Timeline& root) {
        constexpr size_t kPieces = 40;
        Timeline& layer = AddLoop(root, u"Confetti");
        Chance chance;
        for (size_t index = 0; index < kPieces; ++index) {
            const Canvas paper({16, 16}, [&](Vector2 at) {
                // `colors` must not be empty, as its size is the divisor.
                return Faded(colors[index % colors.size()], SmoothStep(1, 0.75f, std::max(at.x * at.x, at.y * at.y)));
            });
            const float length = chance.Between(26, 46);
            const float pose = chance.Between(0, 1);
            // Spins and flips are whole numbers, or the paper would jump to another pose when the
            // round starts again.
            const float spins = std::round(chance.Between(-7, 7));
            const float flips = std::round(chance.Between(8, 15));
            const float x = SidewardPlace(chance);
            Sprite& piece = AddImage(layer, kMiddle, {length, length * 0.6f}, paper);
            LetFall(piece, chance, x, index % 2 == 0 ? 3 : 4);
            Repeat(piece.Rotation, [=](float share) { return Turn(360 * (pose + spins * share)); });
            // The height goes between 0.2 and 1, so the piece seems to tumble but never vanishes.
            Repeat(piece.Scale, [=](float share) { return Vector3{1, 0.6f + 0.4f * Wave(pose + flips * share), 1}; });
        }
    };
}

Overlay FilmWear() {
    return [](Timeline& root) {
        constexpr int kScratches = 10;
        constexpr int kSpecks = 44;
        Timeline& layer = AddLoop(root, u"Wear");
        Chance chance;
        for (int scratch = 0; scratch < kScratches; ++scratch) {
            const float x = SidewardPlace(chance);
            Sprite& line = AddPanel(layer, kMiddle, {2, kScreen.y}, Rgb(0xFFF4DC));
            // The jitter lets the round end a little off its start, but Blink keeps the line dark
            // there.
            Repeat(line.Position,
                   [&](float share) { return At({x + 25 * Wave(9 * share) + chance.Between(-2, 2), kMiddle.y}); });
            Blink(line, chance, chance.Between(12, 40), 0.3f);
        }
        for (int speck = 0; speck < kSpecks; ++speck) {
            const Vector2 place{chance.Between(0, kScreen.x), chance.Between(0, kScreen.y)};
            const Vector2 size{chance.Between(8, 16), chance.Between(10, 34)};
            Sprite& dust = AddImage(layer, place, size, Glow(Rgb(0x1A1008)));
            dust.Rotation = Turn(chance.Between(0, 180));
            Blink(dust, chance, 2, 0.9f);
        }
    };
}

}
