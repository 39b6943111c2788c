/*
 * Frames each stretch of logging between a start banner and an error count with an end banner.
 * Banners and traces share one stream, which m_mutex guards; a trace arrives from TraceLogger as
 * prefix, content and postfix.
 */
#include "core/diagnostics/FileLogger.h"

#include "core/diagnostics/Trace.h"
#include "core/threads/Platform.h"

namespace morvik {
namespace {

String WithLocalTime(const String& format) {
    Platform::SystemTime now;
    Platform::GetLocalTime(now);
    return format.Format(now.year, now.month, now.day, now.hour, now.minute, now.second);
}

}

FileLogger::~FileLogger() {
    Unsubscribe();
    Close();
}

bool FileLogger::Open(const String& path) {
    if (path.empty()) {
        return false;
    }
    // Comes before the new stream opens, so that on the same path the old end banner precedes the
    // new start banner. If the opening fails, the logger stays closed.
    Close();
    auto stream = CreateFileStream();
    if (!stream->Open(path, FileMode::AppendOrCreate)) {
        // Traced before m_mutex is taken, since this logger is itself subscribed and OnTraceEvent
        // locks it.
        Debug::Trace(TraceLevel::Warning, "FileLogger >> Can not open file(%s)\n", path);
        return false;
    }
    AutoLock lock(m_mutex);
    m_stream = std::move(stream);
    return Write_Locked(WithLocalTime(u"[Start logging %u/%02u/%02u  %02u:%02u:%02u]\r\n"));
}

void FileLogger::Close() {
    AutoLock lock(m_mutex);
    // Without a stream both lines are dropped. The count is not reset here, so it runs on into the
    // next file until Initialize clears it.
    Write_Locked(Format(u"[Error count = %u]\r\n", m_errorCount));
    Write_Locked(WithLocalTime(u"[End logging   %u/%02u/%02u  %02u:%02u:%02u]\r\n"));
    m_stream = nullptr;
}

bool FileLogger::LogPrefix(TraceLevel::Enum level) {
    if (m_lineOpen) {
        return false;
    }
    m_lineOpen = Write_Locked(GetTraceLevelString(level));
    return m_lineOpen;
}

bool FileLogger::LogContent(TraceLevel::Enum /*level*/, const char* text) {
    return Write_Locked(text);
}

bool FileLogger::LogPostfix(TraceLevel::Enum /*level*/) {
    m_lineOpen = false;
    return Write_Locked(u"\r\n");
}

bool FileLogger::Write_Locked(const String& text) {
    if (!m_stream) {
        return false;
    }
    // A log that cannot be written has nobody to tell.
    m_stream->Write(text.Pointer(), static_cast<uint32_t>(text.size() * sizeof(char16_t)));
    return true;
}

}
