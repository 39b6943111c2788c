#include "platform/FontPath.h"

#include "platform/DevicePath.h"
#include "system/Environment.h"

#include <filesystem>
#include <map>

namespace morvik::platform {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view systemFonts = "/system/fonts/";

// A phone's file, and the one that a desktop has in its place. Of several the first that is installed is taken. A phone
// has further families for Chinese, whose characters are all in the fallback, and none for Korean alone.
constexpr std::pair<std::string_view, std::string_view> standIns[] = {
    {"DroidSans.ttf", "Roboto-Regular.ttf"},
    {"DroidSans-Bold.ttf", "Roboto-Bold.ttf"},
    {"DroidSansMono.ttf", "DejaVuSansMono.ttf"},
    {"DroidSerif-Regular.ttf", "DejaVuSerif.ttf"},
    {"DroidSerif-Bold.ttf", "DejaVuSerif-Bold.ttf"},
    {"DroidSansArabic.ttf", "DejaVuSans.ttf"},
    {"DroidSansHebrew.ttf", "DejaVuSans.ttf"},
    {"DroidSansThai.ttf", "Loma.ttf"},  // marks are not positioned, and those of the next would hide in the vowels
    {"DroidSansThai.ttf", "NotoSansThai-Regular.ttf"},
    {"DroidSansJapanese.ttf", "NotoSansCJK-Regular.ttc"},
    {"DroidSansJapanese.ttf", "NanumGothic.ttf"},
    {"DroidSansJapanese.ttf", "UnDotum.ttf"},
    {"DroidSansFallback.ttf", "DroidSansFallbackFull.ttf"},
};

// Paths by file name.
using FontFiles = std::map<std::string, std::string, std::less<>>;

void AddFontsBelow(const fs::path& folder, FontFiles& fonts) {
    std::error_code error;
    fs::recursive_directory_iterator file(folder, fs::directory_options::skip_permission_denied, error);
    for (; !error && file != fs::recursive_directory_iterator(); file.increment(error)) {
        fonts.emplace(file->path().filename(), file->path());
    }
}

// Some families call theirs oblique, and are asked for italic ones all the same.
void AddItalics(FontFiles& fonts) {
    constexpr std::string_view oblique = "Oblique";
    for (const auto& [name, path] : fonts) {
        if (const size_t at = name.find(oblique); at != std::string::npos) {
            fonts.emplace(std::string(name).replace(at, oblique.size(), "Italic"), path);
        }
    }
}

// The user's own hide the system's.
FontFiles FindInstalledFonts() {
    FontFiles fonts;
    if (const auto dataHome = Environment("XDG_DATA_HOME"); !dataHome.empty()) {
        AddFontsBelow(fs::path(dataHome) / "fonts", fonts);
    } else if (const auto home = Environment("HOME"); !home.empty()) {
        AddFontsBelow(fs::path(home) / ".local/share/fonts", fonts);
    }
    AddFontsBelow("/usr/local/share/fonts", fonts);
    AddFontsBelow("/usr/share/fonts", fonts);
    for (const auto& [name, standIn] : standIns) {
        if (const auto found = fonts.find(standIn); found != fonts.end()) {
            fonts.emplace(name, found->second);
        }
    }
    AddItalics(fonts);
    return fonts;
}

}

std::string FontPath(std::string_view path) {
    const std::string onDevice = DevicePath(path);
    if (std::error_code error; !path.starts_with(systemFonts) || fs::exists(onDevice, error)) {
        return onDevice;
    }
    static const FontFiles& installed = *new FontFiles(FindInstalledFonts());
    const auto found = installed.find(path.substr(systemFonts.size()));
    return found == installed.end() ? onDevice : found->second;
}

}
