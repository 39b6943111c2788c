/*
 * Holds the designs of the built-in themes as one table, a value for each theme and no logic. An
 * entry joins a name, a title and an accent colour with the moves and transitions it may use, and
 * optionally with music, a colour grade, a backdrop, a frame and overlays. Colours that a theme
 * needs in several places, or that are better read by name, are constants above the table; the
 * others stand where they are used. Music is given by track name, the same name by which
 * MusicItemForTheme looks a track up.
 */
#include "content/scenes/ThemeDesign.h"

namespace morvik::content {

using namespace moves;

namespace {

// Used by the frame of "postcard" alone, so it can change without touching another theme.
constexpr Color kPaper = Rgb(0xFBF7EE);
// The backdrop, the frame and the dip of "gallery" share this colour, so that frame and backdrop
// look like one surface and the dip passes through it too. Change it here rather than in one of
// the three places, or they no longer match.
constexpr Color kWall = Rgb(0xF1EFEA);
// This and kCyan are the pair of "neon". Its two wipes run through them in opposite orders, with
// white between, and its tubes take both, so a change here recolours the transitions and the
// overlay together.
constexpr Color kMagenta = Rgb(0xFF2BB8);
constexpr Color kCyan = Rgb(0x1FE0FF);
// This and the next three belong to "confetti". Its last wipe and its overlay list all four in the
// same order, and the overlay adds white; the two irises take only kSunflower and kCoral. A
// further colour has to be added to both lists to appear in both.
constexpr Color kCoral = Rgb(0xFF5A6E);
constexpr Color kSunflower = Rgb(0xFFC93C);
constexpr Color kMint = Rgb(0x2ED3A8);
constexpr Color kCornflower = Rgb(0x4C9BFF);

}

// Builds a new list on each call. C++ wants the named fields in the order in which the struct
// declares them, so a new field goes into its place and not at the end of an entry. What an entry
// leaves out keeps the default of its type: "zero" names no music, grade, backdrop, frame or
// overlays. Each theme has at least one move and one transition. A track name is plain text that
// the compiler cannot check; MusicItemForTheme throws on one that no built-in track has, so
// renaming a track means changing it here as well.
std::vector<ThemeDesign> BuiltInThemes() {
    // clang-format off
    return {
        {.name = "zero", .title = "Plain", .accent = Rgb(0x8C9BAA),
         .moves = {kStill},
         .transitions = {CrossFade(12)}},

        {.name = "drift", .title = "Drift", .music = {"still-water"}, .accent = Rgb(0x5F8FD0),
         .backdrop = {Rgb(0x101216), 0.6f},
         .moves = {kZoomIn, kZoomOut, kInToTopLeft, kOutFromTopRight},
         .transitions = {CrossFade(14), CrossFade(22), CrossFade(26)}},

        {.name = "breeze", .title = "Breeze", .music = {"open-road"}, .accent = Rgb(0x4FC8E0),
         .grade = {.shadows = Rgb(0x0A1218), .midtones = Rgb(0x8A9294)},
         .backdrop = {Rgb(0xEAF4F8), 0.5f},
         .moves = {kPanLeft, kPanRight, kTiltUp, kTiltDown, kClimb},
         .transitions = {Push(20, kLeftwards), Push(20, kRightwards), Push(18, kUpwards), CrossFade(14)}},

        {.name = "gallery", .title = "Gallery", .music = {"still-water", "late-show"}, .accent = Rgb(0xB7A58C),
         .backdrop = {kWall},
         .frame = {{84, 66}, kWall},
         .moves = {kZoomIn, kZoomOut, kInToRight, kOutFromLeft},
         .transitions = {Push(24, kLeftwards), Push(22, kLeftwards), Dip(22, kWall), CrossFade(14)}},

        {.name = "noir", .title = "Noir", .music = {"late-show"}, .accent = Rgb(0x707070),
         .grade = {.saturation = -1, .contrast = 0.75f, .midtones = Rgb(0xA0A0A0)},
         .backdrop = {Rgb(0x0A0A0A), 0.45f},
         .moves = {kZoomIn, kInToTopLeft, kOutFromLeft, kTiltUp},
         .transitions = {Dip(16, Color::Black), Blinds(24, kDownwards), Blinds(24, 20), CrossFade(14)},
         .overlays = {Vignette(Rgb(0x000000, 0.8f))}},

        {.name = "golden", .title = "Golden Hour", .music = {"open-road", "horizon"}, .accent = Rgb(0xF59A3C),
         .grade = {.contrast = 0.2f, .shadows = Rgb(0x180A06), .midtones = Rgb(0x9C8870), .highlights = Rgb(0xFFF5D8)},
         .backdrop = {Rgb(0x4A260E), 0.55f},
         .moves = {kZoomIn, kOutFromTopRight, kPanRight, kClimb},
         .transitions = {Flare(24, Rgb(0xB87040)), Flare(14, Rgb(0xA08060)), CrossFade(24), CrossFade(18)},
         .overlays = {LightLeaks(Rgb(0xFF7A2E, 0.85f), Rgb(0xFFC860, 0.85f))}},

        {.name = "pulse", .title = "Pulse", .music = {"city-lights"}, .accent = Rgb(0xF0384C),
         .grade = {.contrast = 0.5f, .midtones = Rgb(0x888686)},
         .backdrop = {Rgb(0x08080A), 0.5f},
         .moves = {kPunchIn, kPunchOut, kSwingLeft, kSwingRight},
         .transitions = {ZoomThrough(12), Dip(8, Color::White), Push(10, kLeftwards), Push(10, kDownwards)}},

        {.name = "postcard", .title = "Postcard", .music = {"paper-hats", "open-road"}, .accent = Rgb(0x2FB5A8),
         .grade = {.contrast = 0.25f, .shadows = Rgb(0x14161E), .midtones = Rgb(0x8C887C), .highlights = Rgb(0xFFFAEC)},
         .backdrop = {Rgb(0xD9C9A8), 0.45f},
         .frame = {{42, 42}, kPaper},
         .moves = {kZoomIn, kZoomOut, kPanLeft, kPanRight},
         .transitions = {Toss(24, kLeftwards, 14), Toss(24, kRightwards, -14), Toss(24, kUpwards, -9),
                         Cover(14, kDownwards)}},

        {.name = "frost", .title = "Frost", .music = {"still-water"}, .accent = Rgb(0xA6D4F5),
         .grade = {.shadows = Rgb(0x0C182A), .midtones = Rgb(0x7C90A8), .highlights = Rgb(0xEEF9FF)},
         .backdrop = {Rgb(0x9DBBD8), 0.5f},
         .moves = {kTiltDown, kZoomOut, kOutFromLeft, kInToRight},
         .transitions = {Dip(20, Rgb(0xF4FAFF)), CrossFade(24), Flare(14, Rgb(0x90B8E0))},
         .overlays = {Snow()}},

        {.name = "vintage", .title = "Vintage", .music = {"late-show"}, .accent = Rgb(0xB08850),
         .grade = {.saturation = -0.85f, .contrast = 0.45f, .shadows = Rgb(0x241810), .midtones = Rgb(0xB49C7C),
                   .highlights = Rgb(0xFCF3DE)},
         .backdrop = {Rgb(0x241810)},
         .frame = {{28, 20}, Rgb(0x120C08)},
         .moves = {kZoomIn, kZoomOut, kPanLeft, kTiltUp},
         .transitions = {Iris(26), Push(12, kUpwards), Flare(18, Rgb(0xB08858)), CrossFade(22)},
         .overlays = {FilmWear(), Vignette(Rgb(0x1A0E04, 0.65f))}},

        {.name = "neon", .title = "Neon", .music = {"city-lights"}, .accent = Rgb(0xB030E8),
         .grade = {.contrast = 0.45f, .shadows = Rgb(0x16042E), .midtones = Rgb(0x9078A4), .highlights = Rgb(0xE8FFFF)},
         .backdrop = {Rgb(0x1C0640), 0.4f},
         .moves = {kPunchOut, kZoomIn, kSwingLeft, kSwingRight},
         .transitions = {Wipe(16, 20, {kMagenta, Color::White, kCyan}, 12),
                         Wipe(16, 160, {kCyan, Color::White, kMagenta}, 12), Flare(12, Rgb(0xA040A8)),
                         ZoomThrough(14)},
         .overlays = {NeonTubes(kMagenta, kCyan)}},

        {.name = "cinema", .title = "Cinema", .music = {"horizon"}, .accent = Rgb(0x1E7F8C),
         .grade = {.contrast = 0.4f, .shadows = Rgb(0x00141A), .midtones = Rgb(0x808682), .highlights = Rgb(0xFFEED8)},
         .backdrop = {Rgb(0x04141A), 0.45f},
         .frame = {{0, 54}, Color::Black},
         .moves = {kTiltDown, kTiltUp},
         .transitions = {Dip(18, Color::Black), CrossFade(26), Doors(24, kRightwards), CrossFade(14)}},

        {.name = "confetti", .title = "Confetti", .music = {"paper-hats"}, .accent = Rgb(0xFF7FA8),
         .grade = {.contrast = 0.25f, .midtones = Rgb(0x908A88)},
         .backdrop = {Rgb(0xFFEEE0), 0.5f},
         .moves = {kPunchOut, kZoomIn, kInToRight, kSwingRight},
         .transitions = {Iris(20, kSunflower), Iris(14, kCoral), Cover(16, kUpwards),
                         Wipe(22, 335, {kCoral, kSunflower, kMint, kCornflower}, 80)},
         .overlays = {Confetti({kCoral, kSunflower, kMint, kCornflower, Color::White})}},
    };
    // clang-format on
}

}
