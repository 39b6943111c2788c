// Pictures of the film, for the application.

#include "highlight/player/ZarvoPlayer.h"

#include "graphics/Image.h"
#include "host/FxHost.h"

#include "core/diagnostics/Trace.h"

namespace morvik::zarvo {

using namespace tilano;

// Not a Request: the callback is answered even when the player is gone.
void ZarvoPlayer::getSnapshotAsync(const SnapshotCallback& callback) {
    if (!callback) {
        return;
    }
    // A seek that comes after this request must not cancel the one before it, or the picture would
    // show an older position.
    KeepNewestSeek();
    Post(fx::Rule::HostLock, [player = weak_from_this(), callback] {
        if (const std::shared_ptr<ZarvoPlayer> held = player.lock()) {
            held->RequestSnapshot(callback);
        } else {
            callback({});
        }
    });
}

// Takes one request at a time, and answers a refused one at once with an empty picture. An
// accepted callback waits in m_snapshotCallback until ProcessSnapshots finds the texture set, or
// until the request is given up.
void ZarvoPlayer::RequestSnapshot(const SnapshotCallback& callback) {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::getSnapshotAsync\n");
    if (m_snapshotRequest) {
        Debug::Trace(TraceLevel::Error, "A previous snapshot was requested\n");
        callback({});
        return;
    }
    m_snapshotRequest = getSnapshotAsyncInner();
    if (!m_snapshotRequest) {
        Debug::Trace(TraceLevel::Error, "Snapshot future failed\n");
        callback({});
        return;
    }
    m_snapshotCallback = callback;
}

Ref<Future<Ref<Texture>>> ZarvoPlayer::getSnapshotAsyncInner() const {
    if (!m_stage) {
        Debug::Trace(TraceLevel::Error, "missing scene\n");
        return nullptr;
    }
    const fx::ViewSurface surface = m_view->GetSurface();
    if (!surface.window || surface.viewSize.width == 0 || surface.viewportSize.width == 0) {
        Debug::Trace(TraceLevel::Error, "viewSurface=%p, viewWidth=%d, viewportWidth=%d\n", surface.window,
                     surface.viewSize.width, surface.viewportSize.width);
        return nullptr;
    }
    if (!fx::FxHost::Instance().IsHosted(m_view)) {  // no frame would come
        Debug::Trace(TraceLevel::Error, "missing view\n");
        return nullptr;
    }
    // The cast keeps the fraction: a view 1280 wide in a viewport of 640 gives 0.5, where integers
    // would give 0. The check above has ruled out a width of 0.
    const RealFloat scale = static_cast<RealFloat>(surface.viewportSize.width) / surface.viewSize.width;
    return m_stage->GetRootScene()->GetSnapshot(RectangleI(), scale);
}

void ZarvoPlayer::ProcessSnapshots() {
    // Polled once a frame, so the render thread never waits for the texture.
    if (m_snapshotRequest && m_snapshotRequest->IsSet()) {
        AnswerSnapshot(m_snapshotRequest->Get());
    } else if (!fx::FxHost::Instance().GetGraphicsDevice()) {  // this frame has tried in vain to make one
        // Does nothing if no request is pending, since there is no callback then.
        AnswerSnapshot(nullptr);
    }
}

// The request ends first, so that the callback can make the next.
void ZarvoPlayer::AnswerSnapshot(const Ref<Texture>& texture) {
    m_snapshotRequest.reset();
    // Taking the callback out makes sure that it is answered once only.
    if (const SnapshotCallback callback = std::exchange(m_snapshotCallback, nullptr)) {
        JavaBitmap bitmap = texture ? CreatePlatformImage(texture) : JavaBitmap();
        CallOut([&] { callback(bitmap); });
        // The picture lasts only as long as the callback runs.
        ReleasePlatformImage(bitmap);
    }
}

}
