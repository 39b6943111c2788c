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
    constexpr float kCut = 7;  // the middle of the transition, which the beat falls on
    constexpr float kPunchFrames = 26;
    constexpr float kPunchShare = 0.65f;
    return std::lerp(glide, Ease(Interpolate::OutCubic, (frame - kCut) / kPunchFrames), kPunchShare);
}

Shot ShotAt(const Move& move, float frame) {
    const float share = Progress(move.pace, frame);
    return {std::lerp(move.from.nearness, move.to.nearness, share), Blend(move.from.aim, move.to.aim, share)};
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
Sprite& AddSlot(Timeline& parent, const String& name, Vector2 size, ScaleType::Enum scaleType,
                float alignment = VerticalAlignment::Center) {
    Timeline& slot = AddLayer(parent, name + u" slot");
    fx::ControlInformation::AddTo(slot, fx::typeids::kZarvoContent, slot.Name.Value(),
                                  {{zarvo::ZarvoContent::kImageName, name},
                                   {zarvo::ZarvoContent::kScaleType, std::to_string(scaleType)},
                                   {zarvo::ZarvoContent::kVertical, std::to_string(1 + alignment)}});
    return AddSprite(slot, name, kMiddle, size);
}

// A slot's clock is never started, so what moves is a layer around it.
Timeline& AddCarrier(Timeline& segment) {
    Timeline& carrier = AddLayer(segment, u"Carrier");
    PivotOnMiddle(carrier);
    return carrier;
}

// ---- Lying pictures fill the window

// Most photos are 4:3, and so higher than any window.
float PhotoHeight(Vector2 window) {
    return window.x * 3 / 4;
}

// They always show this much of their height.
float ZoomAt(float nearness, Vector2 window) {
    constexpr float kLeastSeen = 0.67f;
    return std::lerp(1.0f, std::max(window.y / (kLeastSeen * PhotoHeight(window)), 1.0f), nearness);
}

// Says which part of a photo its slot shows. Heads are at the top: on average over the move, only a quarter of what is
// hidden of the photo is above the window, and never more than a tenth of the photo. A picture of 16:9 fits the slot,
// and only the move hides some of it.
float AlignmentFor(const Move& move, Vector2 window, Vector2 picture) {
    const float photoHeight = PhotoHeight(window);
    const float cutOff = photoHeight - picture.y;  // by the slot; above and below
    float wantedAbove = 0;
    float mostAbove = cutOff;
    for (const Shot& shot : {move.from, move.to}) {
        const float seen = window.y / ZoomAt(shot.nearness, window);
        const float aboveByMove = (picture.y - seen) * (1 + shot.aim.y) / 2;
        wantedAbove += ((photoHeight - seen) / 4 - aboveByMove) / 2;
        mostAbove = std::min(mostAbove, photoHeight / 10 - aboveByMove);
    }
    return 2 * std::min(wantedAbove, mostAbove) / cutOff;
}

void AddLandscape(Timeline& root, const ThemeDesign& theme, SupportedMediaType::Enum type, const Move& move) {
    Timeline& segment = AddSegment(root, move.name, type, SupportedMediaFormat::Landscape);
    const Vector2 window = theme.frame.Window();
    // It may also lie and move behind the frame.
    const Vector2 picture{window.x, std::max(window.y, window.x * kScreen.y / kScreen.x)};
    const float closest = ZoomAt(std::max(move.from.nearness, move.to.nearness), window);
    Timeline& carrier = AddCarrier(segment);
    theme.grade.AddTo(
        AddSlot(carrier, u"Picture", picture * closest, ScaleType::Fill, AlignmentFor(move, window, picture)));
    theme.frame.AddTo(segment);
    if (move.IsStill()) {
        return;
    }
    Animate(carrier.Scale, 0, kMoveFrames,
            [&](float frame) { return Zoom(ZoomAt(ShotAt(move, frame).nearness, window) / closest); });
    Animate(carrier.Position, 0, kMoveFrames, [&](float frame) {
        const auto [nearness, aim] = ShotAt(move, frame);
        const Vector2 room = (picture * ZoomAt(nearness, window) - window) / 2;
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
    if (!move.IsStill()) {
        constexpr float kFar = 0.89f;
        constexpr float kNear = 0.98f;
        picture.AntiAliased = true;  // or its edges creep from pixel to pixel
        Animate(carrier.Scale, 0, kMoveFrames,
                [&](float frame) { return Zoom(std::lerp(kFar, kNear, ShotAt(move, frame).nearness)); });
    }
}

// They move if the theme's lying photos do, and at their pace.
std::vector<Move> PortraitMoves(const ThemeDesign& theme) {
    const Move& first = theme.moves.front();
    if (first.IsStill()) {
        return {{u"Upright"}};
    }
    return {{u"Upright, nearing", {0}, {1}, first.pace}, {u"Upright, receding", {1}, {0}, first.pace}};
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
