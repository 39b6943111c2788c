#pragma once

#include "core/callables/function.h"
#include "core/containers/List.h"
#include "core/math/Rectangle.h"
#include "core/threads/Future.h"
#include "graphics/AndroidClasses.h"

namespace morvik::tilano {
class Texture;
class Timeline;
}

namespace morvik::fx {

// One picture of a timeline, and all who wait for it. The engine answers to this object and not to the control that
// asked, which may be gone by then. Under the host lock.
class PendingSnapshot : public Referenced {
public:
    using TextureFuture = Future<Ref<tilano::Texture>>;
    using SnapshotCallbackHolder = function<void(const tilano::JavaBitmap&)>;

    PendingSnapshot();
    ~PendingSnapshot() override;

    // Null once it has been answered: the picture then belongs to those who asked for it.
    const Ref<TextureFuture>& GetFuture() const { return m_snapshotFuture; }
    void AddCallback(SnapshotCallbackHolder callback) { m_snapshotCallbacks.push_back(std::move(callback)); }
    bool IsPending() const { return m_snapshotFuture != nullptr; }

    // Asks the engine for the picture, unless that has been done. Without a timeline the answer is null, at once.
    void Request(const Ref<tilano::Timeline>& timeline, const RectangleI& rectangle, RealFloat scale);
    // Withdraws the request and answers null.
    void Cancel();

private:
    void RenderToSnapshotCallback(const Ref<tilano::Texture>& texture);

    Ref<TextureFuture> m_snapshotFuture;
    List<SnapshotCallbackHolder> m_snapshotCallbacks;
    Ref<tilano::Timeline> m_snapshotTimeline;  // while the engine has the request
};

}
