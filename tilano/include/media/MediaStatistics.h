/*
 * Declares references to shared time logs without creating them, so a log added here also needs
 * its definition in one source file.
 */
#pragma once

#include "core/statistics/TimeLog.h"

// Where the time of an export goes.
namespace morvik::tilano::stats {

extern PerformanceTimeLog& ZarvoExporter_Seeking;
extern PerformanceTimeLog& ZarvoExporter_InputVideoFrame;
extern PerformanceTimeLog& ZarvoExporter_WaitForNewVideoFrame;
extern PerformanceTimeLog& ZarvoExporter_EncodeVideoFrame;
extern PerformanceTimeLog& ZarvoExporter_EncodeAudio;

}
