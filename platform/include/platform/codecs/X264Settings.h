#pragma once

namespace morvik::platform {

// How a film's pictures are encoded. There are no B-frames: at such a preset they lose much of their fine detail, and
// the pictures between them would stand out. What that saves in time goes into closer searches.
// Films note these settings, and scripts/film knows its earlier ones by them.
inline constexpr char kX264Preset[] = "veryfast";
inline constexpr char kX264Params[] = "bframes=0:ref=2:subme=3";

}
