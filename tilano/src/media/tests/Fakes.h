#pragma once

#include "graphics/Texture.h"
#include "graphics/TextureLocation.h"
#include "media/IMediaEncoder.h"
#include "media/IMediaReaderTrack.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>

namespace morvik::tilano {

// Keeps what it is given.
struct Slot : TextureLocation {
    Ref<Texture> GetCurrentTexture() override { return texture; }
    bool SetTexture(const Ref<Texture>& next) override {
        texture = next;
        ++changes;
        return true;
    }

    // The ID of its texture, or -1.
    int Shown() const { return texture ? static_cast<int>(texture->GetID()) : -1; }

    Ref<Texture> texture;
    int changes = 0;
};

// Frame n lasts from second n to the next, has ten bytes, and shows a texture whose ID is n.
struct FakeFrame : IMediaFrame {
    explicit FakeFrame(int n) : number(n) {}

    MediaTrackType GetType() const override { return MediaTrackType::Video; }
    RealFloat GetPresentationTime() const override { return static_cast<RealFloat>(number); }
    RealFloat GetDuration() const override { return 1; }
    uint32_t GetSize() const override { return 10; }
    const void* GetData(uint32_t, uint32_t*) const override { return nullptr; }
    Ref<Texture> GetTexture() override {
        const auto texture = MakeRef<Texture>();
        texture->ID = number;
        return texture;
    }

    const int number;
};

// Gives the frames that the test has offered, and is active until the test says otherwise.
class FakeTrack : public IMediaReaderTrack {
public:
    explicit FakeTrack(MediaTrackType type) : m_type(type) {}

    void Offer(std::initializer_list<int> numbers) {
        std::lock_guard lock(m_mutex);
        m_offered.insert(m_offered.end(), numbers);
    }

    // Until a reader has come back for more after the last frame, which therefore is in its sink.
    bool WaitUntilDrained() {
        std::unique_lock lock(m_mutex);
        return m_drained.wait_for(lock, std::chrono::seconds(10)) == std::cv_status::no_timeout && m_offered.empty();
    }

    Ref<IMediaFrame> Read() override {
        std::lock_guard lock(m_mutex);
        if (m_offered.empty()) {
            m_drained.notify_all();
            return nullptr;
        }
        const int number = m_offered.front();
        m_offered.pop_front();
        return MakeRef<FakeFrame>(number);
    }

    bool Start(RealFloat) override { return true; }
    void Rest() override {}

    void SkipTo(RealFloat time) override {
        std::lock_guard lock(m_mutex);
        while (m_offered.size() > 1 && static_cast<RealFloat>(m_offered[1]) <= time) {
            m_offered.pop_front();
        }
    }

    MediaStatus GetStatus() const override {
        ++questions;
        return status;
    }
    MediaTrackType GetType() const override { return m_type; }
    uint32_t GetMaxFrameSlots() const override { return 4; }

    std::atomic<MediaStatus> status = MediaStatus::Active;
    mutable std::atomic<int> questions = 0;  // about that

private:
    const MediaTrackType m_type;
    std::mutex m_mutex;
    std::condition_variable m_drained;
    std::deque<int> m_offered;
};

// Knows the volume of the one source that is attached.
struct FakeEncoder : IMediaEncoder {
    struct Source : IMediaEncoderSource {
        void SetVolume(RealFloat value) override { volume = value; }
        RealFloat volume = -1;
    };

    bool Create(const String&, const EncoderSettings&) override { return true; }
    Ref<WindowHandle> GetWindow(int, int) override { return nullptr; }
    bool Finalize() override { return true; }
    Ref<IMediaEncoderSource> AttachAudioSource(const Ref<IMediaReaderTrack>&) override {
        return source = MakeRef<Source>();
    }
    void DetachAudioSource(const Ref<IMediaEncoderSource>&) override { source.reset(); }

    Ref<Source> source;
};

}
