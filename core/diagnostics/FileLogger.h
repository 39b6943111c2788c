#pragma once

#include "core/diagnostics/TraceLogger.h"
#include "core/io/FileStream.h"

namespace morvik {

// Appends the traces to a UTF-16 file, each behind its level. While no file is open they are dropped.
class FileLogger final : public TraceLogger {
public:
    FileLogger() { Subscribe(); }
    ~FileLogger() override;

    // Closes the file before, and begins with a line that tells the time.
    bool Open(const String& path);
    // Ends with the count of errors and the time.
    void Close();

private:
    bool LogPrefix(TraceLevel::Enum level) override;
    bool LogContent(TraceLevel::Enum level, const char* text) override;
    bool LogPostfix(TraceLevel::Enum level) override;

    // False when no file is open.
    bool Write_Locked(const String& text);

    bool m_lineOpen = false;
    ScopedPointer<IFileStream> m_stream;
};

}
