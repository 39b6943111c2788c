/*
 * Turns the written patterns of a part into notes with pitch, start, length and strength. Both the
 * chords and the part's line are written out bar by bar, so that a bar's number finds the chord
 * that sounds in it. The line's words then become strokes, and each stroke becomes one note or,
 * for a chord, several. Times stay in even beats until ReadNotes swings them at the end.
 */
#include "content/music/Score.h"

#include "content/Chance.h"

#include <algorithm>
#include <cctype>
#include <iterator>
#include <sstream>
#include <stdexcept>

namespace morvik::content {

namespace {

constexpr int kOctave = 12;
constexpr int kFifth = 7;

using Bar = std::vector<std::string>;  // its words, which share it equally
using Chord = std::vector<int>;        // the bass, then the voices from the lowest

std::vector<Bar> SplitPattern(const std::string& pattern) {
    std::vector<Bar> bars(1);
    std::istringstream words(pattern);
    for (std::string word; words >> word;) {
        if (word == "|") {
            bars.emplace_back();
        } else {
            bars.back().push_back(word);
        }
    }
    // Passes patterns of 1, 2 or 4 bars. A stray "|" at the end counts as one more, empty bar.
    if (kBarsPerPhrase % bars.size() != 0) {
        throw std::invalid_argument("a pattern does not fill a phrase: " + pattern);
    }
    return bars;
}

std::vector<Bar> WriteOut(const Line& line) {
    std::vector<Bar> bars;
    for (const char letter : line.form) {
        // A letter without a pattern throws here, from at().
        const std::vector<Bar> pattern = SplitPattern(letter == '.' ? "." : line.patterns.at(letter));
        for (size_t bar = 0; bar < kBarsPerPhrase; ++bar) {
            bars.push_back(pattern[bar % pattern.size()]);
        }
    }
    return bars;
}

// "C4", "F#3", "Bb5".
int ReadPitch(const std::string& name) {
    // The place of a letter is its semitones above C; the spaces stand for the black keys. "A4" is
    // 12 * 5 + 9 = 69, and "F#3" is 12 * 4 + 5 + 1 = 54.
    constexpr std::string_view kScale = "C D EF G A B";
    const size_t step = kScale.find(name.front());
    const std::string accidental = name.substr(1, name.size() - 2);
    if (step == kScale.npos || !std::isdigit(name.back()) ||
        !(accidental.empty() || accidental == "#" || accidental == "b")) {
        throw std::invalid_argument("not a note: " + name);
    }
    return kOctave * (name.back() - '0' + 1) + static_cast<int>(step) + (accidental == "#") - (accidental == "b");
}

std::vector<int> ReadPitches(const std::string& word, const Chord& chord) {
    const int bass = chord.front();
    if (std::isdigit(word.front())) {
        // Numbers count the voices from 1, without the bass, and go on an octave higher when they
        // run out. With three voices, "5" is the second voice plus 12.
        const int voices = static_cast<int>(chord.size()) - 1;
        const int index = std::stoi(word) - 1;
        return {chord.at(1 + index % voices) + kOctave * (index / voices)};
    }
    switch (word.front()) {
        case 'c':
            return {chord.begin() + 1, chord.end()};
        case 'r':
            return {bass};
        case 'f':
            return {bass + kFifth};
        case 'o':
            return {bass + kOctave};
        case 'x':
            // For drums, which ignore their pitch.
            return {0};
        default:
            // Note names are capitals, so "C4" does not collide with "c", the whole chord.
            return {ReadPitch(word)};
    }
}

// The middle of each beat moves later, and what lies around it along with it.
double Swung(double beat, double swing) {
    // With a swing of 0.1, beat 1.5 moves to 1.6, 1.25 to 1.3, and 1 stays. The swing must stay
    // below 0.5: from there on, the second half of a beat no longer runs forwards.
    return beat + swing * (1 - std::abs(2 * (beat - std::floor(beat)) - 1));
}

// A player leans on the beats, and never strikes twice alike.
float Strength(double beat, bool soft, Chance& chance) {
    // Full on the first and third beat of a bar, a little less on the others, least in between.
    const float accent = std::fmod(beat, 2) == 0 ? 1 : std::fmod(beat, 1) == 0 ? 0.92f : 0.82f;
    return accent * (soft ? 0.5f : 1) * chance.Between(0.9f, 1);
}

// A word that starts notes, and how long it is held.
struct Stroke {
    std::string word;
    size_t bar;
    double start;
    double end;
};

std::vector<Stroke> ReadStrokes(const std::vector<Bar>& bars) {
    std::vector<Stroke> strokes;
    for (size_t bar = 0; bar < bars.size(); ++bar) {
        // Word 3 of 8 in bar 1 starts at 4 * (1 + 3 / 8) = 5.5. The 1.0 keeps the division from
        // dropping the fraction.
        const auto beatOf = [&](size_t word) { return kBeatsPerBar * (bar + 1.0 * word / bars[bar].size()); };
        for (size_t index = 0; index < bars[bar].size(); ++index) {
            const std::string& word = bars[bar][index];
            // Holds the last stroke to the end of this word, even across a bar line or a rest.
            // With nothing before it to hold, "-" becomes a stroke and is later refused as a note.
            if (word == "-" && !strokes.empty()) {
                strokes.back().end = beatOf(index + 1);
            } else if (word != ".") {
                strokes.push_back({word, bar, beatOf(index), beatOf(index + 1)});
            }
        }
    }
    return strokes;
}

}

std::vector<Note> ReadNotes(const Track& track, const Part& part) {
    // Equal forms give equally many bars, which keeps chords[bar] below within range.
    if (part.line.form.size() != track.chords.form.size()) {
        throw std::invalid_argument("the form " + part.line.form + " is not as long as " + track.name);
    }
    std::vector<Chord> chords;
    // All words of a bar make up one chord. A "." in this form throws, as it is no note.
    for (const Bar& names : WriteOut(track.chords)) {
        std::ranges::transform(names, std::back_inserter(chords.emplace_back()), ReadPitch);
    }

    std::vector<Note> notes;
    Chance chance;
    for (auto [word, bar, start, end] : ReadStrokes(WriteOut(part.line))) {
        const bool soft = word.ends_with('\'');
        word.resize(word.size() - soft);
        if (part.touch.pedal) {
            // Only lengthens: a note held into the next bar with "-" keeps its later end.
            end = std::max(end, kBeatsPerBar * (bar + 1.0));
        }
        // Both ends swing, so a note still ends where the next begins. With a swing of 0.1, two
        // quavers last 0.6 and 0.4 beats.
        const double beats = Swung(end, track.swing) - Swung(start, track.swing);
        double onset = Swung(start, track.swing);
        for (const int pitch : ReadPitches(word, chords[bar])) {
            notes.push_back({pitch, onset, beats, Strength(start, soft, chance)});
            // Turns seconds into beats: 0.045 s are 0.1. Later notes keep their full length, so
            // they also end later.
            onset += part.touch.strum * 1000 / kBeatMs;
        }
    }
    return notes;
}

}
