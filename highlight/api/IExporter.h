#pragma once

#include "highlight/api/Export.h"
#include "highlight/api/IExporterListener.h"
#include "highlight/api/IScript.h"

namespace zarvoapi {

// Both are 1280 x 720; the picture gets 3 or 10 Mbit/s.
enum ExportQuality : int32_t { DEFAULT, HIGH };

// Writes a script to a video file.
class IExporter {
public:
    ZARVO_API static std::shared_ptr<IExporter> New();

    virtual ~IExporter() = default;

    virtual void initialize(const std::shared_ptr<IScript>& script, const std::string& outputPath,
                            ExportQuality quality) = 0;
    // Runs the export on the calling thread, to its end.
    virtual void startExport() = 0;
    virtual void cancelExport() = 0;
    virtual void pauseExport() = 0;
    virtual void resumeExport() = 0;
    // For one export, and before its `initialize`: a listener that is set later hears of no progress.
    virtual void setExporterListener(const std::shared_ptr<IExporterListener>& listener) = 0;
};

}
