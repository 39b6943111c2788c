/*
 * Creates the per-frame time logs that the media code charges its work to: a TimeLog::Scope on one
 * of them times the block around it, as seeking, decoding and encoding do.
 */
#include "media/MediaStatistics.h"

namespace morvik::tilano::stats {

PerformanceTimeLog& ZarvoExporter_Seeking = PerformanceTimeLog::NewPerFrame(u"Zarvo Export Seeking");
PerformanceTimeLog& ZarvoExporter_InputVideoFrame = PerformanceTimeLog::NewPerFrame(u"Zarvo Export Input Video Frame");
PerformanceTimeLog& ZarvoExporter_WaitForNewVideoFrame =
    PerformanceTimeLog::NewPerFrame(u"Zarvo Export Wait For New Frame");
PerformanceTimeLog& ZarvoExporter_EncodeVideoFrame =
    PerformanceTimeLog::NewPerFrame(u"Zarvo Export Encode Video Frame");
PerformanceTimeLog& ZarvoExporter_EncodeAudio = PerformanceTimeLog::NewPerFrame(u"Zarvo Export Encode Audio");

}
