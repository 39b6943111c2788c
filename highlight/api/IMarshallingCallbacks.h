#pragma once

#include "highlight/api/IMediaItem.h"
#include "highlight/api/IMusicItem.h"

namespace zarvoapi {

// Turns the ids of a stored script or generator state into items again, on the thread that reads it.
// An empty answer means that the id is not known.
class IMarshallingCallbacks {
public:
    virtual ~IMarshallingCallbacks() = default;

    virtual std::shared_ptr<IMediaItem> loadMediaItem(const std::string& id) const = 0;
    virtual std::shared_ptr<const IMusicItem> loadMusicItem(const std::string& id) const = 0;
};

}
