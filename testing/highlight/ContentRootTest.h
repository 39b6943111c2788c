#pragma once

#include "highlight/script/Script.h"
#include "highlight/theme/ThemeManager.h"
#include "testing/CapturedTraces.h"
#include "testing/highlight/Generators.h"
#include "testing/highlight/HighlightItems.h"
#include "testing/highlight/RunningSession.h"
#include "testing/highlight/SmallContentRoot.h"

namespace morvik::test {

// A session, and a theme manager over a small content root of the test's own.
class ContentRootTest : public ::testing::Test {
protected:
    static constexpr char kDrift[] = "brevan:theme:drift";

    ContentRootTest() {
        WriteSmallContentRoot(folder);
        LoadThemes();
    }

    // Again, after a manifest has been changed. Scenes are read anew whenever they are used.
    void LoadThemes() { themes = std::make_shared<zarvo::ThemeManager>(folder.Path().string()); }

    std::shared_ptr<zarvo::Theme> FindTheme(const std::string& uri) const {
        return std::static_pointer_cast<zarvo::Theme>(themes->findTheme(uri));
    }

    // The application knows these items from now on.
    std::shared_ptr<zarvoapi::IGenerator> MakeGenerator(const zarvoapi::MediaList& media, const char* theme = "drift") {
        application->media = media;
        return test::MakeGenerator(themes, theme, media);
    }

    static std::shared_ptr<zarvo::Script> Render(zarvoapi::IGenerator& generator) {
        return std::static_pointer_cast<zarvo::Script>(generator.renderToScript());
    }

    std::shared_ptr<zarvo::Script> ReadScript(const std::string& text) const {
        const auto script = zarvoapi::IGenerator::New(themes)->initializeFromScript(text, application);
        return std::static_pointer_cast<zarvo::Script>(script);
    }

    CapturedTraces traces;
    RunningSession session;
    TemporaryFolder folder;
    std::shared_ptr<zarvo::ThemeManager> themes;
    const std::shared_ptr<KnownItems> application = std::make_shared<KnownItems>();
};

}
