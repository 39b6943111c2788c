#pragma once

#include "media/IMediaPlayer.h"

// Single pictures out of video files, upright. Times are in seconds. Both block while they decode; any thread.
namespace morvik::tilano {

// Of that size if one is given. Null on failure.
Ref<Texture> CaptureMediaFrame(const String& path, RealFloat time, const IMediaPlayer::ShownSize& shownSize = {});

// Writes a JPEG file. After a failure an older file of that name is as it was.
bool SaveMediaFrame(const String& path, RealFloat time, const String& outputPath);

}
