// Writes the scenes of PhotoWall.java into the folder that is named. docs/scenes.md goes through them.

#include "content/Loading.h"
#include "content/scenes/Nodes.h"
#include "host/TypeIds.h"
#include "tilano/Engine.h"
#include "view/ControlInformation.h"

#include <algorithm>
#include <cmath>

using namespace morvik;
using namespace morvik::content;
using namespace morvik::tilano;
using fx::ControlInformation;
namespace typeids = fx::typeids;

namespace {

constexpr Vector2 kPhoto{1600, 920};   // what a photo of any shape lies within
constexpr Vector2 kPlace{1700, 1000};  // what it takes of the wall
constexpr int kMostPhotos = 200;

// A place for a photo: a faint panel of that colour until it gets one, which it fades in.
Timeline& AddPhoto(Timeline& parent, const String& name, const Color& color) {
    constexpr int kFrames = 8;
    Timeline& image = AddLayer(parent, name);
    image.Markers.Set({{u"unloaded_intro"}, {u"loading_to_loaded", 0, kFrames + 1}});
    ControlInformation::AddTo(image, typeids::kFxDynamicImage, name,
                              {{u"Image Stub Name", u"Stub"}, {u"Scale Type", u"2"}});
    Sprite& stub = AddSprite(image, u"Stub", kMiddle, kPhoto);
    stub.SetColor(color);
    Animate(stub.Opacity, {{0, 0.3f}, {kFrames, 1}});
    return image;
}

// Its marker "begin" darkens the wall behind the photo, and shows the name.
Ref<Timeline> MakePhoto() {
    constexpr int kFrames = 18;
    const Ref<Timeline> scene = MakeClock(u"Photo", kFrames + 1);
    MarkBegin(*scene);

    Sprite& shade = AddPanel(*scene, kMiddle, kScreen * 40, Color::Black);  // also while the photo is small
    Animate(shade.Opacity, {{0, 0}, {kFrames, 0.85f}});
    AddPhoto(*scene, u"Small", Rgb(0x3B4045));
    Animate(AddPhoto(*scene, u"Large", Color::None).Opacity, {{0, 0}, {kFrames, 1}});
    Text& name = AddText(*scene, u"Name", {kMiddle.x, 1040}, kPhoto.x, u"DejaVu Serif", 44, Color::White);
    ControlInformation::AddTo(name, typeids::kFxTextLabel, u"Name");
    Animate(name.Opacity, {{0, 0}, {kFrames, 1}});
    return scene;
}

// As many as rows, or one more.
int ColumnsFor(int photos) {
    return std::max(2, static_cast<int>(std::ceil(std::sqrt(photos))));
}

// From the middle of the wall. The last row is centred.
Vector2 PlaceOf(int number, int photos) {
    const int columns = ColumnsFor(photos);
    const int rows = (photos + columns - 1) / columns;
    const int row = number / columns;
    const int inThisRow = std::min(columns, photos - row * columns);
    return {kPlace.x * (number % columns - (inThisRow - 1) / 2.0f), kPlace.y * (row - (rows - 1) / 2.0f)};
}

// Its frame n is the wall of n photos.
Ref<Timeline> MakeWall() {
    const Ref<Timeline> scene = MakeClock(u"Wall", kMostPhotos + 1);
    AddPanel(*scene, kMiddle, kScreen, Rgb(0x2B2F33));
    Timeline& wall = AddLayer(*scene, u"Photos");
    wall.Position = At(kMiddle);
    Animate(wall.Scale, 1, kMostPhotos, [](int photos) { return Zoom(1.05f / ColumnsFor(photos)); });
    for (int number = 0; number < kMostPhotos; ++number) {
        Timeline& place = AddLayer(wall, Format(u"Photo %d", number));
        place.Dimensions = {0, 0};  // a scene lies around its Position
        ControlInformation::AddTo(place, typeids::kFxSceneContainer, place.Name.Value());
        Animate(place.Position, number + 1, kMostPhotos, [=](int photos) { return At(PlaceOf(number, photos)); });
    }
    ControlInformation::AddTo(AddLayer(*scene, u"Front"), typeids::kFxSceneContainer, u"Front");
    return scene;
}

}

int main(int /*count*/, char** arguments) {
    const std::string folder = arguments[1];
    Initialize(/*host=*/nullptr);
    Graphics::Initialize(/*nullGraphics=*/true);
    const bool isWritten =
        SaveTimeline(folder + "/photo.tln", MakePhoto()) && SaveTimeline(folder + "/wall.tln", MakeWall());
    Shutdown();
    return isWritten ? 0 : 1;
}
