#pragma once

#include "platform/Pixels.h"

#include <string>

// Single pictures out of video files, turned upright. Times are in seconds. Every failure is logged.
namespace morvik::platform {

// Null on failure.
MORVIK_PLATFORM_API std::shared_ptr<Pixels> CaptureStill(const std::string& clipPath, double time);

// Writes a JPEG file. After a failure an older file of that name is as it was.
MORVIK_PLATFORM_API bool SaveStill(const std::string& clipPath, double time, const std::string& jpegPath);

}
