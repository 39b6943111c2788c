/*
 * Turns stored ids back into media items. An id that marks a generated still leads first to its
 * video, which the application supplies, and then to the picture, which is written again if it is
 * missing or belongs to another video. Both kinds are kept in one map under the id that was asked
 * for, and find() reads only from there.
 */
#include "highlight/script/StoredMedia.h"

#include "core/diagnostics/Trace.h"
#include "core/io/FileUtilities.h"
#include "highlight/script/StillPictures.h"
#include "highlight/script/VideoStillMediaItem.h"

#include <json/value.h>

namespace morvik::zarvo {

using zarvoapi::IMediaItem;

namespace {

// Returns the picture's path, which is another one if that has been taken meanwhile.
std::string EnsurePicture(const std::string& path, const std::string& videoFilename) {
    // A file that does not exist names no owner, so it does not count as taken.
    const bool isTaken = !MayShowStillOf(path, videoFilename);
    if (!isTaken && FileExists(path)) {
        return path;
    }
    // The path comes out of the stored id, so a picture is written only where one for this video
    // could have been generated.
    if (!InsertThumbnailHelpers::isThumbnailPathOf(path, videoFilename)) {
        Debug::Trace(TraceLevel::Warning, "StoredMedia: %s is no place for a still of %s\n", path, videoFilename);
        return path;
    }
    const std::string place = isTaken ? FindStillPath(path.substr(0, path.rfind('/')), videoFilename) : path;
    SaveStill(videoFilename, place);
    return place;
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
    // The reference outlives the insertion of the video below, because a std::map never moves its
    // elements. The key stays the stored id even if the still gets a new path, so that find()
    // works with the ids in the text.
    std::shared_ptr<IMediaItem>& still = m_items[id];
    if (still) {
        return still;
    }
    const std::string videoId = InsertThumbnailHelpers::getOriginalId(id);
    if (const auto video = loadFromApplication(videoId)) {
        const std::string path = EnsurePicture(InsertThumbnailHelpers::getThumbnailFilename(id), video->getFilename());
        still = std::make_shared<VideoStillMediaItem>(InsertThumbnailHelpers::generateThumbnailId(videoId, path),
                                                      video->getMediaItemFormat());
    }
    return still;
}

}
