// The natives of com.korvi.morvik.tilano.MediaWriter, which are those of its OpenFilm.

#include "codecs/writing/Mixer.h"
#include "jni/JavaText.h"
#include "jni/NativeObjects.h"
#include "platform/DevicePath.h"
#include "platform/codecs/FilmWriter.h"

using namespace morvik::platform;
using native_objects::Find;

namespace {

// Stands for an empty optional as well as for a missing writer, so Java cannot tell the two apart.
// Zero would not do, as it is a time.
constexpr jdouble kFailed = -1;

}

extern "C" {

JNIEXPORT jlong JNICALL Java_com_korvi_morvik_tilano_OpenFilm_nativeOpen(JNIEnv* env, jclass, jstring path, jint width,
                                                                         jint height, jint fps, jint videoBitrate,
                                                                         jint audioBitrate, jint keyFrameInterval) {
    // Filled by position: the order must match the fields of FilmSettings, and as all the
    // arguments are integers the compiler would not notice a swap.
    const FilmSettings settings{width, height, fps, videoBitrate, audioBitrate, keyFrameInterval};
    return native_objects::Add(FilmWriter::Open(DevicePath(FromJava(env, path)), settings));
}

// The window has the size of the film and gets the writer as a shared pointer, through which its
// pictures arrive.
JNIEXPORT jobject JNICALL Java_com_korvi_morvik_tilano_OpenFilm_nativeCreateSurface(JNIEnv* env, jobject self) {
    const auto writer = Find<FilmWriter>(env, self);
    ANativeWindow* window = CreateWindow(writer->Settings().width, writer->Settings().height, writer);
    jobject surface = NewSurface(env, window);
    // Gives up our own reference, and only here, because NewSurface still needs the window.
    ANativeWindow_release(window);
    return surface;
}

JNIEXPORT jdouble JNICALL Java_com_korvi_morvik_tilano_OpenFilm_videoTime(JNIEnv* env, jobject self) {
    const auto writer = Find<FilmWriter>(env, self);
    return writer ? writer->VideoTime().value_or(kFailed) : kFailed;
}

JNIEXPORT jdouble JNICALL Java_com_korvi_morvik_tilano_OpenFilm_encodeAudio(JNIEnv* env, jobject self) {
    const auto writer = Find<FilmWriter>(env, self);
    return writer ? writer->EncodeAudio().value_or(kFailed) : kFailed;
}

// Only sound can be mixed in: a track of pictures fails the cast and gives 0, as does a missing
// writer. Java passes the new handle to setVolume and detach, which look it up as a MixerInput.
JNIEXPORT jlong JNICALL Java_com_korvi_morvik_tilano_OpenFilm_nativeAttach(JNIEnv* env, jobject self, jobject track) {
    const auto writer = Find<FilmWriter>(env, self);
    const auto audio = std::dynamic_pointer_cast<AudioTrack>(Find<Track>(env, track));
    return writer && audio ? native_objects::Add(writer->Attach(audio)) : 0;
}

// Without the writer or the input this does nothing.
JNIEXPORT void JNICALL Java_com_korvi_morvik_tilano_OpenFilm_setVolume(JNIEnv* env, jobject self, jobject mixer,
                                                                       jfloat volume) {
    const auto writer = Find<FilmWriter>(env, self);
    const auto input = Find<MixerInput>(env, mixer);
    if (writer && input) {
        writer->SetVolume(*input, volume);
    }
}

JNIEXPORT void JNICALL Java_com_korvi_morvik_tilano_OpenFilm_detach(JNIEnv* env, jobject self, jobject mixer) {
    const auto writer = Find<FilmWriter>(env, self);
    // Holds the input for the whole call, as the writer gets only a reference to it.
    const auto input = Find<MixerInput>(env, mixer);
    if (writer && input) {
        writer->Detach(*input);
    }
}

// False for a missing writer too, so true always means that Finish itself succeeded.
JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_tilano_OpenFilm_nativeFinish(JNIEnv* env, jobject self) {
    const auto writer = Find<FilmWriter>(env, self);
    return writer && writer->Finish();
}

// Has no result; when the writer is gone there is nothing to abandon.
JNIEXPORT void JNICALL Java_com_korvi_morvik_tilano_OpenFilm_nativeAbandon(JNIEnv* env, jobject self) {
    if (const auto writer = Find<FilmWriter>(env, self)) {
        writer->Abandon();
    }
}
}
