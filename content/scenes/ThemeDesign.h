#pragma once

#include "content/scenes/Frame.h"
#include "content/scenes/Grade.h"
#include "content/scenes/Move.h"
#include "content/scenes/Overlays.h"
#include "content/scenes/Transitions.h"

#include <string>
#include <vector>

namespace morvik::content {

// What lies beside an upright picture.
struct Backdrop {
    Color color = Color::Black;
    float blurredPhoto = 0;  // how strongly a blurred copy of a photo shows through the colour; videos have none
};

// All that makes one theme differ from another.
struct ThemeDesign {
    std::string name;  // of its folder, and the end of its URI
    std::string title;
    std::vector<std::string> music;  // names of tracks
    Color accent;                    // of its icon
    Grade grade;
    Backdrop backdrop;
    Frame frame;
    std::vector<Move> moves;
    std::vector<Transition> transitions;
    std::vector<Overlay> overlays;  // from the bottom up
};

// One for each of zarvo::kBuiltInThemeFolders.
std::vector<ThemeDesign> BuiltInThemes();

}
