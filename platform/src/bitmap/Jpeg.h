#pragma once

#include <cstddef>
#include <span>

namespace morvik::platform {

// Whether a JPEG file has no data for some of its pixels, which decoders fill with grey. They warn of much else too
// that does no harm, and damaged data counts as data. False for a file that cannot be decoded at all.
bool LacksPixels(std::span<const std::byte> file);

}
