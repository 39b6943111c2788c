#pragma once

#include "highlight/api/IMarshallingCallbacks.h"

#include <json/forwards.h>

#include <map>

namespace morvik::zarvo {

// The items' ids as an array, which is all that scripts and states store of them.
Json::Value SerializeMediaIds(const zarvoapi::MediaList& items);

// Turns the ids of one stored text into items again. The application is asked once for each.
class StoredMedia {
public:
    explicit StoredMedia(const zarvoapi::IMarshallingCallbacks& callbacks) : m_callbacks(callbacks) {}

    // Empty when the id is not known. A video's still whose picture is gone gets it written again.
    std::shared_ptr<zarvoapi::IMediaItem> load(const std::string& id);
    // Only among those that have been loaded.
    std::shared_ptr<zarvoapi::IMediaItem> find(const std::string& id) const;

private:
    std::shared_ptr<zarvoapi::IMediaItem> loadFromApplication(const std::string& id);
    std::shared_ptr<zarvoapi::IMediaItem> loadStill(const std::string& id);

    const zarvoapi::IMarshallingCallbacks& m_callbacks;
    std::map<std::string, std::shared_ptr<zarvoapi::IMediaItem>> m_items;
};

}
