// Every track has eight phrases: an opening, two verses, two refrains, a quiet one, the refrain again, and a close
// whose last bar leads back to the opening.

#include "content/music/Track.h"

namespace morvik::content {

using namespace instruments;

namespace {

// clang-format off

// A cymbal on the first beat of the refrains and where the close comes home, and a swell that leads to each refrain.
Part Cymbals(float level) {
    // The first string has one character for each of the eight phrases: a letter picks a pattern
    // from the table behind it, and a dot leaves the part silent. So A sounds in phrases 4 and 7,
    // the first refrain and its return, while phrase 5 follows on without a crash. In E the mark
    // is in the third bar, where four of the five tracks that use this part reach their home
    // chord; Horizon has G there instead. Moving that chord in a close means moving this mark too.
    return {Cymbal, {.level = level, .pan = -0.3f, .room = 0.3f},
            {"...A..AE", {{'A', "x | . | . | ."}, {'E', ". | . | x | ."}}}};
}

// Sounds in the last bar of phrases 3 and 6, right before the refrains in 4 and 7. The Swell
// instrument grows with the cube of the time that has passed and is loudest as its note ends, so
// the peak falls on the change of phrase. A mark in an earlier bar would peak too soon and leave a
// gap before the refrain.
Part Swells(float level) {
    return {Swell, {.level = level, .pan = 0.2f, .room = 0.5f}, {"..A..A..", {{'A', ". | . | . | x"}}}};
}

// Piano and strings at half the pace, in F.
Track StillWater() {
    // Letters belong to their own table, but here those of the tune match those of the chords:
    // phrases 2 to 5 are A, B, C, D in both, and phrase 7 is D again. The tune names its notes, so
    // a changed chord needs a look at the tune above it. The first piano's digits name no pitch,
    // which lets its A serve phrases 1, 2, 3 and 8 over the chords A, A, B and E. In phrase 6 the
    // tune and the drums rest, the bells return, and that piano drops from eight notes in a bar to
    // four.
    return {
        .name = "still-water", .title = "Still Water", .genres = {"relax"}, .roomSeconds = 3,
        .chords = {"AABCDQDE", {
            {'A', "F2 F3 C4 G4 A4 | E2 G3 C4 E4 G4 | D2 F3 A3 E4 F4 | Bb1 F3 Bb3 D4 F4"},
            {'B', "F2 F3 C4 G4 A4 | A2 E3 C4 E4 G4 | Bb1 F3 Bb3 D4 F4 | C2 G3 C4 E4 G4"},
            {'C', "Bb1 F3 Bb3 D4 F4 | C2 G3 C4 E4 G4 | A1 E3 A3 C4 E4 | D2 F3 A3 D4 F4"},
            {'D', "Bb1 F3 Bb3 D4 F4 | A1 F3 A3 C4 F4 | G1 F3 Bb3 D4 F4 | C2 G3 C4 E4 G4"},
            {'Q', "D2 F3 A3 E4 F4 | Bb1 F3 A3 D4 F4 | F2 F3 A3 C4 G4 | C2 G3 C4 D4 G4"},
            {'E', "Bb1 F3 Bb3 D4 F4 | C2 G3 C4 E4 G4 | F2 F3 C4 G4 A4 | C2 G3 C4 E4 G4"}}},
        .parts = {
            {Piano, {.level = -23, .pan = -0.2f, .room = 0.45f},
             {"AAABBQBA", {{'A', "1 2 3 4 . 3 2 3'"}, {'B', "1 2 3 4 2 3 4 3"}, {'Q', "1 . 3 . 4 . 2 ."}}},
             {.pedal = true}},
            {Piano, {.level = -17, .pan = 0.15f, .room = 0.5f, .echo = 0.12f},
             {".ABCD.DE", {{'A', "A4 - C5 - | G5 - - E5 | F5 - E5 D5 | D5 - - ."},
                           {'B', "A4 - C5 F5 | G5 - - A5 | F5 - D5 F5 | E5 - - G5"},
                           {'C', "A5 - - - F5 - D5 F5 | G5 - - - E5 - C5 - | E5 - G5 - C6 - - A5 | A5 - - - F5 - . ."},
                           {'D', "D6 - - - C6 - Bb5 - | C6 - - - A5 - F5 - | Bb5 - - A5 G5 - F5 - | G5 - - ."},
                           {'E', "F5 - D5 F5 | G5 - - E5 | F5 | ."}}}},
            {Bells, {.level = -27, .pan = 0.4f, .room = 0.8f, .echo = 0.35f},
             {"A....B..", {{'A', ". . 8 . | . | . . 7 . | . . . 6"}, {'B', "8 . 6 7 | 8 . . ."}}}},
            {Strings, {.level = -32, .room = 0.7f}, {"SSAAASAS", {{'S', "c'"}, {'A', "c"}}}},
            {Bass, {.level = -21}, {"SAAAASAA", {{'S', "r'"}, {'A', "r"}}}},
            {Kick, {.level = -21}, {"..ABB.BA", {{'A', "x"}, {'B', "x . . x' . . . . | x . . . . . x' ."}}}},
            {Rim, {.level = -33, .pan = 0.1f, .room = 0.7f}, {"...AA.A.", {{'A', ". x"}}}},
            {Shaker, {.level = -42, .pan = 0.45f, .room = 0.2f}, {"..AAA.A.", {{'A', "x' x x' x x' x x' x"}}}},
            Swells(-41),
        }};
}

// A picked guitar, bells and hands, in G.
Track OpenRoad() {
    // Here the letters of the tune run one ahead of the chords: phrase 4 has chords B under tune
    // C, and phrases 5 and 7 have chords C under tune D. Look parts up by their place in the
    // string, not by their letter. In phrase 6 the bells hand the tune to the second-last melodic
    // part, the piano, which plays nowhere else; its C5, B4, E5 and D5 open the bars over chords
    // on A, E, C and D. The kick waits for the third bar of the opening, and the close ends on D,
    // which leads back to the opening's G.
    return {
        .name = "open-road", .title = "Open Road", .genres = {"family", "relax"}, .roomSeconds = 1.7f,
        .chords = {"AAABCQCE", {
            {'A', "G2 G3 B3 D4 G4 | F#2 F#3 A3 D4 A4 | E2 G3 B3 D4 G4 | C2 G3 C4 E4 G4"},
            {'B', "C2 G3 C4 E4 G4 | G2 G3 B3 D4 G4 | D2 F#3 A3 D4 A4 | E2 G3 B3 E4 G4"},
            {'C', "C2 G3 C4 E4 G4 | G2 G3 B3 D4 G4 | D2 F#3 A3 D4 A4 | D2 F#3 A3 D4 F#4"},
            {'Q', "A1 G3 C4 E4 A4 | E2 G3 B3 D4 G4 | C2 G3 C4 E4 G4 | D2 G3 A3 D4 A4"},
            {'E', "C2 G3 C4 E4 G4 | D2 F#3 A3 D4 A4 | G2 G3 B3 D4 G4 | D2 G3 A3 D4 A4"}}},
        .parts = {
            {Guitar, {.level = -22, .pan = -0.35f, .room = 0.25f}, {"AAAAAAAA", {{'A', "1 3 2 4 1 3 4 2"}}},
             {.pedal = true}},
            {Guitar, {.level = -27, .pan = 0.5f, .room = 0.25f},
             {"..SAA.A.", {{'S', "c - - c' - - c' -"}, {'A', "c - c c' - c' c c'"}}}, {.strum = 0.009f}},
            {Bells, {.level = -20, .pan = 0.15f, .room = 0.4f, .echo = 0.15f},
             {".ABCD.DE", {{'A', "B4 - D5 - G5 - - D5 | F#5 - - E5 D5 - A4 - | B4 - D5 - E5 - G5 - | E5 - - ."},
                           {'B', "B4 - D5 - G5 - - A5 | A5 - - F#5 D5 - F#5 - | G5 F#5 E5 D5 | E5 - G5 A5"},
                           {'C', "G5 - - E5 G5 - A5 - | B5 - G5 D5 | A5 - - F#5 A5 - B5 - | G5 - E5 ."},
                           {'D', "G5 - - E5 G5 - A5 - | B5 - - D6 B5 - G5 - | A5 - F#5 E5 | D5 - - ."},
                           {'E', "G5 - - E5 G5 - A5 - | A5 - F#5 A5 | G5 | -"}}}},
            {Piano, {.level = -21, .room = 0.5f}, {".....A..", {{'A', "C5 - B4 A4 | B4 - - G4 | E5 - D5 C5 | D5"}}}},
            {Strings, {.level = -35, .room = 0.6f}, {"...AAAAA", {{'A', "c"}}}},
            {Bass, {.level = -18},
             {"SAABBSBA", {{'S', "r'"}, {'A', "r - - r r - - ."}, {'B', "r - - r r - o r"}}}},
            {Kick, {.level = -17}, {"IAABB.BA", {{'I', ". | . | x x | x x"}, {'A', "x x"}, {'B', "x . . x' x . . ."}}}},
            {Clap, {.level = -28, .room = 0.4f},
             {"..AAB.BE", {{'A', ". x . x"}, {'B', ". x . x | . . x . . . x x'"}, {'E', ". x . x | . x . x | . | ."}}}},
            {Shaker, {.level = -38, .pan = 0.4f, .room = 0.15f}, {"AAAAAAAA", {{'A', "x' x x' x x' x x' x"}}}},
            Cymbals(-37), Swells(-39),
        }};
}

// Four on the floor, in A minor.
Track CityLights() {
    // A bar with more marks is a finer grid, so one kick of a four-mark bar spans four marks of a
    // sixteen-mark bar. In phrase 3 the kick's F leaves out the very last beat, and the snare
    // fills just that beat with its marks 13 to 16 before the refrain. In phrase 6 the snare
    // doubles from eight marks to sixteen. The last bar of the close has the same kick and bass
    // patterns as the opening uses, x' on four beats and o between them, so the repeat joins
    // without a jolt. Keep these pairs alike when changing either.
    return {
        .name = "city-lights", .title = "City Lights", .genres = {"electronic", "energy"}, .roomSeconds = 2.2f,
        .chords = {"AAABBQBE", {
            {'A', "A1 A3 C4 E4 G4 | F1 A3 C4 E4 F4 | C2 G3 C4 E4 G4 | G1 G3 B3 D4 G4"},
            {'B', "F1 A3 C4 F4 A4 | G1 B3 D4 G4 B4 | A1 C4 E4 A4 C5 | E2 B3 E4 G4 B4"},
            {'Q', "D2 A3 D4 F4 A4 | A1 A3 C4 E4 A4 | F1 A3 C4 F4 A4 | G1 B3 D4 G4 B4"},
            {'E', "F1 A3 C4 F4 A4 | G1 B3 D4 G4 B4 | A1 A3 C4 E4 B4 | G1 G3 B3 D4 G4"}}},
        .parts = {
            {SynthPad, {.level = -29, .room = 0.4f, .pump = 0.7f}, {"SSAAAAAA", {{'S', "c'"}, {'A', "c"}}}},
            {SynthPluck, {.level = -25, .pan = -0.2f, .room = 0.3f, .echo = 0.35f, .pump = 0.3f},
             {"AAABBABE", {{'A', "1 . . 3 . . 5 . 1 . . 3 . . 4 ."}, {'B', "1 3' 4 1' 3 4' 1 3' 4 1' 3 4' 1 3' 4 3'"},
                           {'E', "1 3 4 1 3 4 1 3"}}}},
            {SynthPluck, {.level = -19, .pan = 0.1f, .room = 0.45f, .echo = 0.3f},
             {"..ABC.CE", {{'A', "E5 - . E5 . D5 C5 . | A4 - - . . . C5 D5 | E5 - . E5 . G5 E5 . | D5 - . ."},
                           {'B', "A5 - . A5 . G5 E5 . | G5 - . G5 . E5 D5 . | E5 - . C5 . D5 E5 . | B4 - - . . . E5 G5"},
                           {'C', "A5 - . A5 . G5 A5 . | B5 - . B5 . A5 G5 . | C6 - . B5 . A5 E5 . | G5 - E5 ."},
                           {'E', "A5 - . A5 . G5 E5 . | G5 - . G5 . E5 G5 . | A5 | ."}}}},
            {Bells, {.level = -23, .room = 0.7f, .echo = 0.4f}, {".....A..", {{'A', "F5 - E5 D5 | E5 - - C5 | A5 - G5 F5 | G5"}}}},
            {SynthBass, {.level = -18, .pump = 0.4f},
             {"IAABBSBE", {{'I', ". | . | . o . o . o . o | . o . o . o . o"}, {'A', ". o . o . o . o"},
                           {'B', "r o r o r o r o"}, {'S', "o'"},
                           {'E', "r o r o r o r o | r o r o r o r o | r | . o . o . o . o"}}}},
            {Kick, {.level = -13.5f},
             {"IAFAA.AE", {{'I', "x' x' x' x'"}, {'A', "x x x x"}, {'F', "x x x x | x x x x | x x x x | x x x ."},
                           {'E', "x x x x | x x x x | x x x x | x' x' x' x'"}}}},
            {Clap, {.level = -24, .room = 0.35f}, {".AAAA.AE", {{'A', ". x . x"}, {'E', ". x . x | . x . x | . | ."}}}},
            {Snare, {.level = -28, .room = 0.3f},
             {"..A..B..", {{'A', ". | . | . | . . . . . . . . x' . x' x' x x' x x"},
                           {'B', ". | . | x' x' x' x' x' x' x' x' | x' x' x' x' x' x' x' x' x x' x x' x x x x"}}}},
            {HiHat, {.level = -34, .pan = 0.3f, .room = 0.1f},
             {"AAABB.BA", {{'A', ". x . x . x . x"}, {'B', ". . x x' . . x . . . x x' . x' x ."}}}},
            Cymbals(-32), Swells(-33),
        }};
}

// A small band with brushes, late at night, in D minor.
Track LateShow() {
    // Designated initializers have to follow the order in which the fields are declared, so swing
    // stays between genres and roomSeconds. The piano frames the vibraphone: its E5, C#5 and A4 at
    // the end of the opening are notes of the chord on A and lead into the tune of phrase 2, and
    // in phrase 6 it takes over altogether. There the last chord has F#3 instead of F3, which
    // pulls towards the G that starts phrase 7, and the piano's F#5 has to agree with it. In the
    // close, bass and electric piano thin out to one mark for the home bar and then pick up again.
    return {
        .name = "late-show", .title = "Late Show", .genres = {"relax"}, .swing = 0.15f, .roomSeconds = 1.8f,
        .chords = {"AAABCQCE", {
            {'A', "D2 F3 A3 C4 E4 | G1 F3 A3 Bb3 D4 | C2 E3 A3 Bb3 D4 | A1 E3 G3 Bb3 C#4"},
            {'B', "G1 F3 A3 Bb3 D4 | C2 E3 A3 Bb3 D4 | F2 E3 G3 A3 C4 | Bb1 F3 A3 C4 D4"},
            {'C', "G1 F3 A3 Bb3 D4 | A1 E3 G3 Bb3 C#4 | D2 F3 A3 C4 E4 | A1 G3 A3 C#4 E4"},
            {'Q', "Bb1 F3 A3 C4 D4 | A1 E3 G3 A3 C4 | G1 F3 A3 Bb3 D4 | D2 F#3 A3 C4 E4"},
            {'E', "G1 F3 A3 Bb3 D4 | A1 E3 G3 Bb3 C#4 | D2 F3 A3 B3 E4 | A1 E3 G3 Bb3 C#4"}}},
        .parts = {
            {ElectricPiano, {.level = -25, .pan = -0.25f, .room = 0.35f},
             {"AAABBSBE", {{'A', "c - - c - - . . | c - - - - c' - ."}, {'B', "c - . c - - c' . | c - - . . c - ."},
                           {'S', "c"}, {'E', "c - - c - - . . | c | c | c - - c - - c' -"}}},
             {.strum = 0.008f}},
            {Vibraphone, {.level = -19, .pan = 0.25f, .room = 0.45f},
             {".ABCD.DE", {{'A', ". A4 D5 E5 F5 - - E5 | D5 - - Bb4 - - . . | . G4 Bb4 D5 E5 - - D5 | C#5 - - A4 - - . ."},
                           {'B', ". A4 D5 F5 A5 - - G5 | F5 - - D5 - - . . | . E5 G5 A5 G5 - E5 D5 | E5 - - ."},
                           {'C', "Bb5 - - A5 G5 - F5 G5 | A5 - - E5 - - . . | A5 - - G5 E5 - C5 E5 | F5 - - D5 - - . ."},
                           {'D', "Bb5 - - A5 G5 - D5 F5 | E5 - - G5 - - E5 C#5 | D5 - F5 A5 - - F5 D5 | E5 - - ."},
                           {'E', ". D5 F5 G5 A5 - - F5 | E5 - - C#5 - - A4 - | D5 | ."}}}},
            {Piano, {.level = -21, .pan = 0.1f, .room = 0.5f},
             {"I....A..", {{'I', ". | . | . | . . . . . E5 C#5 A4"},
                           {'A', ". F5 D5 C5 D5 - A4 - | . E5 C5 A4 C5 - G4 - | . D5 Bb4 A4 Bb4 D5 F5 - | F#5 - A5 ."}}}},
            {Bass, {.level = -17.5f},
             {"AAABBABE", {{'A', "r - - . f - - r'"}, {'B', "r f o f | r o f r"}, {'E', "r f o f | r f | r | r f o f"}}}},
            {Kick, {.level = -23}, {".AAAA.AA", {{'A', "x . . . . x' . ."}}}},
            {Brush, {.level = -33, .pan = -0.1f, .room = 0.3f},
             {"AAAAAAAA", {{'A', "x' x x' x | x' . x . x' . x x'"}}}},
            {HiHat, {.level = -39, .pan = 0.45f, .room = 0.3f}, {"..AAA.A.", {{'A', "x . x x' x . x x'"}}}},
            Cymbals(-41),
        }};
}

// A marimba that skips along, in C.
Track PaperHats() {
    // The Marimba instrument ignores the length of its note and gives 0.65 seconds, half a second
    // and its release, so the tune is written with dots and no hyphens. It is the one tune here
    // that plays in all eight phrases, with digits in place of note names for the quiet one. The
    // last chords of Q and E hold F4 where the G chord of A has D4, and that F leads on, to the
    // refrain's chord on F in one case and to the opening's C in the other. The clap goes on
    // through phrase 6 while kick and shaker stop.
    return {
        .name = "paper-hats", .title = "Paper Hats", .genres = {"family", "energy"}, .swing = 0.06f, .roomSeconds = 1.3f,
        .chords = {"AAABCQCE", {
            {'A', "C2 G3 C4 E4 G4 | A1 A3 C4 E4 A4 | F2 A3 C4 F4 A4 | G1 G3 B3 D4 G4"},
            {'B', "F2 A3 C4 F4 A4 | G2 G3 B3 D4 G4 | E2 G3 B3 E4 G4 | A1 A3 C4 E4 A4"},
            {'C', "F2 A3 C4 F4 A4 | C2 G3 C4 E4 G4 | D2 A3 C4 F4 A4 | G1 G3 B3 D4 G4"},
            {'Q', "A1 A3 C4 E4 A4 | F2 A3 C4 F4 A4 | D2 A3 C4 F#4 A4 | G1 G3 B3 F4 G4"},
            {'E', "F2 A3 C4 F4 A4 | G1 G3 B3 D4 G4 | C2 G3 C4 E4 A4 | G1 G3 B3 F4 G4"}}},
        .parts = {
            {Guitar, {.level = -25, .pan = -0.4f, .room = 0.25f},
             {"AAABBSBB", {{'A', "c . c c' . c' c ."}, {'B', "c - c c' . c' c c'"}, {'S', "c"}}},
             {.strum = 0.007f}},
            {Marimba, {.level = -17, .pan = 0.2f, .room = 0.35f},
             {"IABCDQDE", {{'I', ". | . | 5 . 6 . 7 . 6 . | 5 . 6 7 . . . ."},
                           {'A', "E5 . G5 E5 . C5 D5 . | E5 . C5 A4 . . . . | F5 . A5 F5 . C5 F5 . | D5 . B4 G4 . . . ."},
                           {'B', "E5 . G5 E5 . C5 D5 . | E5 . A5 E5 . . C5 . | A5 . G5 F5 . E5 F5 . | G5 . . . . G5 A5 B5"},
                           {'C', "C6 . . A5 . F5 A5 . | B5 . . G5 . D5 G5 . | G5 . E5 G5 . B5 G5 . | A5 . . E5 . . . ."},
                           {'D', "C6 . . A5 . F5 A5 . | G5 . . E5 . C5 E5 . | F5 . E5 D5 . A5 F5 . | G5 . D5 G5 . . . ."},
                           {'Q', "1 2' 3 2' 4 2' 3 2'"},
                           {'E', "C6 . . A5 . F5 A5 . | G5 . . G5 . A5 B5 . | C6 | ."}}}},
            {Bells, {.level = -25, .pan = 0.5f, .room = 0.5f},
             {"...AABAE", {{'A', "8 - . . | 7 - . 6"}, {'B', "8 - 7 6 | 7 - - ."}, {'E', "8 | 7 | 8 | ."}}}},
            {Piano, {.level = -30, .pan = 0.3f, .room = 0.3f}, {"...AA.A.", {{'A', ". c . c . c . c"}}}},
            {Bass, {.level = -17},
             {"AAABBSBB", {{'A', "r - . . f - . ."}, {'B', "r - . r f - o ."}, {'S', "r'"}}}},
            {Kick, {.level = -17}, {".AABB.BA", {{'A', "x x"}, {'B', "x x x x"}}}},
            {Clap, {.level = -26, .room = 0.35f}, {"AAABBABA", {{'A', ". x . x"}, {'B', ". . x x' . . x ."}}}},
            {Shaker, {.level = -36, .pan = -0.3f, .room = 0.15f}, {".AAAA.A.", {{'A', "x' x x' x x' x x' x"}}}},
            Cymbals(-35),
        }};
}

// Strings and big drums that build, in E minor.
Track Horizon() {
    // The build comes from the number of parts that sound: 4, 5, 7, 8, 8, 4, 9 and 7 over the
    // eight phrases, with the peak in the last refrain. Silencing or adding a part shifts that
    // curve. Strings occur twice, softly with chords and louder with a slow line of one note a
    // bar. Each of those notes belongs to its chord, as G4, A4, B4 and F#4 do over C, D, E and B
    // in phrase 4. Strings take 0.45 seconds to fade in, so the quick figures are left to
    // ShortStrings.
    return {
        .name = "horizon", .title = "Horizon", .genres = {"energy", "relax"}, .roomSeconds = 3.2f,
        .chords = {"AAABCQCE", {
            {'A', "E2 E3 B3 E4 G4 | C2 E3 C4 E4 G4 | G1 D3 B3 D4 G4 | D2 D3 A3 D4 F#4"},
            {'B', "C2 E3 C4 E4 G4 | D2 F#3 A3 D4 A4 | E2 G3 B3 E4 B4 | B1 F#3 B3 D4 F#4"},
            {'C', "C2 E3 C4 E4 G4 | G1 G3 B3 D4 G4 | A1 E3 C4 E4 A4 | D2 F#3 A3 D4 A4"},
            {'Q', "A1 E3 A3 C4 E4 | E2 E3 G3 B3 E4 | C2 E3 G3 C4 E4 | D2 D3 A3 D4 F#4"},
            {'E', "C2 E3 C4 E4 G4 | D2 F#3 A3 D4 A4 | G1 G3 B3 D4 A4 | B1 F#3 B3 D4 F#4"}}},
        .parts = {
            {ShortStrings, {.level = -23, .pan = -0.3f, .room = 0.45f},
             {"AAABB.BA", {{'A', "3 2' 2' 3 2' 2' 4 2'"}, {'B', "3 2 2 4 2 2 3 4"}}}},
            {Strings, {.level = -29, .pan = 0.1f, .room = 0.7f},
             {"SSAAASAE", {{'S', "c'"}, {'A', "c"}, {'E', "c | c | c | c'"}}}},
            {Piano, {.level = -18, .pan = 0.2f, .room = 0.6f, .echo = 0.15f},
             {".ABCDQDE", {{'A', "B4 - E5 F#5 | G5 - - E5 | D5 - G5 B5 | A5 - - ."},
                           {'B', "B4 - E5 F#5 | G5 - - C6 | B5 - A5 G5 | F#5 - - ."},
                           {'C', "G5 - E5 G5 | A5 - F#5 A5 | B5 - - G5 | F#5 - D5 ."},
                           {'D', "G5 - E5 C6 | B5 - G5 D6 | C6 - B5 A5 | A5 - - ."},
                           {'Q', "5 6 7 8"},
                           {'E', "G5 - E5 G5 | A5 - F#5 A5 | G5 | F#5'"}}}},
            {Strings, {.level = -23, .pan = 0.3f, .room = 0.7f},
             {"...AB.BE", {{'A', "G4 | A4 | B4 | F#4"}, {'B', "E5 | D5 | C5 | D5"}, {'E', "E5 | D5 | B4 | ."}}}},
            {Bass, {.level = -19}, {"SAAAASAA", {{'S', "r'"}, {'A', "r"}}}},
            {Tom, {.level = -17, .room = 0.5f},
             {"IAFBB.BE", {{'I', "x | ."}, {'A', "x . . . . . x' ."},
                           {'F', "x . . x' . . x' . | x . . x' . . x' . | x . . x' . . x' . | x . x' x' x x' x x"},
                           {'B', "x . . x' x . x' x'"}, {'E', "x . . x' x . x' x' | x . . x' x x' x x | x | x' . . . . . x' ."}}}},
            {Snare, {.level = -29, .pan = 0.1f, .room = 0.8f}, {"....A.A.", {{'A', ". x"}}}},
            {Shaker, {.level = -41, .pan = 0.5f, .room = 0.3f}, {"..AAA.A.", {{'A', "x x' x' x x' x' x x'"}}}},
            Cymbals(-33), Swells(-34),
        }};
}

// clang-format on

}

// The tracks above are visible in this file alone and leave it through this list, so a new one has
// to be added here to be used. Every call builds them all afresh and hands them to the caller in
// this order.
std::vector<Track> BuiltInTracks() {
    return {StillWater(), OpenRoad(), CityLights(), LateShow(), PaperHats(), Horizon()};
}

}
