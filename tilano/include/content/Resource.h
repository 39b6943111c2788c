#pragma once

#include "core/text/StringEncoded.h"

#include <memory>

namespace morvik {

// The path on the device of one of the system's font files.
String FontGetPath(const String& fileName);

}

namespace morvik::tilano {

// String resources of the platform, offered to embedders; the engine itself asks for none.
class Resource {
public:
    static std::unique_ptr<Resource> GetInstance();

    virtual ~Resource() = default;
    virtual bool LoadResource(const String& path) = 0;
    virtual bool GetString(uint32_t id, String& text) = 0;
};

// Finds no strings: on this platform they are Java's business.
class AndroidResource final : public Resource {
public:
    // Whether the file or folder can be opened for reading.
    static bool ResourceFileExists(const StringUTF8& path);

    bool LoadResource(const String&) override { return false; }
    bool GetString(uint32_t, String&) override { return false; }
};

}
