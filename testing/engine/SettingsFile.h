#pragma once

#include <filesystem>
#include <string>

namespace morvik::test {

// The application's own settings file on the temporary device; it is deleted when this ends.
// The engine reads it as it starts.
class SettingsFile {
public:
    static inline const std::string kMonitored = "<EnableFileMonitor>true</EnableFileMonitor>";

    // A whole document around elements such as "<MaxFPS>45</MaxFPS>".
    static std::string Document(const std::string& elements);

    SettingsFile();
    explicit SettingsFile(const std::string& elements) : SettingsFile() { Write(elements); }
    ~SettingsFile();
    SettingsFile(const SettingsFile&) = delete;
    SettingsFile& operator=(const SettingsFile&) = delete;

    void Write(const std::string& elements) const { WriteDocument(Document(elements)); }
    void WriteDocument(const std::string& document) const;

private:
    std::filesystem::path m_name;  // below the device's root
};

}
