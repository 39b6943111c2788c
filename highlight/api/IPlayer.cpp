#include "highlight/api/IPlayer.h"

#include <future>

namespace zarvoapi {

bool IPlayer::getSnapshot(Bitmap* bitmap) {
    if (!bitmap) {
        return false;
    }
    // Only the callback owns the promise: a request that is dropped breaks it, which ends the wait.
    auto promise = std::make_shared<std::promise<Bitmap>>();
    std::future<Bitmap> picture = promise->get_future();
    getSnapshotAsync([promise = std::move(promise)](Bitmap taken) { promise->set_value(std::move(taken)); });
    try {
        *bitmap = picture.get();
        return true;
    } catch (const std::future_error&) {
        return false;
    }
}

}
