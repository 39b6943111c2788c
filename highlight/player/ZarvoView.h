#pragma once

#include "media/Media.h"
#include "view/FxView.h"

#include <functional>

namespace morvik::zarvo {

// The view in which a player shows its scenes. It calls the player in each frame, has a time of its own that can stand
// still, and reaches all music and video that play in it. Under the host lock.
class ZarvoView : public fx::FxType<ZarvoView, fx::FxView> {
public:
    static constexpr fx::TypeIdentity kIdentity{fx::typeids::kZarvoView, u"morvik::zarvo::ZarvoView"};

    // Not hosted yet. Any thread.
    static Ref<ZarvoView> CreateInstance(fx::FxObject* parent = nullptr);

    // Called after each frame, before the controls are processed.
    virtual void SetOnProcess(const function<void()>& onProcess) { m_onProcess = onProcess; }
    // Called between a frame's update and its drawing. It answers whether it has changed the scenes.
    void SetOnPreRender(const function<bool()>& onPreRender) { m_onPreRender = onPreRender; }

    // Also pauses the media, or resumes them.
    void StopTime(bool stop);
    // The film goes on, and is heard again, from the next frame on.
    void StartTimeAnew();
    // Has sound and video go on from exactly where their timelines stand.
    void RepositionMedia();
    // The volume is that of the videos. The music plays at its own.
    void SetVolume(RealFloat volume, bool muted, const Ref<tilano::Media>& music);
    // One that is due and cannot be played, or null.
    Ref<tilano::Media> FindFailedMedia();

    void Update(tilano::GraphicsDevice& device, RealFloat frameTime) override;
    void PreRender(tilano::GraphicsDevice& device) override;
    void Process(tilano::GraphicsDevice* device) override;
    bool IsMoving(const tilano::Node& timeline) const override;

protected:
    ZarvoView() = default;

private:
    void ForEachMedia(const std::function<void(tilano::Media&)>& visit);

    function<void()> m_onProcess;
    function<bool()> m_onPreRender;
    bool m_timeStopped = false;
    bool m_dropsElapsedTime = false;
};

}
