#pragma once

#include "core/io/FileStream.h"
#include "core/statistics/Statistics.h"

#include <optional>

namespace morvik {

// Writes the statistics to files: a log with a record for each frame, as tab-separated text or as XML, and an XML
// report that sums them up. Any thread may call it.
class Statistics::Writer {
public:
    explicit Writer(Statistics& owner);

    // Makes the folder. A name ending in ".xml" chooses XML. Ends a log in another file, and starts none.
    bool SetLoggingFile(const String& path);
    String GetLoggingFile() const;

    bool StartLogging();
    void StopLogging();

    // Times count from the registry's creation. Logging starts once every start bound is reached,
    // and stops after the first frame that is past a stop bound.
    void StartLoggingAtTime(int ms);
    void StartLoggingAtFrame(int frame);
    void StopLoggingAtTime(int ms);
    void StopLoggingAtFrame(int frame);

    void BeginFrame();
    // The figures in a frame's record are those of the frame before.
    void EndFrame();

    // Whether the device has the marker file; asked once in a process.
    static bool PerfReportsEnabled();

    // Into the report folder, whatever folder the name has. No name means the default one.
    bool WritePerfReport(const String& name);

private:
    // Cleared when they have taken effect.
    struct Bounds {
        std::optional<int64_t> ms;
        std::optional<int> frame;
    };

    void EnablePerfReports();
    int64_t AgeMs() const;
    bool StartIsDue_Locked() const;
    bool StopIsDue_Locked() const;
    std::string Header_Locked() const;
    std::string Record_Locked() const;
    std::string Report() const;
    void OutputToStream_Locked(std::string_view text);

    Statistics& m_owner;
    mutable Mutex m_mutex;
    String m_reportFolder;
    String m_defaultReportName;
    String m_loggingFile;
    bool m_xml = false;
    ScopedPointer<IFileStream> m_log;
    bool m_headerWritten = false;
    Bounds m_start;
    Bounds m_stop;
};

}
