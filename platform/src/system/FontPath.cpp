#include "platform/FontPath.h"

#include "platform/DevicePath.h"

#include <fontconfig/fontconfig.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <tuple>
#include <vector>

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

struct Face {
    std::string path;
    std::vector<std::string> families;  // in each of its languages, without blanks
    int weight;
    int width;
    bool italic;
    bool opens;  // with nothing but its path, as a font that has outlines and a character map
};

Face ReadFace(const FcPattern* font) {
    const auto text = [font](const char* property, int index = 0) {
        FcChar8* value = nullptr;
        FcPatternGetString(font, property, index, &value);
        return std::string(value ? reinterpret_cast<const char*>(value) : "");
    };
    const auto number = [font](const char* property, int value) {
        FcPatternGetInteger(font, property, 0, &value);
        return value;
    };
    const auto isSet = [font](const char* property) {
        FcBool value = FcFalse;
        FcPatternGetBool(font, property, 0, &value);
        return value == FcTrue;
    };
    Face face{
        .path = text(FC_FILE),
        .weight = number(FC_WEIGHT, FC_WEIGHT_REGULAR),
        .width = number(FC_WIDTH, FC_WIDTH_NORMAL),
        .italic = number(FC_SLANT, FC_SLANT_ROMAN) != FC_SLANT_ROMAN,
    };
    for (std::string family; !(family = text(FC_FAMILY, std::ssize(face.families))).empty();) {
        std::erase(family, ' ');
        face.families.push_back(family);
    }
    // A path opens the first face of a collection, and a variable font as it is by default. Each of the others has an
    // index, and the whole range of a variable font is listed once more.
    const std::string format = text(FC_FONTFORMAT);
    face.opens = number(FC_INDEX, 0) == 0 && !isSet(FC_VARIABLE) && isSet(FC_OUTLINE) &&
                 (format == "TrueType" || format == "CFF");
    return face;
}

// The user's own come first, and so hide the machine's. Backwards by path, those for TrueType come before those for
// OpenType, and the unhinted before the hinted.
std::vector<Face> ListFaces() {
    std::vector<Face> faces;
    // A configuration of its own, as Java's fonts may be using the process's.
    if (FcConfig* config = FcInitLoadConfigAndFonts()) {
        if (const FcFontSet* fonts = FcConfigGetFonts(config, FcSetSystem)) {
            std::transform(fonts->fonts, fonts->fonts + fonts->nfont, std::back_inserter(faces), ReadFace);
        }
        FcConfigDestroy(config);
    }
    std::ranges::sort(faces, std::greater(), [](const Face& face) {
        const std::string_view path = face.path;
        return std::tuple(!path.starts_with("/usr/"), !path.starts_with("/usr/share/"), path);
    });
    return faces;
}

// Paths by file name. The first font of a name keeps it.
using FontFiles = std::map<std::string, std::string, std::less<>>;

// Some families call theirs oblique, and are asked for italic ones all the same.
void AddItalics(FontFiles& fonts) {
    constexpr std::string_view oblique = "Oblique";
    for (const auto& [name, path] : fonts) {
        if (const size_t at = name.find(oblique); at != std::string::npos) {
            fonts.emplace(std::string(name).replace(at, oblique.size(), "Italic"), path);
        }
    }
}

struct Style {
    const char* ending;
    int weight;
    bool italic;
};

// A family's faces are also found under these names, whatever their files are called: "URWBookman-Bold.otf". Whoever
// looks for a family tries them last, and so finds its files by their own names first.
constexpr Style styles[] = {{"-Regular.otf", FC_WEIGHT_REGULAR, false},
                            {"-Bold.otf", FC_WEIGHT_BOLD, false},
                            {"-It.otf", FC_WEIGHT_REGULAR, true},
                            {"-BoldIt.otf", FC_WEIGHT_BOLD, true}};

// Any face may be a family's regular one. But none passes for bold or italic that is not.
bool Suits(const Face& face, const Style& style) {
    const bool bold = style.weight == FC_WEIGHT_BOLD;
    return (!bold && !style.italic) || (face.italic == style.italic && (!bold || face.weight >= FC_WEIGHT_DEMIBOLD));
}

void AddFamilies(const std::vector<Face>& faces, FontFiles& fonts) {
    for (const Style& style : styles) {
        std::multimap<std::tuple<bool, int, int>, const Face*> nearestFirst;
        for (const Face& face : faces) {
            if (face.opens && Suits(face, style)) {
                nearestFirst.emplace(std::tuple(face.italic != style.italic, std::abs(face.width - FC_WIDTH_NORMAL),
                                                std::abs(face.weight - style.weight)),
                                     &face);
            }
        }
        for (const auto& [distance, face] : nearestFirst) {
            for (const std::string& family : face->families) {
                fonts.emplace(family + style.ending, face->path);
            }
        }
    }
}

FontFiles FindInstalledFonts() {
    const std::vector<Face> faces = ListFaces();
    FontFiles fonts;
    for (const Face& face : faces) {
        fonts.emplace(fs::path(face.path).filename(), face.path);
    }
    for (const auto& [name, standIn] : standIns) {
        if (const auto found = fonts.find(standIn); found != fonts.end()) {
            fonts.emplace(name, found->second);
        }
    }
    AddItalics(fonts);
    AddFamilies(faces, fonts);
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
