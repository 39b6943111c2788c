/*
 * Puts a still picture between two videos that follow each other. The list is copied item by item,
 * and where both the previous and the current item are videos, a picture of the current one is
 * saved to the folder and a media item for it goes in first. The paths given out so far are shared
 * by all stills of one call.
 */
#include "highlight/generator/VideoThumbnails.h"

#include "core/threads/Timer.h"
#include "highlight/script/StillPictures.h"
#include "highlight/script/VideoStillMediaItem.h"
#include "highlight/session/TraceVerbose.h"

namespace morvik::zarvo {

using zarvoapi::IMediaItem;

namespace {

bool IsVideo(const IMediaItem& item) {
    return item.getMediaItemType() == korvi::MediaItemType::VIDEO;
}

std::shared_ptr<IMediaItem> MakeStill(const IMediaItem& video, const std::string& folder,
                                      std::set<std::string>& givenPaths) {
    const std::string videoFilename = video.getFilename();
    const std::string path = FindStillPath(folder, videoFilename, givenPaths);
    // Recorded at once, so that the search for the next still's path knows this one is taken,
    // whatever becomes of the file.
    givenPaths.insert(path);

    TraceVerbose("Generating media frame at %s...\n", path);
    Timer timer;
    timer.Start();
    SaveStill(videoFilename, path);
    TraceVerbose("Generation complete in %f secs!\n", timer.GetTime());

    // The id is built from the video's id and the path, and the new item is made from that id and
    // the video's format alone.
    const std::string id = InsertThumbnailHelpers::generateThumbnailId(video.getId(), path);
    return std::make_shared<VideoStillMediaItem>(id, video.getMediaItemFormat());
}

void TraceItem(const char* what, const IMediaItem& item) {
    TraceVerbose("%s duration=%d type=%d filename=%s\n", what, item.getDurationMs(), item.getMediaItemType(),
                 item.getFilename());
}

}

zarvoapi::MediaList insertVideoThumbnailBetweenVideos(const zarvoapi::MediaList& media, const std::string& folder) {
    if (media.empty() || folder.empty()) {
        return media;
    }
    // The separator is reserved for the id, so a folder that contains it gets no stills and the
    // list goes back unchanged.
    if (folder.find(InsertThumbnailHelpers::kSeparator) != std::string::npos) {
        Debug::Trace(TraceLevel::Warning, "No stills between videos: an id cannot name the folder %s\n", folder);
        return media;
    }
    TraceVerbose("GeneratoreCore::addPhotosBetweenVideos(): Starting with MediaItem list sized=%d\n", media.size());

    std::set<std::string> givenPaths;
    zarvoapi::MediaList withStills{media.front()};
    for (size_t index = 1; index < media.size(); ++index) {
        // Looks at the given list, not at the growing one, so a still never counts as a neighbour.
        // Video A, video B, photo, video C become A, still of B, B, photo, C.
        if (IsVideo(*media[index - 1]) && IsVideo(*media[index])) {
            withStills.push_back(MakeStill(*media[index], folder, givenPaths));
            TraceItem("Inserted stillMediaItem", *withStills.back());
        }
        withStills.push_back(media[index]);
        TraceItem("MediaItem", *media[index]);
    }
    TraceVerbose("Created new media item list sized=%d\n", withStills.size());
    return withStills;
}

}
