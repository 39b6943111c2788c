/*
 * Turns the registered statistics into a running log, as text or XML, and into a separate XML
 * report. At most one log is open: the start of a frame opens it if it is due and writes its
 * header, and the end of a frame appends a record and closes it if a stop is due. One mutex guards
 * the log, its settings and the bounds. Methods that hold it call others that take it again, so it
 * must allow the same thread to re-enter. The owner's mutex is taken inside it while the
 * statistics are visited.
 */
#include "core/statistics/StatsWriter.h"

#include "core/Version.h"
#include "core/diagnostics/Trace.h"
#include "core/io/FileUtilities.h"
#include "core/io/Path.h"
#include "core/io/ReplaceFile.h"
#include "core/io/SystemPath.h"

namespace morvik {
namespace {

std::string Line(size_t indentation, const String& text) {
    return std::string(indentation, '\t') + text.ToStdString() + '\n';
}

String FormatDate(const Platform::SystemTime& t) {
    return Format(u"%u/%02u/%02u  %02u:%02u:%02u", t.year, t.month, t.day, t.hour, t.minute, t.second);
}

bool MakeLogFolder(const String& folder) {
    // A bare file name has no folder part, so there is nothing to make and that counts as success.
    if (folder.empty() || CreateDirectoryRecursive(folder)) {
        return true;
    }
    Debug::Trace(TraceLevel::Error, "Failed to create log directory %s\n", folder);
    return false;
}

}

Statistics::Writer::Writer(Statistics& owner) : m_owner(owner) {
    if (PerfReportsEnabled()) {
        EnablePerfReports();
    }
}

bool Statistics::Writer::SetLoggingFile(const String& path) {
    AutoLock lock(m_mutex);
    // A relative path is made absolute here, so the comparison below and the later Open work on
    // one full name.
    const String file = IsAbsolutePath(path) ? path : RelativeToAbsolute(RelativeToAbsolute(u"."), path);
    // The default log lies below the device root, although its folder is not one of the device's places.
    if (!MakeLogFolder(GetFilePath(ToSystemPath(file)))) {
        // Leaving before any state has changed keeps a running log and its settings as they were.
        return false;
    }
    // Choosing the file that is being logged to, in whatever case, lets the log run on. Restarting
    // it would lose the records so far.
    if (m_log && m_loggingFile.EqualsCaseless(file)) {
        return true;
    }
    // Must come before m_xml changes, because StopLogging reads it to decide on the closing tag.
    // Going from a.xml to b.txt the other way round would leave a.xml without its end.
    StopLogging();
    m_xml = GetFileExtension(path).EqualsCaseless(u".xml");
    m_loggingFile = file;
    return true;
}

String Statistics::Writer::GetLoggingFile() const {
    AutoLock lock(m_mutex);
    return m_loggingFile;
}

bool Statistics::Writer::StartLogging() {
    AutoLock lock(m_mutex);
    if (m_log) {
        return true;
    }
    if (m_loggingFile.empty() && !SetLoggingFile(u"/data/stats.txt")) {
        return false;
    }
    // Held locally until it is open and emptied, so a failure leaves m_log null and a later call
    // can try again. Truncate drops what remains of a longer, older file.
    auto log = CreateFileStream();
    if (!log->Open(m_loggingFile, FileMode::Create) || !log->Truncate()) {
        return false;
    }
    Debug::Trace(TraceLevel::Info, "Logging realtime stats to %s\n", m_loggingFile);
    m_log = std::move(log);
    // The header is left to the next BeginFrame. Until then EndFrame adds no record and
    // StopLogging no closing tag.
    m_headerWritten = false;
    return true;
}

void Statistics::Writer::StopLogging() {
    AutoLock lock(m_mutex);
    if (m_log && m_xml && m_headerWritten) {
        OutputToStream_Locked(Line(0, u"</perfRun>"));
    }
    m_log.Reset(nullptr);
}

void Statistics::Writer::StartLoggingAtTime(int ms) {
    AutoLock lock(m_mutex);
    m_start.ms = ms;
}

void Statistics::Writer::StartLoggingAtFrame(int frame) {
    AutoLock lock(m_mutex);
    m_start.frame = frame;
}

void Statistics::Writer::StopLoggingAtTime(int ms) {
    AutoLock lock(m_mutex);
    m_stop.ms = ms;
}

void Statistics::Writer::StopLoggingAtFrame(int frame) {
    AutoLock lock(m_mutex);
    m_stop.frame = frame;
}

void Statistics::Writer::BeginFrame() {
    AutoLock lock(m_mutex);
    // A start that falls due while a log is running stays pending until that log has ended.
    if (!m_log && StartIsDue_Locked()) {
        StartLogging();
        // Cleared even if StartLogging failed, so a file that cannot be opened is tried once and
        // not at each frame.
        m_start = {};
    }
    if (m_log && !m_headerWritten) {
        OutputToStream_Locked(Header_Locked());
        m_headerWritten = true;
    }
}

void Statistics::Writer::EndFrame() {
    AutoLock lock(m_mutex);
    if (!m_log || !m_headerWritten) {  // a log that starts within a frame begins with the next
        return;
    }
    OutputToStream_Locked(Record_Locked());
    // Tested after the record is written, so the frame that passes the bound is still in the log.
    if (StopIsDue_Locked()) {
        StopLogging();
        m_stop = {};
    }
}

bool Statistics::Writer::PerfReportsEnabled() {
    static const bool enabled = FileExists(u"/data/enable-reports.xml");
    return enabled;
}

bool Statistics::Writer::WritePerfReport(const String& name) {
    AutoLock lock(m_mutex);
    if (!PerfReportsEnabled() || m_owner.GetCurrentFrame() == 0) {
        return false;
    }
    // Keeps just the last part of the name: "../stats.txt" becomes "stats.txt" in the report
    // folder. The name ".." would still lead out of it, so it is refused below.
    const String fileName = name.empty() ? m_defaultReportName : GetFileName(name);
    if (fileName.empty() || fileName == u"..") {
        return false;
    }
    const String path = ConcatenatePaths(m_reportFolder, fileName);
    Debug::Trace(TraceLevel::Info, "Dumping stat report to %s\n", path);
    if (!ReplaceFile(path, Report())) {
        Debug::Trace(TraceLevel::Error, "Error creating stat report at %s\n", path);
        return false;
    }
    return true;
}

void Statistics::Writer::EnablePerfReports() {
    m_reportFolder = u"/data/perf_reports";
    // If the folder cannot be made, the default name stays empty and WritePerfReport refuses a
    // call without a name.
    if (MakeLogFolder(m_reportFolder)) {
        m_defaultReportName = u"summary.xml";
    }
}

// Uses the monotonic clock, so setting the device's date does not move the time bounds.
int64_t Statistics::Writer::AgeMs() const {
    return Platform::GetMonotonicMilliseconds() - m_owner.m_creationMs;
}

bool Statistics::Writer::StartIsDue_Locked() const {
    // At least one bound must be set, and those that are set must all hold. With 2000 ms and frame
    // 100, logging starts at the first frame from 100 on that begins at an age of 2000 ms or more.
    return (m_start.ms || m_start.frame) && (!m_start.ms || AgeMs() >= *m_start.ms) &&
           (!m_start.frame || m_owner.GetCurrentFrame() >= *m_start.frame);
}

bool Statistics::Writer::StopIsDue_Locked() const {
    // Either bound is enough, and it must be exceeded: a stop at frame 12 still logs 12 and 13.
    return (m_stop.ms && AgeMs() > *m_stop.ms) || (m_stop.frame && m_owner.GetCurrentFrame() > *m_stop.frame);
}

// Text figures carry no names, so Record_Locked has to visit the logs in the same order as the
// titles here. The XML form leaves perfRun open for StopLogging to close.
std::string Statistics::Writer::Header_Locked() const {
    if (!m_xml) {
        String titles = u"Frame #\tTime\t";
        m_owner.ForEachWrittenLog([&](const StatisticLog& log) { titles += log.GetTextLogHeader(); });
        return Line(0, titles);
    }
    std::string text = Line(0, Format(u"<perfRun buildNumber=\"%s\" perfRunTime=\"%lld\">", GetMorvikVersion(),
                                      Timer::HighPerformanceClock::GetTime()));
    text += Line(1, u"<perfCounters>");
    m_owner.ForEachWrittenLog([&](const StatisticLog& log) { text += Line(2, log.GetXMLLogHeader()); });
    return text + Line(1, u"</perfCounters>");
}

std::string Statistics::Writer::Record_Locked() const {
    if (!m_xml) {
        String figures = Format(u"%d\t%lf\t", m_owner.GetCurrentFrame(), m_owner.GetCurrentTime());
        m_owner.ForEachWrittenLog([&](const StatisticLog& log) { figures += log.GetTextLogLine(); });
        return Line(0, figures);
    }
    std::string text = Line(1, Format(u"<f n=\"%d\" fs=\"%lld\" fe=\"%lld\">", m_owner.GetCurrentFrame(),
                                      m_owner.GetFrameBeginTime(), m_owner.GetFrameEndTime()));
    m_owner.ForEachWrittenLog([&](const StatisticLog& log) { text += Line(2, log.GetXMLLogLine()); });
    return text + Line(1, u"</f>");
}

// Reads nothing of the writer but m_owner, so it does not depend on a log being open.
std::string Statistics::Writer::Report() const {
    Platform::SystemTime now;
    Platform::GetLocalTime(now);
    std::string text = Line(
        0, Format(u"<perfRun startTime=\"%s\" reportTime=\"%s\" frames=\"%u\" buildNumber=\"%s\">",
                  FormatDate(m_owner.m_creationDate), FormatDate(now), m_owner.GetCurrentFrame(), GetMorvikVersion()));
    text += Line(1, u"<perfCounters>");
    m_owner.ForEachWrittenLog([&](const StatisticLog& log) { text += Line(2, log.GetPerfReportLine()); });
    return text + Line(1, u"</perfCounters>") + Line(0, u"</perfRun>");
}

// Needs an open log; the callers have tested m_log under the lock.
void Statistics::Writer::OutputToStream_Locked(std::string_view text) {
    m_log->Write(text.data(), static_cast<uint32_t>(text.size()));
}

}
