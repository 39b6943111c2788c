#pragma once

#include <string>
#include <vector>

namespace zarvoapi {

// The look of a highlight.
class ITheme {
public:
    virtual ~ITheme() = default;

    virtual std::string getUri() const = 0;
    virtual std::string getTitle() const = 0;
    // Empty when it has no icon.
    virtual std::string getIconFilename() const = 0;
    // The ids of its own music, then those of other tracks that suit it.
    virtual std::vector<std::string> getRecommendedMusicUris() const = 0;
};

}
