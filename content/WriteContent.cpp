// Writes the built-in content root. See docs/themes.md.

#include "content/music/MusicFolder.h"
#include "content/scenes/SceneFolders.h"

#include <exception>
#include <iostream>
#include <string_view>

int main(int argc, char** argv) {
    // With any other number of arguments this stays empty and matches neither word, so argv[2] is
    // read only when it exists. Wrong usage exits with 2, a failure while writing with 1.
    const std::string_view what = argc == 3 ? argv[1] : "";
    try {
        if (what == "scenes") {
            morvik::content::WriteSceneFolders(argv[2]);
        } else if (what == "music") {
            morvik::content::WriteMusicFolder(argv[2]);
        } else {
            std::cerr << "usage: write_content scenes|music ROOT\n";
            return 2;
        }
    } catch (const std::exception& error) {
        std::cerr << "write_content: " << error.what() << '\n';
        return 1;
    }
    return 0;
}
