#pragma once

#include <set>
#include <string>

// The pictures of the stills that announce videos. Behind the picture, a file names its video, so that videos of one
// name never get each other's, whichever is rendered first.
namespace morvik::zarvo {

// Where the video's picture is in that folder, or may be written: not at the paths that other videos have been given,
// but have no picture at.
std::string FindStillPath(const std::string& folder, const std::string& videoFilename,
                          const std::set<std::string>& givenPaths = {});

// False when it is another video's. An older file, which names none, may be anybody's.
bool MayShowStillOf(const std::string& path, const std::string& videoFilename);

// Makes the folder too.
bool SaveStill(const std::string& videoFilename, const std::string& path);

}
