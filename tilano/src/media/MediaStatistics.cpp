#include "media/MediaStatistics.h"

namespace morvik::tilano::stats {
namespace {

PerformanceTimeLog& NewLog(const String& title) {
    return *new PerformanceTimeLog(StatCategory::Written, title, StatRange::PerFrame);
}

}

PerformanceTimeLog& ZarvoExporter_Seeking = NewLog(u"Zarvo Export Seeking");
PerformanceTimeLog& ZarvoExporter_InputVideoFrame = NewLog(u"Zarvo Export Input Video Frame");
PerformanceTimeLog& ZarvoExporter_WaitForNewVideoFrame = NewLog(u"Zarvo Export Wait For New Frame");
PerformanceTimeLog& ZarvoExporter_EncodeVideoFrame = NewLog(u"Zarvo Export Encode Video Frame");
PerformanceTimeLog& ZarvoExporter_EncodeAudio = NewLog(u"Zarvo Export Encode Audio");

}
