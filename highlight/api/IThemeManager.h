#pragma once

#include "highlight/api/Export.h"
#include "highlight/api/IMusicItem.h"
#include "highlight/api/ITheme.h"

#include <jni.h>

namespace zarvoapi {

// The catalogue of the themes and the music of one content root. It never changes, and any thread may ask it.
class IThemeManager {
public:
    // Over a folder of the file system. What cannot be read is traced and left out.
    ZARVO_API static std::shared_ptr<IThemeManager> New(const std::string& path);
    // Over a folder of the application's package. The application keeps its android.content.res.AssetManager alive.
    ZARVO_API static std::shared_ptr<IThemeManager> New(jobject assetManager, const std::string& path);

    virtual ~IThemeManager() = default;

    virtual std::shared_ptr<ITheme> findTheme(const std::string& uri) const = 0;
    virtual unsigned getThemeCount() const = 0;
    virtual std::shared_ptr<ITheme> getTheme(unsigned index) const = 0;

    virtual unsigned getMusicCount() const = 0;
    virtual std::shared_ptr<const IMusicItem> getMusic(unsigned index) const = 0;
    virtual std::shared_ptr<const IMusicItem> getMusic(const std::string& id) const = 0;
    virtual bool hasMusic(const std::string& id) const = 0;
};

}
