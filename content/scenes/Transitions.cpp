/*
 * Builds the scenes that lead from one picture to the next. Each kind of transition is returned as
 * a name, a length and a function that has yet to run. AddTransition makes a clock with four
 * layers, marks the cut at half its length, and then runs that function on a TransitionStage. The
 * function puts its own sprites on the layers and animates them by the share of time passed.
 */
#include "content/scenes/Transitions.h"

#include "content/scenes/Nodes.h"
#include "drawables/effects/LayerBlendEffect.h"
#include "highlight/controls/ZarvoTransition.h"
#include "highlight/generator/BrevanRules.h"
#include "view/ControlInformation.h"

#include <cmath>
#include <stdexcept>

namespace morvik::content {

using namespace tilano;

// A transition while it is built. All is timed by the share of it that has passed, from 0 to 1.
struct TransitionStage {
    // Both pictures and the layers around them are listed in the order in which they lie on each
    // other, the lowest first.
    Timeline& from;
    Timeline& between;  // for what lies over the old picture and under the new one
    Timeline& to;
    Timeline& above;
    int frames;
    // The theme's frame, for transitions that must draw it once more above the pictures.
    Frame frame;

    template <class T, class Function>
    void Drive(BaseAnimatedProperty<T>& property, Function valueAt) const {
        // Callers pass functions that refer to their own locals, so valueAt has to be used up
        // before this returns and must not be stored.
        AnimateByShare(property, frames, valueAt);
    }

    void Reveal(Timeline& layer, const std::function<Shapes(float share)>& shapesAt) const {
        // ClipTo counts in frames. As passed is a float, the division keeps its fraction.
        ClipTo(layer, frames, [&](float passed) { return shapesAt(passed / frames); });
    }
};

namespace {

// Longer than any line across the screen.
constexpr float kFar = 2400;

// From one side of the screen to the other, measured along that heading.
float Span(float heading) {
    // How much room the screen takes up along the heading: its width at 0 degrees, its height at
    // 90, and about 0.71 times their sum at 45. The absolute values make opposite headings equal.
    const Vector2 way = Heading(heading);
    return std::abs(way.x) * kScreen.x + std::abs(way.y) * kScreen.y;
}

// Moved by this much, a screen-sized picture just touches the place it left, at any angle. That is
// why a pushed picture and the one pushing it show no gap.
Vector2 Crossing(float heading) {
    return Heading(heading) * Span(heading);
}

// Only the new picture fades. The old one stays opaque beneath it, so nothing behind the two
// shines through halfway.
void FadeIn(TransitionStage& stage, Interpolate::Function easing) {
    constexpr float kFaintest = 0.001f;  // keeps the new segment's clock running
    stage.Drive(stage.to.Opacity, [=](float share) { return std::max(kFaintest, Ease(easing, share)); });
    // Each sprite fades by itself, so the new picture would show through its own frame.
    stage.frame.AddTo(stage.above);
}

// The old picture goes that share of the new one's way.
void SlideIn(TransitionStage& stage, float heading, float givingWay) {
    // With a heading of 0 and a screen of width W, the new picture goes from -W to 0, and the old
    // one from 0 to W times givingWay. Halfway the new one is at -W/2, and the old one at W/2 for
    // a push or W/8 for a cover.
    const auto travelled = [=](float share) { return Crossing(heading) * Ease(Interpolate::InOutCubic, share); };
    ClipToScreen(stage.to);
    stage.Drive(stage.from.Position, [&](float share) { return At(travelled(share) * givingWay); });
    stage.Drive(stage.to.Position, [&](float share) { return At(travelled(share) - Crossing(heading)); });
}

// The panel lies in the layer between the pictures, so it darkens the old one and leaves the new
// one as it is.
void ShadeOldPicture(TransitionStage& stage) {
    constexpr float kDarkest = 0.5f;
    Sprite& shade = AddPanel(stage.between, kMiddle, kScreen, Color::Black);
    stage.Drive(shade.Opacity, [](float share) { return kDarkest * Ease(Interpolate::InOutSine, share); });
}

struct SoftLine {
    Color color;
    float width;
};

constexpr SoftLine kShadow{Rgb(0x000000), 10};

// A mask's edge has steps. This hides them, where it lies along the edge.
Sprite& AddSoftLine(Timeline& parent, const SoftLine& kind, float length, float degrees) {
    // With its bounds reversed, SmoothStep falls as the distance grows: full colour in the middle
    // of the line, half of it at 0.5, none at 1. The image is one pixel long because the colour
    // changes only across the line.
    const auto paint = [&](Vector2 at) { return Faded(kind.color, SmoothStep(1, 0, std::abs(at.y))); };
    Sprite& line = AddImage(parent, kMiddle, {length, kind.width}, {{1, 16}, paint});
    line.Rotation = Turn(degrees);
    return line;
}

// One corner every 5 degrees. SoftenCircle lays a sprite on each side, so a higher number also
// costs more sprites.
constexpr int kCircleCorners = 72;

// A radius of 0 puts all corners on the middle, which leaves nothing to see at the start.
Outline Circle(float radius) {
    Outline circle;
    for (int corner = 0; corner < kCircleCorners; ++corner) {
        circle.push_back(kMiddle + Heading(360.0f * corner / kCircleCorners) * radius);
    }
    return circle;
}

// Lays a soft line on each side of the polygon that Circle makes for the same radius, and keeps it
// there while the radius grows. radiusAt must be greatest at 1 and not 0 there, since the lines
// are made for that size and then scaled down.
void SoftenCircle(const TransitionStage& stage, const SoftLine& kind,
                  const std::function<float(float share)>& radiusAt) {
    // Half of what a side spans, 2.5 degrees. A side is 2 r sin of it long, and its middle lies r
    // cos of it from the centre, a little nearer than the corners.
    constexpr float kHalfAngle = kPi / kCircleCorners;
    const float longest = 2 * radiusAt(1) * std::sin(kHalfAngle);
    for (int side = 0; side < kCircleCorners; ++side) {
        // Towards the middle of the side, which is 2.5 degrees for the first one. The line itself
        // lies across that heading, hence the 90 degrees more below.
        const float heading = 360 * (side + 0.5f) / kCircleCorners;
        Sprite& line = AddSoftLine(stage.above, kind, longest, heading + 90);
        stage.Drive(line.Position, [&](float share) {
            return At(kMiddle + Heading(heading) * (radiusAt(share) * std::cos(kHalfAngle)));
        });
        // Only the length shrinks with the circle; the softness across the edge keeps its width.
        stage.Drive(line.Scale, [&](float share) { return Vector3{radiusAt(share) / radiusAt(1), 1, 1}; });
    }
}

}

// ---- Fades

Transition CrossFade(int frames) {
    return {u"Cross-fade", frames, [](TransitionStage& stage) { FadeIn(stage, Interpolate::InOutSine); }};
}

Transition Dip(int frames, Color color) {
    const auto animate = [=](TransitionStage& stage) {
        // The pictures change places during the last frame before the cut, while the colour hides them.
        const float covered = 0.5f - 1.0f / frames;
        // As the number of frames is even, one of them lies exactly at 0.5, and that one already
        // belongs to the new picture.
        stage.Drive(stage.from.Position, [](float share) { return At(share < 0.5f ? Vector2{} : kOffstage); });
        stage.Drive(stage.to.Position, [](float share) { return At(share < 0.5f ? kOffstage : Vector2{}); });
        // A rise times a fall, of which one is 1 while the other changes. With 14 frames, covered
        // is 6/14: the colour is full from frame 6 to frame 7, where the pictures swap, and gone
        // at 14. It takes more than 2 frames, or the rise would have no length.
        stage.Drive(AddPanel(stage.above, kMiddle, kScreen, color).Opacity,
                    [=](float share) { return SmoothStep(0, covered, share) * SmoothStep(1, 0.5f, share); });
    };
    return {u"Dip", frames, animate};
}

Transition Flare(int frames, Color color) {
    const auto animate = [=](TransitionStage& stage) {
        FadeIn(stage, Interpolate::InOutCubic);
        Sprite& light = AddPanel(stage.above, kMiddle, kScreen, color);
        // Screen blending only brightens, so at the peak the pictures still show through any
        // colour short of white.
        AddEffect<LayerBlendEffect>(light, [](auto& blend) { blend.BlendMode = BlendMode::Screen; });
        stage.Drive(light.Opacity, [](float share) { return SmoothStep(0.5f, 0, std::abs(share - 0.5f)); });
    };
    return {u"Flare", frames, animate};
}

Transition ZoomThrough(int frames) {
    const auto animate = [](TransitionStage& stage) {
        FadeIn(stage, Interpolate::InOutQuart);
        PivotOnMiddle(stage.from);
        PivotOnMiddle(stage.to);
        // The old picture grows from 1 to 2.2 while the new one shrinks from 1.6 to 1, the size it
        // keeps. Halfway they are at 1.3 and 1.15. Neither falls below 1, which would bare the
        // edges of the screen.
        stage.Drive(stage.from.Scale, [](float share) { return Zoom(1 + 1.2f * Ease(Interpolate::InQuad, share)); });
        stage.Drive(stage.to.Scale, [](float share) { return Zoom(1.6f - 0.6f * Ease(Interpolate::OutQuad, share)); });
    };
    return {u"Zoom through", frames, animate};
}

// ---- Slides. A zoomed photo reaches beyond the screen, so the upper one is cut to it.

Transition Push(int frames, float heading) {
    // Captured by value, because the function runs in AddTransition, when this call has long
    // returned.
    return {u"Push", frames, [=](TransitionStage& stage) { SlideIn(stage, heading, /*givingWay=*/1); }};
}

Transition Cover(int frames, float heading) {
    const auto animate = [=](TransitionStage& stage) {
        SlideIn(stage, heading, /*givingWay=*/0.25f);
        ShadeOldPicture(stage);
    };
    return {u"Cover", frames, animate};
}

Transition Toss(int frames, float heading, float spin) {
    const auto animate = [=](TransitionStage& stage) {
        constexpr float kClearance = 1.3f;  // of its turned corners, before it sets off
        // The curve is entered late and left early, so the card is already moving on the first
        // frame. About 0.69 of the way is left at 0, and some 0.000003 at 1, too little to see.
        const auto wayLeft = [](float share) {
            return 1 - Ease(Interpolate::OutCubic, SmoothStep(-0.3f, 1.1f, share));
        };
        // Divided by what is left at 0, so that the card begins exactly 1.3 crossings away.
        const Vector2 start = Crossing(heading) * (-kClearance / wayLeft(0));
        ClipToScreen(stage.to);
        ShadeOldPicture(stage);
        stage.frame.AddTo(stage.above, /*antiAliased=*/true);  // hides the steps of the card's slanted edges
        // The picture and the frame above it are separate layers. The same curves on both hold
        // them together as one card.
        for (Timeline* card : {&stage.to, &stage.above}) {
            PivotOnMiddle(*card);
            // Once the pivot is on the middle, the position is that of the middle, so it ends at
            // kMiddle and not at zero as in the slides.
            stage.Drive(card->Position, [&](float share) { return At(kMiddle + start * wayLeft(share)); });
            stage.Drive(card->Rotation, [=](float share) { return Turn(spin * SmoothStep(1, 0.1f, share)); });
            stage.Drive(card->Scale, [](float share) { return Zoom(0.8f + 0.2f * SmoothStep(0.3f, 1, share)); });
        }
    };
    return {u"Toss", frames, animate};
}

// ---- Wipes

Transition Wipe(int frames, float heading, std::vector<Color> bands, float bandWidth) {
    const auto animate = [=](TransitionStage& stage) {
        constexpr float kLap = 2;  // of each band over what follows it: that hides the steps of the mask's edge
        // Half the way of the edge, which has to start and end with all bands out of sight. If the
        // span is 1000 and there are two bands of 50, reach is 552 and the edge runs from -602 to
        // 502. The foremost band then starts with its front at -500, lap included, and the
        // hindmost ends with its back at 500.
        const float reach = (Span(heading) + bandWidth * bands.size()) / 2 + kLap;
        const auto beforeEdge = [&](float share, float distance) {
            const float edge = reach * (2 * Ease(Interpolate::InOutSine, share) - 1) - bandWidth * bands.size() / 2;
            return kMiddle + Heading(heading) * (edge + distance);
        };
        // The box is centred half its own length behind the edge, so its front side lies on the
        // edge and it covers all that has been passed.
        stage.Reveal(stage.to,
                     [&](float share) { return Shapes{Box(beforeEdge(share, -kFar / 2), {kFar, kFar}, heading)}; });
        for (size_t index = 0; index < bands.size(); ++index) {
            Sprite& band = AddPanel(stage.above, kMiddle, {bandWidth + 2 * kLap, kFar}, bands[index]);
            band.Rotation = Turn(heading);
            band.AntiAliased = true;
            // The first band lies next to the new picture, and the last one leads.
            stage.Drive(band.Position, [&](float share) { return At(beforeEdge(share, (index + 0.5f) * bandWidth)); });
        }
    };
    return {u"Wipe", frames, animate};
}

Transition Blinds(int frames, float heading) {
    const auto animate = [=](TransitionStage& stage) {
        constexpr int kSlats = 9;
        constexpr float kStagger = 0.4f;  // of the last slat behind the first
        const float pitch = Span(heading) / kSlats;
        const auto widthAt = [=](int slat, float share) {
            const float start = kStagger * slat / (kSlats - 1);
            // Each slat takes 0.55 of the time. The first opens from 0 to 0.55, the middle one
            // from 0.2 to 0.75 and the last from 0.4 to 0.95. Open slats are one pitch wide, so
            // they join without gaps.
            return pitch * SmoothStep(start, start + 0.95f - kStagger, share);
        };
        const auto middleOf = [=](int slat) {
            // Slat 4 lies on the middle, slat 0 four pitches before it and slat 8 four after it.
            return kMiddle + Heading(heading) * (pitch * (slat - (kSlats - 1) / 2.0f));
        };
        stage.Reveal(stage.to, [&](float share) {
            Shapes slats;
            for (int slat = 0; slat < kSlats; ++slat) {
                slats.push_back(Box(middleOf(slat), {widthAt(slat, share), kFar}, heading));
            }
            return slats;
        });
        // Two edges for each slat: edge 5, for example, is the far side of slat 2, where side is
        // +0.5.
        for (int edge = 0; edge < 2 * kSlats; ++edge) {
            const int slat = edge / 2;
            const float side = edge % 2 - 0.5f;
            Sprite& line = AddSoftLine(stage.above, kShadow, kFar, heading + 90);
            stage.Drive(line.Position, [&](float share) {
                return At(middleOf(slat) + Heading(heading) * (side * widthAt(slat, share)));
            });
            stage.Drive(line.Opacity, [&](float share) {  // neither a closed slat nor an open one has edges
                const float width = widthAt(slat, share);
                // At a width or a remaining gap of 5 the line has half its strength; from 10 on it
                // has all of it.
                return SmoothStep(0, kShadow.width, std::min(width, pitch - width));
            });
        }
    };
    return {u"Blinds", frames, animate};
}

Transition Doors(int frames, float heading) {
    const auto animate = [=](TransitionStage& stage) {
        ShadeOldPicture(stage);
        stage.Reveal(stage.to, [=](float share) {
            // Growing about the middle sends both edges outwards at once. At the full span the box
            // covers the screen at any angle.
            return Shapes{Box(kMiddle, {Span(heading) * Ease(Interpolate::InOutCubic, share), kFar}, heading)};
        });
    };
    return {u"Doors", frames, animate};
}

Transition Iris(int frames, std::optional<Color> rim) {
    const auto animate = [=](TransitionStage& stage) {
        constexpr float kRimShare = 0.06f;
        // The 8 beyond the corners of the screen makes up for the polygon's sides, which lie about
        // 1 nearer than its corners, and for the inner half of the soft line, which is 4 or 5.
        const auto radiusAt = [](float share) { return (kMiddle.Length() + 8) * Ease(Interpolate::InOutQuad, share); };
        stage.Reveal(stage.to, [&](float share) { return Shapes{Circle(radiusAt(share))}; });
        if (rim) {
            const SoftLine edge{*rim, 8};
            // The rim widens with the circle: 6 at a radius of 100, 30 at 500.
            const auto outerRadiusAt = [&](float share) { return radiusAt(share) * (1 + kRimShare); };
            AddPanel(stage.between, kMiddle, kScreen, *rim);
            // The clip holds for the whole layer between the pictures. A shade in there would be
            // cut to the circle too, so a rim takes the place of the shade.
            stage.Reveal(stage.between, [&](float share) { return Shapes{Circle(outerRadiusAt(share))}; });
            SoftenCircle(stage, edge, outerRadiusAt);
            SoftenCircle(stage, edge, radiusAt);
        } else {
            ShadeOldPicture(stage);
            SoftenCircle(stage, kShadow, radiusAt);
        }
    };
    return {u"Iris", frames, animate};
}

void AddTransition(Timeline& root, const Transition& transition, const Frame& frame, int number) {
    using zarvo::ZarvoTransition;
    constexpr int tooLong = zarvo::kShortestDisplayMs / 2 * kFramesPerSecond / 1000;  // on one side of the cut
    // The longer half counts: 15 frames have 8 on one side. This is checked before anything is
    // added, so a refused transition leaves the root as it was.
    if (transition.frames - transition.frames / 2 >= tooLong) {
        throw std::runtime_error("a transition of " + std::to_string(transition.frames) + " frames would never play");
    }
    constexpr String kFrom = u"From";
    constexpr String kTo = u"To";
    const String name = transition.name + String(" " + std::to_string(number));
    Timeline& clock = AddClock(root, name, transition.frames);
    MarkBegin(clock);
    // The cut: frame 7 of 14. An odd length would put it half a frame before the middle.
    clock.Markers.Reference().push_back({.name = ZarvoTransition::SwitchMarker, .startFrame = transition.frames / 2});

    // Members in braces are initialized in order, so the layers are added from the bottom up.
    // Changing the order here changes what covers what.
    TransitionStage stage{.from = AddContainer(clock, kFrom),
                          .between = AddLayer(clock, u"Between"),
                          .to = AddContainer(clock, kTo),
                          .above = AddLayer(clock, u"Above"),
                          .frames = transition.frames,
                          .frame = frame};
    fx::ControlInformation::AddTo(clock, fx::typeids::kZarvoTransition, name,
                                  {{ZarvoTransition::kFromScene, kFrom}, {ZarvoTransition::kToScene, kTo}});
    // Comes last because it needs all four layers. The stage ends with this call, so nothing that
    // animate sets up may hold on to it.
    transition.animate(stage);
}

}
