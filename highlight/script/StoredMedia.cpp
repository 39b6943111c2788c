#include "highlight/script/StoredMedia.h"

#include "core/diagnostics/Trace.h"
#include "core/io/FileStream.h"
#include "highlight/script/VideoStillMediaItem.h"
#include "media/MediaFrameCapture.h"

#include <json/value.h>

namespace morvik::zarvo {

using zarvoapi::IMediaItem;

namespace {

void EnsurePicture(const std::string& path, const std::string& videoFilename) {
    if (FileStream picture; picture.Open(path, FileMode::Read)) {
        return;
    }
    if (!InsertThumbnailHelpers::isThumbnailPathOf(path, videoFilename)) {
        Debug::Trace(TraceLevel::Warning, "StoredMedia: %s is no place for a still of %s\n", path, videoFilename);
        return;
    }
    tilano::SaveMediaFrame(videoFilename, 0, path);
}

}

Json::Value SerializeMediaIds(const zarvoapi::MediaList& items) {
    Json::Value ids(Json::arrayValue);
    for (const auto& item : items) {
        ids.append(item->getId());
    }
    return ids;
}

std::shared_ptr<IMediaItem> StoredMedia::load(const std::string& id) {
    return InsertThumbnailHelpers::isGeneratedThumbnail(id) ? loadStill(id) : loadFromApplication(id);
}

std::shared_ptr<IMediaItem> StoredMedia::find(const std::string& id) const {
    const auto found = m_items.find(id);
    return found == m_items.end() ? nullptr : found->second;
}

std::shared_ptr<IMediaItem> StoredMedia::loadFromApplication(const std::string& id) {
    std::shared_ptr<IMediaItem>& item = m_items[id];
    if (!item) {
        item = m_callbacks.loadMediaItem(id);
    }
    return item;
}

std::shared_ptr<IMediaItem> StoredMedia::loadStill(const std::string& id) {
    std::shared_ptr<IMediaItem>& still = m_items[id];
    if (still) {
        return still;
    }
    if (const auto video = loadFromApplication(InsertThumbnailHelpers::getOriginalId(id))) {
        still = std::make_shared<VideoStillMediaItem>(id, video->getMediaItemFormat());
        EnsurePicture(still->getFilename(), video->getFilename());
    }
    return still;
}

}
