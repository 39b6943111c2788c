#pragma once

#include "content/music/Track.h"

namespace morvik::content {

struct Note {
    int pitch = 0;     // in semitones; 69 is the A of 440 Hz
    double start = 0;  // in beats
    double beats = 0;
    float strength = 1;
};

// The notes that the part's patterns stand for, in the order of their starts. Throws on a slip in the notation.
std::vector<Note> ReadNotes(const Track& track, const Part& part);

}
