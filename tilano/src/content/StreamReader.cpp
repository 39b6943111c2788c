/*
 * Reads a whole file or packaged asset into one buffer and hands it out as text. The generator
 * variants empty the buffer, then try the candidate names in order until one can be read. Both
 * kinds end in ReadStream, which refuses empty content.
 */
#include "content/StreamReader.h"

#include "content/AssetFileMapStream.h"
#include "core/diagnostics/Trace.h"
#include "core/io/FileStream.h"

#include <algorithm>

namespace morvik::tilano {

namespace {

List<String> NamesOf(const FilenameGenerator& generator) {
    List<String> names;
    generator.Generate(names);
    return names;
}

}

bool StreamReader::ReadFile(const String& path) {
    FileStream stream;  // not mapped: whoever rewrites the file just then would take the bytes from under us
    return stream.Open(path, FileMode::Read) && ReadStream(stream, path);
}

bool StreamReader::ReadAsset(const AssetManagerObject& assetManager, const String& path) {
    AssetFileMapStream stream;
    stream.SetAssetManager(assetManager);
    return stream.Open(path) && ReadStream(stream, path);
}

bool StreamReader::ReadFromFile(const FilenameGenerator& generator) {
    Clear();
    return std::ranges::any_of(NamesOf(generator), [&](const String& name) { return ReadFile(name); });
}

bool StreamReader::ReadFromAsset(const AssetManagerObject& assetManager, const FilenameGenerator& generator) {
    Clear();
    return std::ranges::any_of(NamesOf(generator), [&](const String& name) { return ReadAsset(assetManager, name); });
}

bool StreamReader::ReadStream(Stream& stream, const String& path) {
    const size_t length = stream.GetLength();
    if (length == 0) {
        Debug::Trace(TraceLevel::Debug, "StreamReader::ReadStream %s is an empty file\n", path);
        return false;
    }
    // One byte more than the content is taken for a terminator: a file of 5 bytes needs a buffer
    // of 6.
    if (length > INT32_MAX || !m_content->Allocate(length + 1)) {
        Debug::Trace(TraceLevel::Debug, "StreamReader::ReadStream %s alloc buffer size %d faliure\n", path, length);
        return false;
    }
    // Zeroes the terminator along with the rest, so the buffer can also be used as a C string.
    std::fill_n(m_content->WritablePointer(), length + 1, 0);
    if (const auto read = stream.Read(m_content->WritablePointer(), length); read == 0) {
        Debug::Trace(TraceLevel::Debug, "StreamReader::ReadStream %s Read faliure. Expect : %d, return : %d\n", path,
                     length, read);
        Clear();
        return false;
    }
    return true;
}

std::string_view StreamReader::GetText() const {
    if (m_content->Length() == 0) {
        return {};
    }
    // Leaves out the terminator that ReadStream added. The view points into the buffer, so it must
    // not be used after the next read or Clear.
    return {reinterpret_cast<const char*>(m_content->Pointer()), m_content->Length() - 1};
}

}
