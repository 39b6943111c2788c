/*
 * Creates the parent folders, passes the bytes to ReplaceFile and turns its false into an
 * exception; JSON takes the same path as styled text, and titles become a list with one English
 * entry.
 */
#include "content/Files.h"

#include "core/io/ReplaceFile.h"

#include <json/writer.h>

#include <stdexcept>

namespace morvik::content {

void WriteFile(const std::filesystem::path& path, std::string_view bytes) {
    std::filesystem::create_directories(path.parent_path());
    if (!ReplaceFile(path.string(), bytes)) {
        throw std::runtime_error("cannot write " + path.string());
    }
}

void WriteJson(const std::filesystem::path& path, const Json::Value& root) {
    WriteFile(path, root.toStyledString());
}

Json::Value Titles(const std::string& englishTitle) {
    Json::Value titles;
    titles[0]["lang"] = "en";
    titles[0]["title"] = englishTitle;
    return titles;
}

}
