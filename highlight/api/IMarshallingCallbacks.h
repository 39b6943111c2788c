#pragma once

#include "highlight/api/IMediaItem.h"
#include "highlight/api/IMusicItem.h"

namespace zarvoapi {

// Turns the ids of a stored script or generator state into items again, on the thread that reads it. A single empty
// answer makes the reading fail. So return the item of a deleted file too, then take it out of the media list, or
// choose other music, and render again.
class IMarshallingCallbacks {
public:
    virtual ~IMarshallingCallbacks() = default;

    virtual std::shared_ptr<IMediaItem> loadMediaItem(const std::string& id) const = 0;
    virtual std::shared_ptr<const IMusicItem> loadMusicItem(const std::string& id) const = 0;
};

}
