#pragma once

#include "content/AssetFile.h"
#include "content/FilenameGenerator.h"
#include "core/memory/Buffer.h"
#include "core/memory/Ref.h"

#include <string_view>

namespace morvik {
class Stream;
}

namespace morvik::tilano {

// Reads a whole text file into memory. An empty file counts as missing. Belongs to one thread.
class StreamReader {
public:
    using Content = Buffer_Referenced<uint8_t>;

    bool ReadFile(const String& path);
    bool ReadAsset(const AssetManagerObject& assetManager, const String& path);

    // These read the first of the generator's names that can be read.
    bool ReadFromFile(const FilenameGenerator& generator);
    bool ReadFromAsset(const AssetManagerObject& assetManager, const FilenameGenerator& generator);

    // All of a stream that was opened just now. The path is for traces.
    bool ReadStream(Stream& stream, const String& path);

    // The file's bytes and a zero byte. It outlives the reader, but the next read changes it.
    Ref<Content> GetContent() const { return m_content; }

    // The same without the zero byte.
    std::string_view GetText() const;

    void Clear() { m_content->FreeMemory(); }

private:
    const Ref<Content> m_content = MakeRef<Content>();
};

}
