#pragma once

#include "codecs/Libav.h"

namespace morvik::platform {

// Whether a picture is HDR, by either HLG or PQ. Its colours are taken to be those of BT.2020, as in all such clips.
bool IsHdr(const AVFrame& frame);

// Writes an HDR picture, in 4:2:0 of 10 bits, as RGBA for an ordinary screen. Up to the white of a page, at 203 cd/m²,
// it is nearly as bright as its SDR twin; what is brighter, up to 10,000 cd/m², shares the little room above. With a
// negative stride the rows go upwards.
void ToneMap(const AVFrame& frame, uint8_t* rgba, int stride);

}
