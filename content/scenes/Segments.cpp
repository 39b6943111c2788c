#include "content/scenes/Segments.h"

#include "content/scenes/Nodes.h"
#include "drawables/effects/ColorBlendEffect.h"
#include "drawables/effects/GaussianBlurEffect.h"
#include "highlight/controls/ZarvoContent.h"
#include "highlight/controls/ZarvoSegment.h"
#include "view/ControlInformation.h"

namespace morvik::content {

using namespace tilano;
using zarvo::SupportedMediaFormat;
using zarvo::SupportedMediaType;

namespace {

// A video's clock is its segment's, which must outlast the longest film of whole videos (180 s) and the end plate.
constexpr int kSegmentFrames = 200 * kFramesPerSecond;
// A photo is seen for some 80 frames; only the last of a film stays until its move has ended.
constexpr int kMoveFrames = 170;

float Progress(Pace pace, float frame) {
    const float glide = Ease(Interpolate::OutSine, frame / kMoveFrames);
    if (pace == Pace::Glide) {
        return glide;
    }
    constexpr float kPunchFrames = 26;
    constexpr float kPunchShare = 0.65f;
    return std::lerp(glide, Ease(Interpolate::OutCubic, frame / kPunchFrames), kPunchShare);
}

Shot ShotAt(const Move& move, float frame) {
    const float share = Progress(move.pace, frame);
    return {std::lerp(move.from.zoom, move.to.zoom, share), Blend(move.from.aim, move.to.aim, share)};
}

Timeline& AddSegment(Timeline& root, const String& name, SupportedMediaType::Enum type,
                     SupportedMediaFormat::Enum format) {
    Timeline& segment = AddClock(root, name, kSegmentFrames);
    MarkBegin(segment);
    fx::ControlInformation::AddTo(
        segment, fx::typeids::kZarvoSegment, name,
        {{SupportedMediaType::kLabel, std::to_string(type)}, {SupportedMediaFormat::kLabel, std::to_string(format)}});
    return segment;
}

// The sprite that is given the user's picture. A photo is loaded at the sprite's size, whatever its scale.
Sprite& AddSlot(Timeline& parent, const String& name, Vector2 size, ScaleType::Enum scaleType) {
    Timeline& slot = AddLayer(parent, name + u" slot");
    fx::ControlInformation::AddTo(
        slot, fx::typeids::kZarvoContent, slot.Name.Value(),
        {{zarvo::ZarvoContent::kImageName, name}, {zarvo::ZarvoContent::kScaleType, std::to_string(scaleType)}});
    return AddSprite(slot, name, kMiddle, size);
}

// A slot's clock is never started, so what moves is a layer around it.
Timeline& AddCarrier(Timeline& segment) {
    Timeline& carrier = AddLayer(segment, u"Carrier");
    PivotOnMiddle(carrier);
    return carrier;
}

// ---- Lying pictures fill the window

void AddLandscape(Timeline& root, const ThemeDesign& theme, SupportedMediaType::Enum type, const Move& move) {
    Timeline& segment = AddSegment(root, move.name, type, SupportedMediaFormat::Landscape);
    const Vector2 window = theme.frame.Window();
    const float closest = std::max(move.from.zoom, move.to.zoom);
    Timeline& carrier = AddCarrier(segment);
    theme.grade.AddTo(AddSlot(carrier, u"Picture", window * closest, ScaleType::Fill));
    theme.frame.AddTo(segment);
    if (closest == 1) {
        return;
    }
    Animate(carrier.Scale, 0, kMoveFrames, [&](float frame) { return Zoom(ShotAt(move, frame).zoom / closest); });
    Animate(carrier.Position, 0, kMoveFrames, [&](float frame) {
        const auto [zoom, aim] = ShotAt(move, frame);
        const Vector2 room = window * ((zoom - 1) / 2);
        return At(kMiddle - Vector2{aim.x * room.x, aim.y * room.y});
    });
}

// ---- Upright pictures stand whole before a backdrop

// Loaded small and blurred once, so that it costs one plain layer.
void AddBlurredPhoto(Timeline& segment, const ThemeDesign& theme) {
    constexpr float kEnlargement = 8;
    constexpr float kBlurDiameter = 16;
    Sprite& blurred = AddSlot(segment, u"Blurred", theme.frame.Window() / kEnlargement, ScaleType::Fill);
    blurred.Scale = Zoom(kEnlargement);
    AddEffect<GaussianBlurEffect>(blurred, [](auto& blur) { blur.BlurDiameter = kBlurDiameter; });
    AddEffect<ColorBlendEffect>(blurred, [&](auto& veil) {
        veil.OverlayColor = theme.backdrop.color;
        veil.Opacity = 1 - theme.backdrop.blurredPhoto;
    });
    Grade{.saturation = std::min(theme.grade.saturation, 0.0f)}.AddTo(blurred);
}

void AddPortrait(Timeline& root, const ThemeDesign& theme, SupportedMediaType::Enum type, const Move& move) {
    Timeline& segment = AddSegment(root, move.name, type, SupportedMediaFormat::Portrait);
    if (type == SupportedMediaType::Photo && theme.backdrop.blurredPhoto > 0) {
        AddBlurredPhoto(segment, theme);
    } else {
        AddPanel(segment, kMiddle, theme.frame.Window(), theme.backdrop.color);
    }
    Timeline& carrier = AddCarrier(segment);
    Sprite& picture = AddSlot(carrier, u"Picture", theme.frame.Window(), ScaleType::Fit);
    theme.grade.AddTo(picture);
    theme.frame.AddTo(segment);
    if (move.from.zoom != move.to.zoom) {
        picture.AntiAliased = true;  // or its edges creep from pixel to pixel
        Animate(carrier.Scale, 0, kMoveFrames, [&](float frame) { return Zoom(ShotAt(move, frame).zoom); });
    }
}

// They move if the theme's lying photos do, and at their pace.
std::vector<Move> PortraitMoves(const ThemeDesign& theme) {
    constexpr Shot kFar{0.89f};
    constexpr Shot kNear{0.98f};
    const Move& first = theme.moves.front();
    if (first.name == moves::kStill.name) {
        return {{u"Upright"}};
    }
    return {{u"Upright, nearing", kFar, kNear, first.pace}, {u"Upright, receding", kNear, kFar, first.pace}};
}

}

void AddSegments(Timeline& root, const ThemeDesign& theme) {
    for (const Move& move : theme.moves) {
        AddLandscape(root, theme, SupportedMediaType::Photo, move);
    }
    for (const Move& move : PortraitMoves(theme)) {
        AddPortrait(root, theme, SupportedMediaType::Photo, move);
    }
    AddLandscape(root, theme, SupportedMediaType::Video, {u"Video"});
    AddPortrait(root, theme, SupportedMediaType::Video, {u"Upright video"});
}

}
