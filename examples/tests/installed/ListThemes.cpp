// Built against the installed headers and library alone.

#include <highlight/api/IExporter.h>
#include <highlight/api/IGenerator.h>
#include <highlight/api/IPlayer.h>
#include <highlight/api/IThemeManager.h>

#include <iostream>

// Takes the content folder as its argument.
int main(int, char** argv) {
    const auto themes = zarvoapi::IThemeManager::New(argv[1]);
    for (unsigned index = 0; index < themes->getThemeCount(); ++index) {
        std::cout << themes->getTheme(index)->getUri() << '\n';
    }
    // Calls each of the other factories once, so each must link and return an object: the first
    // null ends the chain with exit code 1.
    return zarvoapi::IGenerator::New(themes) && zarvoapi::IPlayer::New() && zarvoapi::IExporter::New() ? 0 : 1;
}
