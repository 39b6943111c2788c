/*
 * Names the Java classes behind the media code, one constant for each, which calls, new instances
 * and typed handles share. A Java class that is moved or renamed has to be changed here too.
 */
#pragma once

#include "jni/JObject.h"

// The Java classes that decode, play and encode for the engine.
namespace morvik::tilano {

inline constexpr jni::StaticClass<"com/korvi/morvik/tilano/MediaReader"> mediaReaderClass;
inline constexpr jni::StaticClass<"com/korvi/morvik/tilano/MediaReaderTrack"> mediaReaderTrackClass;
inline constexpr jni::StaticClass<"com/korvi/morvik/tilano/MediaFrame"> mediaFrameClass;
inline constexpr jni::StaticClass<"com/korvi/morvik/tilano/AudioDevice"> audioDeviceClass;
inline constexpr jni::StaticClass<"com/korvi/morvik/tilano/MediaWriter"> mediaWriterClass;
// The dollar sign is the JVM's way to name a nested class, here EncoderSettings inside
// MediaWriter.
inline constexpr jni::StaticClass<"com/korvi/morvik/tilano/MediaWriter$EncoderSettings"> encoderSettingsClass;
inline constexpr jni::StaticClass<"com/korvi/morvik/tilano/AudioMixer"> audioMixerClass;

using JavaMediaTrack = jni::Object<mediaReaderTrackClass>;
using JavaMediaFrame = jni::Object<mediaFrameClass>;

}
