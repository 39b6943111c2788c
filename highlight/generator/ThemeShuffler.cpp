/*
 * Shuffles the themes once on construction, then walks them in a circle with a cursor that marks
 * the theme last given.
 */
#include "highlight/generator/ThemeShuffler.h"

#include "highlight/generator/Shuffle.h"

#include <algorithm>

namespace morvik::zarvo {

ThemeShuffler::ThemeShuffler(std::vector<std::shared_ptr<Theme>> themes, RandomGenerator& random)
    : m_themes(std::move(themes)) {
    Shuffle(std::span(m_themes), [&](uint32_t count) { return random.next(count); });
}

void ThemeShuffler::setStartTheme(const std::string& uri) {
    if (const auto found = std::ranges::find(m_themes, uri, &Theme::getUri); found != m_themes.end()) {
        m_cursor = found - m_themes.begin();
    }
}

std::shared_ptr<Theme> ThemeShuffler::next() {
    if (m_themes.empty()) {
        return nullptr;
    }
    // Steps before it reads, so the theme named to setStartTheme is not given again at once; past
    // the end it wraps to 0.
    m_cursor = (m_cursor + 1) % m_themes.size();
    return m_themes[m_cursor];
}

}
