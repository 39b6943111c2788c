#pragma once

#include "media/GatedList.h"
#include "media/IMediaFrame.h"

namespace morvik::tilano {

// Decoded frames that wait for their turn. It is full by count, by bytes or by seconds; a limit of 0 is none.
class MediaFrameList : public GatedList<Ref<IMediaFrame>> {
public:
    MediaFrameList(uint32_t capacity, uint32_t maxBytes, RealFloat maxDuration)
        : GatedList(capacity), m_maxBytes(maxBytes), m_maxDuration(maxDuration) {}

    bool Push(const Ref<IMediaFrame>& frame) override;
    Ref<IMediaFrame> Pop() override;
    void Clear() override;
    // Clears the rest of it.
    void KeepFirst();
    bool IsFull() const override;

    // How long the gate of a full list may stay closed though there is room again.
    virtual uint32_t GetRetryMs() const { return kWaitForever; }

    // The sums over the frames in the list.
    uint32_t GetSize() const;
    RealFloat GetDuration() const;

private:
    const uint32_t m_maxBytes;
    const RealFloat m_maxDuration;
    uint32_t m_bytes = 0;
    RealFloat m_duration = 0;
};

}
