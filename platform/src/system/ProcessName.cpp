/*
 * Names the process by the last part of a setting or, without one, of its first command-line
 * argument; "." and ".." give nothing.
 */
#include "platform/ProcessName.h"

#include "system/Environment.h"

#include <filesystem>
#include <fstream>

namespace morvik::platform {

std::string ProcessName() {
    std::string command(Environment("MORVIK_PROCESS_NAME"));
    if (command.empty()) {
        std::ifstream commandLine("/proc/self/cmdline");
        std::getline(commandLine, command, '\0');
    }
    const std::string name = std::filesystem::path(command).filename();
    return name == "." || name == ".." ? "" : name;
}

}
