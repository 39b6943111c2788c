/*
 * Compares the integer constants of the Java classes with the native enumerators and constants
 * that they repeat. The table pairs each Java name with a value taken from the C++ headers, so a
 * changed enumerator changes the expectation by itself, while the Java number stays behind until
 * someone edits it. The single test turns each class's rows into text and lets a Java helper judge
 * them. Whoever adds a constant to one of these Java classes adds its row here too.
 */
#include "animation/BundlePlacement.h"
#include "animation/IFxAnimation.h"
#include "controls/FxMesh.h"
#include "controls/FxTextureBinding.h"
#include "drawables/meshes/AnimTrack.h"
#include "highlight/api/IExporterListener.h"
#include "highlight/api/IMediaItem.h"
#include "highlight/api/IMusicItem.h"
#include "highlight/api/IPlayer.h"
#include "highlight/generator/BrevanRules.h"
#include "jni/ViewNumbers.h"
#include "media/MediaStatus.h"
#include "object/FxPlaybackInfo.h"
#include "object/FxTimelineControl.h"
#include "scene/Interpolate.h"
#include "scene/PlaybackMode.h"
#include "testing/java/Jvm.h"
#include "text/layout/LayoutParameters.h"
#include "view/FxView.h"
#include "view/input/SensorData.h"

#include <sstream>

namespace morvik {
namespace {

using namespace tilano;
using namespace tilano::Interpolate;
using namespace fx;

// One row of the table. The name is plain text that the C++ compiler cannot check against Java,
// whereas the value comes from a real identifier, so an enumerator that is renamed or removed
// stops the build here.
struct Constant {
    const char* name;
    // Wide enough for every Java int and for unsigned 32-bit values, which keep their sign and
    // size: -1 is printed as -1, and 4294967295 as itself. Unscoped enumerators convert to it
    // implicitly; scoped ones such as MediaStatus::Ready need the int() written in their rows.
    int64_t value;
};

// A Java class together with the constants that are expected of it. The same native enumeration
// may serve rows of several classes, and one class may draw on several enumerations, as
// FxTextLabel does with TextEllipsis and TextFadingDirection.
struct JavaClass {
    // Written with dots, the form in which Java itself names a class at run time, and not with the
    // slashes that StaticClass takes elsewhere in this code.
    const char* name;
    // The order counts, because the rows are joined into one text in just this sequence. A new
    // constant therefore goes to the place that it has in the Java class, not simply to the end.
    std::vector<Constant> constants;
};

// Java cannot see the enumerations that its constants repeat. Every constant of these classes has a row, in its order.
const JavaClass kClasses[] = {
    {"com.korvi.morvik.fx.Easing",
     {{"LINEAR", NoEasing},
      {"IN_QUAD", InQuad},
      {"OUT_QUAD", OutQuad},
      {"IN_OUT_QUAD", InOutQuad},
      {"OUT_IN_QUAD", OutInQuad},
      {"IN_CUBIC", InCubic},
      {"OUT_CUBIC", OutCubic},
      {"IN_OUT_CUBIC", InOutCubic},
      {"OUT_IN_CUBIC", OutInCubic},
      {"IN_QUART", InQuart},
      {"OUT_QUART", OutQuart},
      {"IN_OUT_QUART", InOutQuart},
      {"OUT_IN_QUART", OutInQuart},
      {"IN_QUINT", InQuint},
      {"OUT_QUINT", OutQuint},
      {"IN_OUT_QUINT", InOutQuint},
      {"OUT_IN_QUINT", OutInQuint},
      {"IN_SINE", InSine},
      {"OUT_SINE", OutSine},
      {"IN_OUT_SINE", InOutSine},
      {"OUT_IN_SINE", OutInSine},
      {"IN_EXPO", InExpo},
      {"OUT_EXPO", OutExpo},
      {"IN_OUT_EXPO", InOutExpo},
      {"OUT_IN_EXPO", OutInExpo},
      {"IN_CIRC", InCirc},
      {"OUT_CIRC", OutCirc},
      {"IN_OUT_CIRC", InOutCirc},
      {"OUT_IN_CIRC", OutInCirc},
      {"IN_ELASTIC", InElastic},
      {"OUT_ELASTIC", OutElastic},
      {"IN_OUT_ELASTIC", InOutElastic},
      {"OUT_IN_ELASTIC", OutInElastic},
      {"IN_BACK", InBack},
      {"OUT_BACK", OutBack},
      {"IN_OUT_BACK", InOutBack},
      {"OUT_IN_BACK", OutInBack},
      {"IN_BOUNCE", InBounce},
      {"OUT_BOUNCE", OutBounce},
      {"IN_OUT_BOUNCE", InOutBounce},
      {"OUT_IN_BOUNCE", OutInBounce}}},
    {"com.korvi.morvik.fx.PlaybackMode",
     {{"NOT_SET", AnimationPlayMode::NotSet},
      {"ONCE", AnimationPlayMode::Once},
      {"LOOP", AnimationPlayMode::Loop},
      {"PING_PONG", AnimationPlayMode::PingPong},
      {"STOPPED", AnimationPlayMode::Stopped}}},
    {"com.korvi.morvik.fx.FxPlaybackInfo",
     {{"COMPLETED", PlaybackResult::Completed}, {"STOPPED", PlaybackResult::Stopped}}},
    {"com.korvi.morvik.fx.FxAnimationPlaybackInfo",
     {{"NONE", FxAnimationAction::None},
      {"PAUSE", FxAnimationAction::Pause},
      {"RESET", FxAnimationAction::Reset},
      {"STOP", FxAnimationAction::Stop},
      {"PROCEED", FxAnimationAction::Proceed}}},
    {"com.korvi.morvik.fx.FxAnimationBundle",
     {{"NONE", FxAnimationBundleAddMode::None},
      {"KEEP_DURATION", FxAnimationBundleAddMode::KeepDuration},
      {"STRETCH", FxAnimationBundleAddMode::Stretch}}},
    {"com.korvi.morvik.fx.FxMeshAnimation",
     {{"BLEND_NORMALIZED", AnimBlendMode::Normalized}, {"BLEND_ADDITIVE", AnimBlendMode::Additive}}},
    {"com.korvi.morvik.fx.FxTimelineControl", {{"CURRENT_FRAME", int(FxTimelineControl::CurrentFrame)}}},
    {"com.korvi.morvik.fx.FxTextureBinding",
     {{"SCALE_KEEP", MeshScale::Keep}, {"SCALE_RESTORE", MeshScale::Restore}, {"SCALE_TO_IMAGE", MeshScale::ToImage}}},
    {"com.korvi.morvik.fx.controls.FxMesh",
     {{"TEXTURE_MAP_NONE", controls::TextureMaps::None}, {"TEXTURE_MAP_DIFFUSE", controls::TextureMaps::Diffuse}}},
    {"com.korvi.morvik.fx.controls.FxTextLabel",
     {{"ELLIPSIZE_CUT_CHARACTER", TextEllipsis::CutCharacter},
      {"ELLIPSIZE_CHARACTER", TextEllipsis::Character},
      {"ELLIPSIZE_CUT_WORD", TextEllipsis::CutWord},
      {"ELLIPSIZE_WORD", TextEllipsis::Word},
      {"FADEOUT_NONE", TextFadingDirection::None},
      {"FADEOUT_LEFT", TextFadingDirection::Left},
      {"FADEOUT_RIGHT", TextFadingDirection::Right},
      {"FADEOUT_TOP", TextFadingDirection::Top},
      {"FADEOUT_BOTTOM", TextFadingDirection::Bottom}}},
    {"com.korvi.morvik.fx.FxView",
     {{"SOUND_CLICK", SoundEffectConstants::Click},
      {"SOUND_NAVIGATION_LEFT", SoundEffectConstants::NavigationLeft},
      {"SOUND_NAVIGATION_UP", SoundEffectConstants::NavigationUp},
      {"SOUND_NAVIGATION_RIGHT", SoundEffectConstants::NavigationRight},
      {"SOUND_NAVIGATION_DOWN", SoundEffectConstants::NavigationDown}}},
    {"com.korvi.morvik.fx.FxViewObject",
     {{"FORMAT_RGBA_8888", java::RGBA8888},
      {"FORMAT_RGBX_8888", java::RGBX8888},
      {"FORMAT_RGB_888", java::RGB888},
      {"FORMAT_RGB_565", java::RGB565},
      {"ACTION_DOWN", java::Down},
      {"ACTION_UP", java::Up},
      {"ACTION_MOVE", java::Move},
      {"ACTION_CANCEL", java::Cancel},
      {"ACTION_OUTSIDE", java::Outside},
      {"ACTION_POINTER_DOWN", java::PointerDown},
      {"ACTION_POINTER_UP", java::PointerUp},
      {"SENSOR_ALL", java::kAllSensors},
      {"SENSOR_ACCELEROMETER", SensorType::Accelerometer},
      {"SENSOR_MAGNETIC_FIELD", SensorType::MagneticField},
      {"SENSOR_ORIENTATION", SensorType::Orientation},
      {"SENSOR_GYROSCOPE", SensorType::Gyroscope},
      {"SENSOR_LIGHT", SensorType::Light},
      {"SENSOR_PRESSURE", SensorType::Pressure},
      {"SENSOR_TEMPERATURE", SensorType::Temperature},
      {"SENSOR_PROXIMITY", SensorType::Proximity}}},
    {"com.korvi.morvik.tilano.MediaReaderTrack",
     {{"AUDIO", int(MediaTrackType::Audio)},
      {"VIDEO", int(MediaTrackType::Video)},
      {"READY", int(MediaStatus::Ready)},
      {"ACTIVE", int(MediaStatus::Active)},
      {"DONE", int(MediaStatus::Done)},
      {"ERROR", int(MediaStatus::Error)}}},
    {"com.korvi.brevan.Beat",
     {{"MAIN", zarvoapi::IMusicItem::Beat::kMain}, {"MINOR", zarvoapi::IMusicItem::Beat::kMinor}}},
    {"com.korvi.brevan.IMediaItem",
     {{"TYPE_UNKNOWN", korvi::MediaItemType::UNKNOWN},
      {"TYPE_PHOTO", korvi::MediaItemType::PHOTO},
      {"TYPE_VIDEO", korvi::MediaItemType::VIDEO},
      {"FORMAT_PORTRAIT", zarvoapi::MediaItemFormat::PORTRAIT},
      {"FORMAT_LANDSCAPE", zarvoapi::MediaItemFormat::LANDSCAPE}}},
    {"com.korvi.brevan.IMusicItem",
     {{"GENRE_ELECTRONIC", zarvoapi::MusicGenre::ELECTRONIC},
      {"GENRE_ENERGY", zarvoapi::MusicGenre::ENERGY},
      {"GENRE_FAMILY", zarvoapi::MusicGenre::FAMILY},
      {"GENRE_RELAX", zarvoapi::MusicGenre::RELAX},
      {"GENRE_ROCK", zarvoapi::MusicGenre::ROCK}}},
    {"com.korvi.brevan.IExporterListener",
     {{"ERROR_CANCELLED", zarvoapi::CANCELLED}, {"ERROR_PLAYBACK", zarvoapi::PLAYBACK_ERROR}}},
    {"com.korvi.brevan.engine.PlayerWrapper",
     {{"FORMAT_RGB565", zarvoapi::WindowFormat::RGB565}, {"FORMAT_RGB888", zarvoapi::WindowFormat::RGB888}}},
    {"com.korvi.examples.film.Pace", {{"LONGEST_SHOWN_MS", zarvo::kLongestDisplayMs}}},
};

// Adds no state to JvmTest. The table is constant and each class is checked by itself, so there is
// nothing to set up or to put back between them.
class JavaConstants : public test::JvmTest {};

TEST_F(JavaConstants, areTheEnumeratorsThatTheyStandFor) {
    for (const auto& [name, constants] : kClasses) {
        // Made anew for each class, so that no rows carry over. After the 41 lines of Easing, the
        // text for PlaybackMode starts empty and ends with 5 lines.
        std::ostringstream lines;
        for (const Constant& constant : constants) {
            // Each row becomes one line with a decimal number, and the last one ends with a line
            // break too. FxMesh, for example, gives two lines, the first beginning with
            // "TEXTURE_MAP_NONE = " and the second with "TEXTURE_MAP_DIFFUSE = ". The spaces
            // around the equals sign and the final break are part of the text that the Java helper
            // receives, so a change to this format has to be made on both sides.
            lines << constant.name << " = " << constant.value << '\n';
        }
        // The whole text of a class crosses in one call, so the helper sees the number and order
        // of the rows and not just single values. EXPECT_TRUE lets the loop go on after a
        // mismatch, so one run covers all classes even when an early one fails.
        EXPECT_TRUE(test::RunJava("com.korvi.testing.Constants", "expect", {name, lines.str()}));
    }
}

}
}
