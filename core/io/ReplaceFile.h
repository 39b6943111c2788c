#pragma once

#include "core/callables/function.h"
#include "core/io/FileDescriptor.h"
#include "core/text/StringEncoded.h"

#include <cstddef>
#include <span>
#include <string_view>

namespace morvik {

// Gives a file new content, or creates it: writes beside it and renames. On failure the old file is untouched, and
// whoever has it mapped or open keeps the old bytes either way. Links are followed and permissions kept.
// Those who watch the folder see a file moved in, not one modified.
bool ReplaceFile(const String& path, std::span<const std::byte> content);

inline bool ReplaceFile(const String& path, std::string_view content) {
    return ReplaceFile(path, std::as_bytes(std::span(content)));
}

// For content that does not lie in one piece. `writeContent` returns false to give up.
bool ReplaceFile(const String& path, const function<bool(FileDescriptor&)>& writeContent);

}
