/*
 * Starts a child whose output goes to a file in a temporary folder, and waits for it on another
 * thread so that the wait can have a time limit. With a file instead of a pipe, the child cannot
 * block on a full buffer that nobody reads. The output and the resource usage are read only after
 * the child has been waited for.
 */
#include "testing/Program.h"

#include "testing/TemporaryFolder.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <future>
#include <system_error>

namespace morvik::test {
namespace {

constexpr int firstSignalCode = 128;

pid_t Spawn(std::vector<std::string> words, const std::filesystem::path& output) {
    std::vector<char*> arguments;
    for (auto& word : words) {
        arguments.push_back(word.data());
    }
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, output.c_str(), O_WRONLY | O_CREAT, S_IRUSR | S_IWUSR);
    // Duplicated after standard output was opened, so both share one file offset and do not
    // overwrite each other.
    posix_spawn_file_actions_adddup2(&actions, STDOUT_FILENO, STDERR_FILENO);
    pid_t process = 0;
    const int error = posix_spawnp(&process, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (error != 0) {
        throw std::system_error(error, std::generic_category(), "Starting " + words[0]);
    }
    return process;
}

double SecondsOf(timeval time) {
    return std::chrono::duration<double>(std::chrono::seconds(time.tv_sec) + std::chrono::microseconds(time.tv_usec))
        .count();
}

int WaitForExitCode(pid_t process, rusage* usage) {
    int status = 0;
    TEMP_FAILURE_RETRY(wait4(process, &status, 0, usage));
    // An exit with 3 gives 3; an end by SIGKILL, which is signal 9, gives 128 + 9 = 137.
    return WIFEXITED(status) ? WEXITSTATUS(status) : firstSignalCode + WTERMSIG(status);
}

}

ProgramEnding RunProgram(std::vector<std::string> words, std::chrono::milliseconds timeLimit) {
    const TemporaryFolder folder;
    const pid_t process = Spawn(std::move(words), folder / "output");
    rusage usage{};
    auto exitCode = std::async(std::launch::async, WaitForExitCode, process, &usage);

    ProgramEnding ending;
    if (exitCode.wait_for(timeLimit) == std::future_status::ready) {
        ending.exitCode = exitCode.get();
    } else {
        kill(process, SIGKILL);
        // The other thread writes to usage, which lives in this frame, so it must finish before we
        // go on. The exit code is dropped, which leaves ending.exitCode empty.
        exitCode.wait();
    }
    ending.output = folder.Read("output");
    ending.processorSeconds = SecondsOf(usage.ru_utime) + SecondsOf(usage.ru_stime);
    ending.peakKibibytes = usage.ru_maxrss;
    return ending;
}

}
