// Frames that somebody asks for: fixed steps, and pictures of what was drawn.

#include "core/diagnostics/Assert.h"
#include "core/diagnostics/Trace.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/Texture.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "jni/JavaCallbackScope.h"
#include "scene/timeline/Timeline.h"

namespace morvik::fx {

using namespace tilano;

namespace {

// GL keeps the bottom row first.
bool TurnOver(Texture& texture) {
    // The turned rows go to a buffer of their own, and the texture is given them only once the
    // allocation and the copy have both worked. On false its pixels have not been set.
    Binary rows;
    if (!rows.Allocate(texture.Pixels.Value().Length()) ||
        !texture.CopyOutBuffer(rows.WritablePointer(), texture.GetStride(), /*flip=*/true)) {
        return false;
    }
    texture.SetPixels(texture.Width.Value(), texture.Height.Value(), texture.GetTextureFormat(), rows);
    return true;
}

}

bool FxHost::StepRendering(RealFloat delta, uint32_t timeoutMs) {
    AutoHostLock lock;
    // Stored under the same lock that registers the step, so the delta is in place before the step
    // is signalled. When several calls share one pending step, the last delta stored stands.
    m_stepDelta = delta;
    return RequestStepAndWait(lock, timeoutMs);
}

bool FxHost::StepTimeline(const Ref<Timeline>& timeline, int frames, uint32_t timeoutMs) {
    AutoHostLock lock;
    if (!m_device || !timeline || timeline->FramesPerSecond.Value() == 0) {
        return false;
    }
    // The timeline counts as playing only for this one update; its former state is put back before
    // the step is requested.
    const PlaybackState::Enum state = timeline->PlaybackState.Value();
    timeline->PlaybackState = PlaybackState::Playing;
    // Frames become seconds: 30 frames at 60 per second advance the timeline by 0.5. The zero
    // check above guards this division.
    timeline->UpdateSynchronous(*m_device, static_cast<RealFloat>(frames) / timeline->FramesPerSecond.Value());
    timeline->PlaybackState = state;
    return RequestStepAndWait(lock, timeoutMs);
}

// Those who ask at the same time share one step.
bool FxHost::RequestStepAndWait(AutoHostLock& lock, uint32_t timeoutMs) {
    if (!GetRenderThread().IsValid()) {
        return false;
    }
    if (!m_pendingStep) {
        m_pendingStep = MakeRef<Future<bool>>();
    }
    // Once the lock is gone m_pendingStep may be cleared or replaced, so the wait and the
    // comparison below need a reference of their own.
    const Ref<Future<bool>> step = m_pendingStep;
    m_stepEvent.Signal();
    lock.Unlock();

    MORVIK_ASSERT(!HoldingHostLock());
    // A caller that held the lock before this call still holds it after the one Unlock(). It gets
    // a timeout of 0, since waiting with the lock would hold up the thread that has to do the
    // step.
    if (!step->Wait(HoldingHostLock() ? 0 : timeoutMs)) {
        lock.Lock();  // a step that has begun is finished by now
        // Another request may have put a new step here meanwhile, and that one must stay.
        // Withdrawing sets the future to false, which also ends the wait of others who share it
        // and lets Get() return.
        if (m_pendingStep == step) {
            WithdrawStep_HostLocked();
        }
    }
    return step->Get();
}

void FxHost::WithdrawStep_HostLocked() {
    if (const auto step = std::exchange(m_pendingStep, nullptr)) {
        step->Set(false);
    }
}

void FxHost::ExpectPicture() {
    m_pictureExpected = true;
    m_onPictureExpected();
    if (!IsAnyViewShown()) {
        RenderFrameOnly();  // no other frame would come
    }
}

Ref<Texture> FxHost::CaptureBackBuffer() {
    return CallAndWait(Rule::HostLock, [this] {
        if (!m_device) {
            Debug::Trace(TraceLevel::Error, "FxHost::CaptureBackBuffer(): Graphics device null\n");
        }
        return ReadBackBuffer_HostLocked();
    });
}

void FxHost::CaptureBackBuffer(const BackBufferCallbackHolder& callback) {
    const auto capture = [this, callback] {
        // The callback runs even if nothing could be read; it then gets an empty bitmap.
        const Ref<Texture> texture = ReadBackBuffer_HostLocked();
        const JavaBitmap bitmap = texture ? texture->CreateJavaBitmapFromTexture() : JavaBitmap();
        JavaCallbackScope scope;
        callback(bitmap);
    };
    if (MayRunInline(Rule::RenderDispatcher)) {
        capture();
        return;
    }
    Post(Rule::Timeline, [this, capture] {  // the next frame after all that was asked for before
        ExpectPicture();
        PostLater(Rule::RenderDispatcher, capture);
    });
}

Ref<Texture> FxHost::ReadBackBuffer_HostLocked() {
    Texture* created = nullptr;
    const RectangleI all{0, 0, m_surface.viewportSize.width, m_surface.viewportSize.height};
    const bool read = m_device && m_surface.IsSeen() && m_device->ReadPixels(all, &created, ReadPixelsMode::BottomUp);
    const Ref<Texture> texture = created;
    // A failed read ends the test before TurnOver(), so a null texture is not dereferenced.
    return read && TurnOver(*texture) ? texture : nullptr;
}

}
