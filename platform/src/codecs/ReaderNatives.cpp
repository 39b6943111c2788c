// The natives of com.korvi.morvik.tilano.MediaReader, with its OpenClip, MediaReaderTrack and MediaFrame.

#include "assets/AssetManager.h"
#include "jni/JavaText.h"
#include "jni/NativeObjects.h"
#include "platform/Bitmap.h"
#include "platform/DevicePath.h"
#include "platform/SurfaceTexture.h"
#include "platform/codecs/ClipReader.h"
#include "platform/codecs/Still.h"

#include <algorithm>
#include <cmath>
#include <vector>

using namespace morvik::platform;
using native_objects::Find;

namespace {

// Cannot be taken for a start time, since ClipReader::Start returns none below zero.
constexpr jfloat kFailed = -1;

// As MediaReaderTrack numbers them.
enum JavaTrackType : jint { Audio, Video };
// Java gets these numbers from getStatus, so they must stay equal to those on its side.
enum JavaStatus : jint { Ready = 1, Active, Done, Error = 0x7FFFFFFF };

// Tracks of both kinds are stored as Track, so they have to be looked up as that and cast
// afterwards. The result is null when there is no track or when it is of the other kind, which
// lets the natives below do nothing for a call that does not suit the track.
template <class T>
std::shared_ptr<T> FindTrack(JNIEnv* env, jobject track) {
    return std::dynamic_pointer_cast<T>(Find<Track>(env, track));
}

// Puts one question to the pictures of a clip. The answer is 0 when the reader is gone or has no
// pictures.
jint AskVideo(JNIEnv* env, jobject clip, int (VideoTrack::*question)() const) {
    const auto reader = Find<ClipReader>(env, clip);
    return reader && reader->Video() ? std::invoke(question, *reader->Video()) : 0;
}

// With an asset manager the name is looked up in the package. Without one, or when Java's manager
// has no native counterpart, it is taken as a path on the device.
std::string PathOf(JNIEnv* env, jobject assetManager, jstring name) {
    if (const AAssetManager* package = assetManager ? AAssetManager_fromJava(env, assetManager) : nullptr) {
        return package->PathOf(FromJava(env, name));
    }
    return DevicePath(FromJava(env, name));
}

}

extern "C" {

// Returns null to Java when the clip cannot be opened, has no pictures or gives none at this time.
JNIEXPORT jobject JNICALL Java_com_korvi_morvik_tilano_OpenClip_captureFrame(JNIEnv* env, jclass, jstring path,
                                                                             jfloat time) {
    const auto pixels = CaptureStill(DevicePath(FromJava(env, path)), time);
    return pixels ? NewBitmap(env, pixels, false) : nullptr;
}

JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_tilano_OpenClip_saveFrame(JNIEnv* env, jclass, jstring path,
                                                                           jfloat time, jstring outputPath) {
    return SaveStill(DevicePath(FromJava(env, path)), time, DevicePath(FromJava(env, outputPath)));
}

JNIEXPORT jlong JNICALL Java_com_korvi_morvik_tilano_OpenClip_nativeOpen(JNIEnv* env, jclass, jobject assetManager,
                                                                         jstring path, jlong offset, jlong length,
                                                                         jboolean audio, jboolean video) {
    // A negative length stands for none given, and becomes an empty optional.
    const ClipSource source{PathOf(env, assetManager, path), offset, length < 0 ? std::nullopt : std::optional(length)};
    return native_objects::Add<ClipReader>(ClipReader::Open(source, {.audio = audio != 0, .video = video != 0}));
}

// Every type but Audio asks for the pictures. Both kinds are added as Track by name, since a
// handle stored under its derived type would not match the lookups through Find<Track>.
JNIEXPORT jlong JNICALL Java_com_korvi_morvik_tilano_OpenClip_nativeTrack(JNIEnv* env, jobject self, jint type) {
    const auto reader = Find<ClipReader>(env, self);
    return type == Audio ? native_objects::Add<Track>(reader->Audio()) : native_objects::Add<Track>(reader->Video());
}

JNIEXPORT jint JNICALL Java_com_korvi_morvik_tilano_OpenClip_width(JNIEnv* env, jobject self) {
    return AskVideo(env, self, &VideoTrack::Width);
}

JNIEXPORT jint JNICALL Java_com_korvi_morvik_tilano_OpenClip_height(JNIEnv* env, jobject self) {
    return AskVideo(env, self, &VideoTrack::Height);
}

JNIEXPORT jint JNICALL Java_com_korvi_morvik_tilano_OpenClip_rotation(JNIEnv* env, jobject self) {
    return AskVideo(env, self, &VideoTrack::Rotation);
}

// The length of the pictures if the clip has them open, else that of the sound; 0 without a
// reader.
JNIEXPORT jfloat JNICALL Java_com_korvi_morvik_tilano_OpenClip_duration(JNIEnv* env, jobject self) {
    const auto reader = Find<ClipReader>(env, self);
    return reader ? static_cast<jfloat>(reader->Duration()) : 0;
}

// Ends the pictures only; the sound has no such limit here.
JNIEXPORT void JNICALL Java_com_korvi_morvik_tilano_OpenClip_setEndTime(JNIEnv* env, jobject self, jfloat time) {
    if (const auto reader = Find<ClipReader>(env, self); reader && reader->Video()) {
        reader->Video()->EndAt(time);
    }
}

// Has to come before the clip starts, because AudioTrack works out its place in the round when it
// starts.
JNIEXPORT void JNICALL Java_com_korvi_morvik_tilano_OpenClip_repeatSound(JNIEnv* env, jobject self, jfloat start,
                                                                         jfloat duration) {
    if (const auto reader = Find<ClipReader>(env, self); reader && reader->Audio()) {
        reader->Audio()->Repeat(start, duration);
    }
}

// Returns the time at which the clip really starts, or kFailed. The texture's default size is
// passed on before the start, so that it is known when the first picture is decoded. Without a
// texture, its size or any pictures, the clip starts all the same.
JNIEXPORT jfloat JNICALL Java_com_korvi_morvik_tilano_OpenClip_nativeStart(JNIEnv* env, jobject self, jfloat time,
                                                                           jobject target) {
    const auto reader = Find<ClipReader>(env, self);
    const auto texture = SurfaceTexture::FromJava(env, target);
    if (const auto size = texture ? texture->DefaultSize() : std::nullopt; size && reader && reader->Video()) {
        reader->Video()->ShrinkTo(size->width, size->height);
    }
    return reader ? static_cast<jfloat>(reader->Start(time).value_or(kFailed)) : kFailed;
}

// A track that is no longer found counts as Done, so a loop that waits for the end stops without
// seeing an error. Failed leaves the switch and becomes Error.
JNIEXPORT jint JNICALL Java_com_korvi_morvik_tilano_MediaReaderTrack_getStatus(JNIEnv* env, jobject self) {
    const auto track = Find<Track>(env, self);
    switch (track ? track->GetStatus() : Track::Status::Done) {
        case Track::Status::Ready:
            return Ready;
        case Track::Status::Active:
            return Active;
        case Track::Status::Done:
            return Done;
        case Track::Status::Failed:
            break;
    }
    return Error;
}

// Pictures start at zero at the earliest, but sound may start before it: from -0.5, a first frame
// stamped 0 is preceded by half a second of silence. The check for a finite time comes before
// std::max, which would let a NaN through.
JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_tilano_MediaReaderTrack_start(JNIEnv* env, jobject self, jfloat time) {
    if (const auto video = FindTrack<VideoTrack>(env, self)) {
        return std::isfinite(time) && video->Start(std::max(time, 0.0f));
    }
    const auto audio = FindTrack<AudioTrack>(env, self);
    return audio && std::isfinite(time) && audio->Start(time);
}

JNIEXPORT void JNICALL Java_com_korvi_morvik_tilano_MediaReaderTrack_rest(JNIEnv* env, jobject self) {
    if (const auto track = Find<Track>(env, self)) {
        track->Rest();
    }
}

// Returns a handle to the pixels, or 0 when there is no picture; the timing is then left as it
// was. Otherwise it receives the time and the duration, in this order, so it needs room for two
// values.
JNIEXPORT jlong JNICALL Java_com_korvi_morvik_tilano_MediaReaderTrack_nativeReadPicture(JNIEnv* env, jobject self,
                                                                                        jdoubleArray timing) {
    const auto track = FindTrack<VideoTrack>(env, self);
    const auto picture = track ? track->Read() : std::nullopt;
    if (!picture) {
        return 0;
    }
    const jdouble values[] = {picture->time, picture->duration};
    env->SetDoubleArrayRegion(timing, 0, std::size(values), values);
    // Stored as Pixels, which is how nativeShow looks it up.
    return native_objects::Add(picture->pixels);
}

JNIEXPORT void JNICALL Java_com_korvi_morvik_tilano_MediaReaderTrack_skipTo(JNIEnv* env, jobject self, jfloat time) {
    if (const auto track = FindTrack<VideoTrack>(env, self)) {
        track->SkipTo(time);
    }
}

// With the channel count, this turns a number of values into seconds: values divided by channels,
// then by the rate.
JNIEXPORT jint JNICALL Java_com_korvi_morvik_tilano_MediaReaderTrack_nativeSampleRate(JNIEnv*, jclass) {
    return kSampleRate;
}

JNIEXPORT jint JNICALL Java_com_korvi_morvik_tilano_MediaReaderTrack_nativeChannelCount(JNIEnv*, jclass) {
    return kChannelCount;
}

JNIEXPORT jdouble JNICALL Java_com_korvi_morvik_tilano_MediaReaderTrack_nativePosition(JNIEnv* env, jobject self) {
    const auto track = FindTrack<AudioTrack>(env, self);
    return track ? track->Position() : 0;
}

// Returns the number of values, not of samples per channel; 0 means that nothing was read. The
// sound is decoded into a buffer of our own, so no Java array is held meanwhile, and only the
// values read are copied. The rest of the destination keeps its old content.
JNIEXPORT jint JNICALL Java_com_korvi_morvik_tilano_MediaReaderTrack_nativeReadSound(JNIEnv* env, jobject self,
                                                                                     jfloatArray destination) {
    const auto track = FindTrack<AudioTrack>(env, self);
    std::vector<float> buffer(env->GetArrayLength(destination));
    const auto count = static_cast<jint>(track ? track->Read(buffer).size() : 0);
    env->SetFloatArrayRegion(destination, 0, count, buffer.data());
    return count;
}

// The pointer found here keeps the track alive until the call is over, even if its handle is
// removed meanwhile.
JNIEXPORT void JNICALL Java_com_korvi_morvik_tilano_MediaReaderTrack_nativeClose(JNIEnv* env, jobject self) {
    if (const auto track = Find<Track>(env, self)) {
        track->Close();
    }
}

// The texture gets a shared pointer, so the picture does not depend on the Java frame afterwards.
// Nothing happens when either is missing.
JNIEXPORT void JNICALL Java_com_korvi_morvik_tilano_MediaFrame_nativeShow(JNIEnv* env, jobject self, jobject target) {
    const auto pixels = Find<Pixels>(env, self);
    const auto texture = SurfaceTexture::FromJava(env, target);
    if (pixels && texture) {
        texture->Consume({pixels});
    }
}
}
