/*
 * Keeps an XML settings document below the temporary device's root, at a path that contains the
 * process name.
 */
#include "testing/engine/SettingsFile.h"

#include "platform/ProcessName.h"
#include "testing/DeviceRoot.h"

namespace morvik::test {

std::string SettingsFile::Document(const std::string& elements) {
    return R"(<?xml version="1.0" encoding="utf-8"?><MorvikProperties>)" + elements + "</MorvikProperties>";
}

SettingsFile::SettingsFile() : m_name("data/data/" + platform::ProcessName() + "/files/FxProps.xml") {
    DeviceRoot();
}

SettingsFile::~SettingsFile() {
    // A file that was never written is no error here: remove just returns false.
    std::filesystem::remove(DeviceRoot() / m_name);
}

void SettingsFile::WriteDocument(const std::string& document) const {
    DeviceRoot().Write(m_name, document);
}

}
