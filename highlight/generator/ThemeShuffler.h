#pragma once

#include "highlight/generator/RandomGenerator.h"
#include "highlight/theme/Theme.h"

namespace morvik::zarvo {

// Goes round the themes in an order that is drawn once, so that none comes again before all have been seen.
class ThemeShuffler {
public:
    ThemeShuffler(std::vector<std::shared_ptr<Theme>> themes, RandomGenerator& random);

    // Goes on from that theme, if it is one of them.
    void setStartTheme(const std::string& uri);
    // Empty when there are none.
    std::shared_ptr<Theme> next();

private:
    std::vector<std::shared_ptr<Theme>> m_themes;
    size_t m_cursor = 0;
};

}
