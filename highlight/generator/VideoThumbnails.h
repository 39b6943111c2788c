#pragma once

#include "highlight/api/IMediaItem.h"

namespace morvik::zarvo {

// The list with a still before each video that follows a video: its first frame, which is written into the folder
// now. A still whose picture could not be written is in the list all the same. Without a folder there are none.
zarvoapi::MediaList insertVideoThumbnailBetweenVideos(const zarvoapi::MediaList& media, const std::string& folder);

}
