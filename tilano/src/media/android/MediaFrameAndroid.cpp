/*
 * Wraps a Java frame together with the texture its picture goes to. GetTexture releases the frame
 * for rendering, and the destructor then releases it once more without.
 */
#include "media/android/MediaFrameAndroid.h"

namespace morvik::tilano {

MediaFrameAndroid::MediaFrameAndroid(const JavaMediaFrame& frame, const Ref<Texture>& texture)
    : m_frame(frame),
      m_texture(texture),
      m_presentationTime(frame.Call<float>("getPresentationTime")),
      m_duration(frame.Call<float>("getDuration")) {}

MediaFrameAndroid::~MediaFrameAndroid() {
    ReleaseJavaFrame(false);
}

MediaTrackType MediaFrameAndroid::GetType() const {
    return m_frame.Call<MediaTrackType>("getType");
}

Ref<Texture> MediaFrameAndroid::GetTexture() {
    ReleaseJavaFrame(true);
    return m_texture;
}

}
