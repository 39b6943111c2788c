/*
 * Declares the callbacks through which an export reports its start, pauses, progress and end, and
 * the codes that an error carries.
 */
#pragma once

#include <cstdint>
#include <string>

namespace zarvoapi {

// These numbers cross to Java, so they must stay as they are.
enum ExportError : int32_t { CANCELLED = 3, PLAYBACK_ERROR = 4 };

// Hears how an export goes.
class IExporterListener {
public:
    virtual ~IExporterListener() = default;

    virtual void onExportStarted(const std::string& outputPath) = 0;
    virtual void onExportPaused() = 0;
    virtual void onExportResumed() = 0;
    virtual void onExportComplete() = 0;
    // From 0 to 100.
    virtual void onProgressUpdate(float percentage) = 0;
    virtual void onError(ExportError error, const std::string& message) = 0;
};

}
