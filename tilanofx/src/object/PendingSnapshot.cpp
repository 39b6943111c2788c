/*
 * Obtains one picture of a timeline and hands it to a future and to callbacks. Request registers
 * with the engine and asks for a frame. The engine's answer, Cancel and a missing timeline all end
 * in RenderToSnapshotCallback, which gives up the future and so makes later requests and answers
 * do nothing.
 */
#include "object/PendingSnapshot.h"

#include "graphics/Texture.h"
#include "host/FxHost.h"
#include "scene/Dirty.h"
#include "scene/timeline/Timeline.h"

namespace morvik::fx {

using namespace tilano;

namespace {

// Even while the pace maker rests.
void AskForPicturedFrame() {
    Dirty::SetDirty();
    FxHost::Instance().ExpectPicture();
    FxHost::Instance().RenderFrameOnly();
}

}

PendingSnapshot::PendingSnapshot() : m_snapshotFuture(MakeRef<TextureFuture>()) {}

PendingSnapshot::~PendingSnapshot() = default;

void PendingSnapshot::Request(const Ref<Timeline>& timeline, const RectangleI& rectangle, RealFloat scale) {
    if (!IsPending() || m_snapshotTimeline) {
        return;
    }
    if (!timeline) {
        RenderToSnapshotCallback(nullptr);
        return;
    }
    m_snapshotTimeline = timeline;
    // Holds a reference to this object, so it lives until the engine lets go of the callback.
    const auto deliver = [self = Ref(this)](Ref<Texture> texture) { self->RenderToSnapshotCallback(texture); };
    Timeline::AddPendingSnapshotTimeline(timeline, deliver, rectangle, scale, ReadPixelsMode::TopDown);
    AskForPicturedFrame();
}

void PendingSnapshot::Cancel() {
    if (m_snapshotTimeline) {
        // Must precede the answer below, which clears m_snapshotTimeline.
        Timeline::RemovePendingSnapshotTimeline(m_snapshotTimeline);
    }
    RenderToSnapshotCallback(nullptr);
}

// It stops being pending first, so a callback that asks for a snapshot gets a new one.
void PendingSnapshot::RenderToSnapshotCallback(const Ref<Texture>& texture) {
    const Ref<TextureFuture> future = std::exchange(m_snapshotFuture, nullptr);
    if (!future) {
        return;
    }
    m_snapshotTimeline = nullptr;
    const List<SnapshotCallbackHolder> callbacks = std::move(m_snapshotCallbacks);
    // The bitmap is made only if a callback wants it. Without a texture the callbacks get an empty
    // one.
    const JavaBitmap bitmap = texture && !callbacks.empty() ? texture->CreateJavaBitmapFromTexture() : JavaBitmap();
    for (const SnapshotCallbackHolder& callback : callbacks) {
        callback(bitmap);
    }
    // Set last, so whoever waits on the future wakes after the callbacks have run.
    future->Set(texture);
}

}
