#pragma once

namespace morvik::platform {

class RegularFile;

// Whether a JPEG file has no data for some of its pixels, which decoders fill with grey. They warn of much else too
// that does no harm, and damaged data counts as data. False for a file that cannot be decoded at all, or that goes over
// its pixels more than `maxPasses` times.
bool LacksPixels(const RegularFile& file, int maxPasses);

}
