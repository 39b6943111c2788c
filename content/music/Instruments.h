#pragma once

#include "content/music/Sound.h"

namespace morvik::content {

// Sounds one note, held for that many seconds; it may ring on. How loud does not matter: the mixer evens that out.
using Instrument = Sound (*)(double hertz, double seconds);

namespace instruments {

Sound Piano(double hertz, double seconds);
Sound ElectricPiano(double hertz, double seconds);
Sound Guitar(double hertz, double seconds);
Sound Bells(double hertz, double seconds);
Sound Marimba(double hertz, double seconds);
Sound Vibraphone(double hertz, double seconds);
Sound Strings(double hertz, double seconds);
Sound ShortStrings(double hertz, double seconds);
Sound SynthPad(double hertz, double seconds);
Sound SynthPluck(double hertz, double seconds);
Sound Bass(double hertz, double seconds);
Sound SynthBass(double hertz, double seconds);

// Drums have no pitch, and all but the swell no length.
Sound Kick(double, double);
Sound Tom(double, double);
Sound Snare(double, double);
Sound Clap(double, double);
Sound Rim(double, double);
Sound Brush(double, double);
Sound HiHat(double, double);
Sound Shaker(double, double);
Sound Cymbal(double, double);
// Rises until its end, to lead into what follows.
Sound Swell(double, double seconds);

}

}
