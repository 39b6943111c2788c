#pragma once

#include "core/io/FileDescriptor.h"
#include "core/io/Stream.h"
#include "core/memory/ScopedPointer.h"
#include "core/text/StringEncoded.h"

namespace morvik {

// No mode but Truncate empties the file. To give a file new content as a whole, see ReplaceFile.
enum class FileMode : unsigned {
    Append,          // write; every write goes to the end
    AppendOrCreate,  // the same, and created when missing
    CreateNew,       // write; fails when it exists
    Create,          // write from the start; created when missing
    Read,
    WriteAtEnd,      // write; created when missing
    ReadWrite,       // must exist
    ReadWriteAtEnd,  // created when missing
    Truncate,        // write; must exist
};

class IFileStream : public Stream {
public:
    virtual bool Open(const String& path, FileMode mode) = 0;
    // Ends the file where the next byte would be read or written.
    virtual bool Truncate() = 0;
};

// The length is the file's when it was opened. The position starts at 0 even in the modes that open at the end,
// and is the file's true offset after the first Seek.
class FileStream : public IFileStream {
public:
    bool Open(const String& path, FileMode mode) override;
    bool Truncate() override;

    using Stream::Read;
    uint32_t Read(void* destination, uint32_t count) override;
    bool Seek(int64_t offset, SeekOrigin origin) override;
    // `count`, or 0 unless all were written.
    uint32_t Write(const void* source, uint32_t count) override;
    void Close() override;

private:
    FileDescriptor m_file;
};

// A closed stream.
ScopedPointer<IFileStream> CreateFileStream();

}
