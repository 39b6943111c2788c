#pragma once

#include "media/IMediaPlayer.h"
#include "scene/Node.h"

namespace morvik::tilano {

class Timeline;

// Plays a video or audio clip in step with its timeline. It draws nothing itself: the pictures go to a texture
// location. It has a player from the moment the clip is due, or is loaded ahead, and keeps it for later rounds.
class Media : public Node {
    MORVIK_NODE(Media, Node)

public:
    enum class State : int32_t { Stopped, Loaded, Paused, Playing };

    Media();
    ~Media() override;

    RealProperty Volume{1};           // linear; see SetLoadsSound
    RealProperty MediaInFrame{0};     // the clip's frame at the node's first one
    RealProperty SeekOffset{0};       // clip frames after that, where a load starts; a jump in time rewrites it
    RealProperty MediaDuration{0};    // how many clip frames the node's Duration spans
    RealProperty FramesPerSecond{0};  // turns clip frames into seconds
    RealProperty OutroVolumeRampStartTime{0};  // in seconds of the clip
    RealProperty OutroVolumeRampDuration{0};   // in seconds; 0 for no fade-out

    // What the next load plays: the media clip if there is one, else the file. Neither is saved or cloned.
    void SetPath(const String& path) { m_path = path; }
    const String& GetPath() const { return m_path; }
    void SetMediaClip(const Ref<MediaClip>& clip) { m_mediaClip = clip; }

    // Whether later loads open the sound. Unless this is called, they do when the Volume is above 0 at that time.
    void SetLoadsSound(bool loads) { m_loadsSound = loads; }

    // What the sound does together with the picture: its share of the Volume changes evenly. Times are in seconds of
    // the clip.
    struct SoundFade {
        RealFloat startTime = 0;
        RealFloat duration = 0;
        RealFloat from = 1;
        RealFloat to = 1;
    };
    void SetSoundFade(const SoundFade& fade) { m_soundFade = fade; }

    // Keeps the pictures no larger than they are drawn. Called in every later load, on its thread.
    void SetShownSize(const IMediaPlayer::ShownSize& shownSize) { m_shownSize = shownSize; }

    // In seconds of the clip. Later loads decode no picture beyond it, so no later time may be asked for.
    void SetEndTime(RealFloat time) { m_endTime = time; }
    // Has later loads repeat a stretch of the sound.
    void SetRound(const IMediaPlayer::Round& round) { m_round = round; }

    // They hold for every later load. A clip that is open refuses a change, until Stop.
    virtual bool BindToTexture(const Ref<TextureLocation>& location);
    virtual bool BindToEncoder(const Ref<IMediaEncoder>& encoder);

    // Opens the clip and starts decoding. Update does so when nobody has; a worker may, until the node is updated.
    using Node::Load;
    virtual bool Load() { return Open(/*isDueSoon=*/true); }
    // The same for one that may not be seen soon, or ever: it takes no line of the sound system yet.
    bool LoadForLater() { return Open(/*isDueSoon=*/false); }

    bool Play();
    // The pause outlasts a new load, until Resume.
    virtual void Pause();
    virtual void Resume();
    // Lets go of the player. The last picture stays where it is.
    virtual void Stop();
    // The next update is a jump, however near its time lies to the last, and everything waits for its picture.
    void Reposition() { m_repositions = true; }
    State GetState() const { return m_state; }
    // In seconds, of the whole clip; 0 while none is loaded.
    RealFloat GetClipDuration() const { return m_state == State::Stopped ? 0 : m_player->GetDuration(); }
    // Whether the last update that was to play the clip could not.
    bool HasFailed() const { return m_failed; }

    // ---- The sound, for the host under its lock. A clip is heard only when it has been cued.

    // All that play, wherever they are.
    static List<Ref<Media>> GetPlaying();
    // The timeline by whose clock this clip goes; null while that stands still, or the clip's frames are not there.
    const Timeline* FindRunningClock() const;
    // Has the sound join the pictures, `elapsed` seconds after the scenes were last updated, also if it is hidden
    // there. For the result see IMediaPlayer::FollowWithSound.
    std::optional<RealFloat> CueSound(RealFloat elapsed);
    // Until it is cued again.
    void HoldSound();

    // For an owner that does not attach it. The clip is loaded and updated only while the parent can be seen.
    using Node::SetParent;
    Timeline* FindParentTimeline() const;

    using Node::Update;
    void Update(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    void Emit(MemoryTracer* tracer) override;

    event<void(RealFloat dt, RealFloat time)> OnUpdate;
    event<void(RealFloat mediaTime)> OnMediaTime;  // in seconds of the clip, before the player hears of it
    event<void(State)> OnStateChange;

protected:
    virtual Ref<IMediaPlayer> CreatePlayer() const;

private:
    void RegisterProperties();

    // Guarded by the host lock.
    static List<Media*>& PlayingNodes();

    bool Open(bool isDueSoon);
    bool LoadsSound() const { return m_loadsSound.value_or(Volume.Value() > 0); }
    bool IsParentVisible() const;
    RealFloat GetStartTime() const;
    RealFloat ToClipFrames(RealFloat frame) const;
    RealFloat ToMediaTime(RealFloat frame) const;
    bool IsJump(RealFloat mediaTime) const;
    void StartAnew();
    void End();
    bool UpdatePlayer(RealFloat mediaTime);
    bool HoldsUpScenes() const;
    void UpdateVolume(RealFloat mediaTime);
    const Timeline* FindClock() const;
    void SetState(State state);

    Ref<MediaClip> m_mediaClip;
    String m_path{u""};
    IMediaPlayer::ShownSize m_shownSize;
    std::optional<RealFloat> m_endTime;
    std::optional<IMediaPlayer::Round> m_round;
    Ref<TextureLocation> m_textureLocation;
    Ref<IMediaEncoder> m_encoder;

    Ref<IMediaPlayer> m_player;
    State m_state = State::Stopped;
    bool m_playerRamps = false;  // it fades out by itself
    bool m_pausedOnRequest = false;
    bool m_repositions = false;
    bool m_failed = false;
    std::optional<bool> m_loadsSound;
    bool m_hasLoadedSound = false;
    SoundFade m_soundFade;
    std::optional<RealFloat> m_lastFrame;  // since its InFrame, at the last update of the player
    RealFloat m_lastClockFrame = 0;        // and where its clock stood
    std::optional<uint32_t> m_cuedLeaps;   // of the clock, when the sound was last cued; nothing after a jump
};

}
