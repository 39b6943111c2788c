#pragma once

#include "testing/TemporaryFolder.h"

#include <optional>

namespace morvik::test {

// The least that the generator needs, written into a folder: nothing in it can be seen or heard. A host must run.
//
// Each built-in theme has the URI "brevan:theme:" and its folder's name, and a root with two markers, the segments "A"
// and "B" of two slots each, and the transition "Fade" of 400 ms out and 600 ms in. All but "zero" have the track
// "<folder>:music", and the music folder has "extra"; each lasts a minute. The end plate lasts 4 s, 1 s of it over
// the media.
void WriteSmallContentRoot(const TemporaryFolder& folder);

// For writing over those.
void WriteThemeScene(const TemporaryFolder& folder, const std::string& theme, bool withSegments, bool withTransition);
void WriteEndPlate(const TemporaryFolder& folder, std::optional<int> mediaEndFrame);

}
