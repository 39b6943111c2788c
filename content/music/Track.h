#pragma once

#include "content/music/Instruments.h"

#include <map>
#include <string>
#include <vector>

namespace morvik::content {

inline constexpr size_t kBarsPerPhrase = 4;

// What happens in each phrase of a track. The form has a letter for each, or "." for silence; a letter's pattern
// is repeated to fill the phrase. docs/themes.md has the notation.
struct Line {
    std::string form;
    std::map<char, std::string> patterns;
};

// How a part sits in the mix.
struct Seat {
    float level = -20;  // of one note, in dB
    float pan = 0;      // -1 is left
    float room = 0;     // how much goes to the reverberation
    float echo = 0;     // the level of its repeats, a dotted quaver apart and from side to side
    float pump = 0;     // how far it ducks under every beat
};

// How a part is played.
struct Touch {
    bool pedal = false;  // its notes ring to the end of their bar
    float strum = 0;     // seconds from one note of a chord to the next
};

struct Part {
    Instrument instrument;
    Seat seat;
    Line line;
    Touch touch;
};

// A piece of music. It plays to the end of its last bar, so it can follow itself without losing a beat.
struct Track {
    std::string name;  // of its files, and the end of its URI
    std::string title;
    std::vector<std::string> genres;
    float swing = 0;        // how late the quaver after each beat is, in beats
    float roomSeconds = 2;  // until the reverberation has fallen by 60 dB
    Line chords;
    std::vector<Part> parts;

    size_t Bars() const { return chords.form.size() * kBarsPerPhrase; }
};

std::vector<Track> BuiltInTracks();

}
