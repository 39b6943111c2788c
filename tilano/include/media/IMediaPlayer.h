#pragma once

#include "graphics/TextureLocation.h"
#include "media/IMediaEncoder.h"
#include "media/MediaClip.h"

#include <optional>

namespace morvik::tilano {

// Plays one clip for a media node, which is its clock. Times are in seconds of the clip.
class IMediaPlayer : public Referenced {
public:
    // From the size of an upright clip to that at which it is drawn, which saves decoding more. Null for its own size.
    using ShownSize = function<SizeI(const SizeI& clip)>;

    // A stretch of the sound that comes again and again, while the clip's time goes on.
    struct Round {
        RealFloat start = 0;
        RealFloat duration = 0;
    };

    struct Clip {
        String path;  // counts only without a media clip
        Ref<MediaClip> mediaClip;
        RealFloat startTime = 0;
        std::optional<RealFloat> endTime;  // no picture after it is wanted
        std::optional<Round> round;
        bool audio = true;  // which tracks to decode
        bool video = true;
        ShownSize shownSize;
        bool isDueSoon = true;  // otherwise it takes no line of the sound system before it is heard
    };

    // A player of video and audio files.
    static Ref<IMediaPlayer> New();

    // Hands the picture that is due to the texture location. Render thread.
    virtual void Update(RealFloat time) = 0;
    // Whether the picture that is due at that time, that of the last update, is still to come.
    virtual bool IsLate(RealFloat /*time*/) const { return false; }
    // Whether an encoder is going without what the clip is played for: pictures, or sound if no texture is bound.
    virtual bool HasBrokenOff() const { return false; }
    // In seconds; 0 while it is not known.
    virtual RealFloat GetDuration() const { return 0; }
    virtual bool BindToTexture(const Ref<TextureLocation>& location) = 0;
    virtual bool Load(const Clip& clip) = 0;
    virtual bool Play() = 0;
    virtual bool Pause() = 0;
    virtual bool Stop() { return true; }
    // A linear gain.
    virtual bool SetVolume(RealFloat volume) = 0;
    // False leaves the fade-out to the caller.
    virtual bool SetVolumeRamp(RealFloat /*startTime*/, RealFloat /*duration*/) { return false; }
    // The next update starts anew at its time, if there is one. All scenes wait for its picture if that is awaited;
    // else the old one stands meanwhile. False when only a new load can do that.
    virtual bool Reposition(bool /*awaited*/) { return false; }

    struct PictureTime {
        RealFloat first = 0;  // where the clip begins
        RealFloat now = 0;
        bool hasLeapt = false;  // since the last call
    };
    // Has the sound be heard where the pictures are. Returns by how many seconds it is ahead, which is negative where
    // they should wait for it; null without a sound. One that falls behind later, as on a busy machine, catches up by
    // itself.
    virtual std::optional<RealFloat> FollowWithSound(const PictureTime& /*pictures*/) { return std::nullopt; }
    // Silences it until it is to follow again. The pictures go on.
    virtual void HoldSound() {}

    // The sound goes to the encoder instead of being heard.
    virtual bool BindToEncoder(const Ref<IMediaEncoder>& /*encoder*/) { return true; }
};

}
