#include "content/Resource.h"

#include "core/io/SystemPath.h"

#include <unistd.h>

namespace morvik {

String FontGetPath(const String& fileName) {
    return u"/system/fonts/" + fileName;
}

}

namespace morvik::tilano {

std::unique_ptr<Resource> Resource::GetInstance() {
    return std::make_unique<AndroidResource>();
}

bool AndroidResource::ResourceFileExists(const StringUTF8& path) {
    return access(ToSystemPath(path).c_str(), R_OK) == 0;
}

}
