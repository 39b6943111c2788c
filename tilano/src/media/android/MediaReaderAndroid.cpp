/*
 * Opens a clip in a Java reader, from a path or from inside a content file, and has its pictures
 * decoded into a texture. Open comes first and finds the tracks; Seek then makes texture and
 * surface if there is a video track, hands the texture to that track and starts the decoder. A
 * failed Seek leaves the status at Error, and a later one that succeeds sets it back to Ready.
 */
#include "media/android/MediaReaderAndroid.h"

#include "media/MediaStatistics.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "core/statistics/Statistics.h"

namespace morvik::tilano {

Ref<IMediaReader> IMediaReader::New() {
    return MakeRef<MediaReaderAndroid>();
}

MediaReaderAndroid::~MediaReaderAndroid() {
    m_reader.Call("release");
}

bool MediaReaderAndroid::Open(const IMediaPlayer::Clip& clip) {
    Statistics::Instance().FireEvent(Format(u"Loading clip: %s", clip.path));
    m_shownSize = clip.shownSize;
    m_reader = mediaReaderClass.NewInstance();
    // An embedded clip takes precedence over the path. On failure the tracks and the status stay
    // as they were.
    if (!(clip.mediaClip ? OpenEmbedded(clip) : m_reader.Call<bool>("open", clip.path, clip.audio, clip.video))) {
        return false;
    }
    if (clip.endTime) {
        m_reader.Call("setEndTime", *clip.endTime);
    }
    if (clip.round) {
        m_reader.Call("repeatSound", clip.round->start, clip.round->duration);
    }
    // A clip may lack either track; its pointer is then null, which for video tells Seek to do
    // without a surface.
    m_audioTrack = FindTrack(MediaTrackType::Audio);
    m_videoTrack = FindTrack(MediaTrackType::Video);
    m_status = MediaStatus::Ready;
    return true;
}

// The clip is decoded straight out of its content file.
bool MediaReaderAndroid::OpenEmbedded(const IMediaPlayer::Clip& clip) {
    const EmbeddedFileProperty& data = clip.mediaClip->Data;
    // Without an offset there is no place in the content file to decode from, so opening fails.
    const std::optional<int64_t> offset = data.GetOffset();
    if (!offset) {
        return false;
    }
    const auto length = static_cast<int64_t>(data.Value().size());
    const String path = data.GetContentFile()->GetAssetPath();
    const AssetManagerObject assets = data.GetContentFile()->GetAssetManager();
    // Offset and length mark out the clip within the file: 4096 and 1000 stand for the bytes 4096
    // to 5095. The asset manager goes along only if the content file has one.
    return assets.IsSet() ? m_reader.Call<bool>("open", assets, path, *offset, length, clip.audio, clip.video)
                          : m_reader.Call<bool>("open", path, *offset, length, clip.audio, clip.video);
}

Ref<MediaReaderTrackAndroid> MediaReaderAndroid::FindTrack(MediaTrackType type) const {
    const auto track = m_reader.Call<JavaMediaTrack>("getTrack", type);
    return track.IsSet() ? MakeRef<MediaReaderTrackAndroid>(track) : nullptr;
}

Ref<IMediaReaderTrack> MediaReaderAndroid::GetTrack(MediaTrackType type) const {
    // Any type other than Audio gets the video track.
    return type == MediaTrackType::Audio ? m_audioTrack : m_videoTrack;
}

RealFloat MediaReaderAndroid::GetDuration() const {
    return m_reader.Call<float>("getDuration");
}

bool MediaReaderAndroid::Seek(RealFloat time, RealFloat* actual) {
    const TimeLog::Scope timed(stats::ZarvoExporter_Seeking);
    Statistics::Instance().FireEvent(Format(u"Seeking to : %d", SaturatingCast<int>(time)));

    JavaSurfaceTexture surface;  // stays empty for a clip without pictures, which can do without a device
    if (m_videoTrack) {
        // Every seek makes a new texture. Frames read earlier keep the old one, since each holds
        // the texture it was read with.
        m_texture = CreateTexture();
        if (!m_texture) {
            return Fail("Unable to create texture\n");
        }
        const int rotation = m_reader.Call<int>("getRotation");
        surface = m_texture->PromoteToSurface(rotation);
        if (!surface.IsSet()) {
            return Fail("Unable to create surface texture\n");
        }
        SetPictureSize(surface, rotation);
        // The track gives this texture to the frames it reads from now on, so it has to be set
        // before they are read.
        m_videoTrack->SetTexture(m_texture);
    }
    // A negative result means failure; otherwise it is the time the decoder really starts at,
    // which the caller can get through actual.
    const auto start = m_reader.Call<float>("start", time, surface);
    if (start < 0) {
        return Fail("Unable to start the decoder\n");
    }
    m_status = MediaStatus::Ready;
    if (actual) {
        *actual = start;
    }
    return true;
}

// Of the clip's size, and without pixels.
Ref<Texture> MediaReaderAndroid::CreateTexture() const {
    const Ref<Texture> texture = ClassFactory::Instance().Create<Texture>(NameHash("Texture"));
    if (texture) {
        texture->SetPixels(m_reader.Call<int>("getWidth"), m_reader.Call<int>("getHeight"), TextureFormat::NotSet, {});
        texture->FullyOpaque = true;
    }
    return texture;
}

// The pictures may be smaller than the texture says: it is drawn by its size, and they fill it.
void MediaReaderAndroid::SetPictureSize(const JavaSurfaceTexture& surface, int rotation) const {
    if (m_shownSize) {
        const auto [width, height] = m_shownSize(m_texture->GetDimensions());
        // The buffer is laid out before rotation. At 90 degrees, 90 % 180 is not 0, so a shown
        // size of 720 by 1280 asks for a buffer of 1280 by 720; at 0 or 180 the sides stay as they
        // are.
        const bool liesOnItsSide = rotation % 180 != 0;
        surface.Call("setDefaultBufferSize", liesOnItsSide ? height : width, liesOnItsSide ? width : height);
    }
}

// Returns false in every case, so that Seek can log, set the status and leave in one statement.
bool MediaReaderAndroid::Fail(const char* message) {
    Debug::Trace(TraceLevel::Error, "%s", message);
    m_status = MediaStatus::Error;
    return false;
}

}
