#pragma once

#include "highlight/api/IGenerator.h"

namespace morvik::test {

// Ready to render. `theme` is the last word of its URI: "zero", "drift".
inline std::shared_ptr<zarvoapi::IGenerator> MakeGenerator(const std::shared_ptr<zarvoapi::IThemeManager>& themes,
                                                           const std::string& theme, const zarvoapi::MediaList& media) {
    const auto generator = zarvoapi::IGenerator::New(themes);
    generator->useTheme(themes->findTheme("brevan:theme:" + theme));
    generator->setMediaList(media);
    return generator;
}

}
