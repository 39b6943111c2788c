#pragma once

#include "graphics/Texture.h"
#include "media/IMediaFrame.h"
#include "media/android/MediaClasses.h"

namespace morvik::tilano {

// A Java MediaFrame, whose picture or sound stays with the platform. It may be released on any thread.
class MediaFrameAndroid final : public IMediaFrame {
public:
    MediaFrameAndroid(const JavaMediaFrame& frame, const Ref<Texture>& texture);
    ~MediaFrameAndroid() override;

    MediaTrackType GetType() const override;
    RealFloat GetPresentationTime() const override { return m_presentationTime; }
    RealFloat GetDuration() const override { return m_duration; }
    uint32_t GetSize() const override { return 0; }
    const void* GetData(uint32_t /*plane*/, uint32_t* /*size*/) const override { return nullptr; }
    Ref<Texture> GetTexture() override;

    const JavaMediaFrame& GetJavaFrame() const { return m_frame; }

private:
    void ReleaseJavaFrame(bool render) const { m_frame.Call("release", render); }

    const JavaMediaFrame m_frame;
    const Ref<Texture> m_texture;
    // Asked once, on the pump's thread: the render thread wants them at every update.
    const RealFloat m_presentationTime;
    const RealFloat m_duration;
};

}
