/*
 * Answers questions about time and memory from the POSIX clocks and the kernel's smaps listing.
 * The integer timers share one nanosecond helper and divide where a coarser unit is wanted.
 * GetMemoryStatus feeds the lines of smaps to three running sums, which differ only in the text
 * they look for.
 */
#include "core/threads/Platform.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <limits>
#include <string>
#include <thread>

namespace morvik {
namespace {

constexpr uint32_t kBytesPerKilobyte = 1000;

int64_t ReadNanoseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    // The factor is 64 bits wide, so the product is too: 2 s and 5 ns give 2'000'000'005.
    return now.tv_sec * Platform::GetHighPerformanceTicksPerSecond() + now.tv_nsec;
}

// The resident memory of the mappings whose header names something, fed with the lines of smaps.
class ResidentSum {
public:
    explicit ResidentSum(std::string_view name) : m_name(name) {}

    // Or-ed, because other lines stand between a mapping's header and its Rss line, and a match
    // must survive them.
    void TakeHeader(std::string_view line) { m_inMapping |= line.find(m_name) != std::string_view::npos; }

    // Ends a mapping: the match is forgotten here, or one hit would count all later mappings too.
    void TakeResident(uint64_t kilobytes) {
        m_kilobytes += m_inMapping ? kilobytes : 0;
        m_inMapping = false;
    }

    uint32_t Bytes() const {
        constexpr uint64_t kMost = std::numeric_limits<uint32_t>::max();
        // 5'000'000 kilobytes would be 5'000'000'000 bytes, more than the 4'294'967'295 that fit,
        // so the result stops there.
        return static_cast<uint32_t>(std::min(m_kilobytes * kBytesPerKilobyte, kMost));
    }

private:
    std::string_view m_name;
    bool m_inMapping = false;
    uint64_t m_kilobytes = 0;
};

}

void Platform::Sleep(uint32_t ms) {
    std::this_thread::sleep_for(std::chrono::milliseconds(ms));
}

void Platform::GetLocalTime(SystemTime& time) {
    constexpr int kFirstYear = 1900;
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    // The C library counts years from 1900 and months from 0, so 100 and 0 become 2000 and 1.
    time = {.year = static_cast<uint16_t>(kFirstYear + local.tm_year),
            .month = static_cast<uint16_t>(local.tm_mon + 1),
            .dayOfWeek = static_cast<uint16_t>(local.tm_wday),
            .day = static_cast<uint16_t>(local.tm_mday),
            .hour = static_cast<uint16_t>(local.tm_hour),
            .minute = static_cast<uint16_t>(local.tm_min),
            .second = static_cast<uint16_t>(local.tm_sec)};
}

int64_t Platform::GetLocalTime() {
    // The wall clock may jump when the system time is set, so it does not suit measuring
    // intervals.
    return ReadNanoseconds(CLOCK_REALTIME) / 1'000;
}

int64_t Platform::GetMonotonicMilliseconds() {
    return GetHighPerformanceTimer() / 1'000'000;
}

int64_t Platform::GetHighPerformanceTimer() {
    return ReadNanoseconds(CLOCK_MONOTONIC);
}

int64_t Platform::GetThreadTimer() {
    // This clock stands still while the thread sleeps or is blocked.
    return ReadNanoseconds(CLOCK_THREAD_CPUTIME_ID);
}

void Platform::GetMemoryStatus(MemoryStatus& status) {
    // Cleared before the file is opened, so a failure cannot leave the caller's old figures
    // behind.
    status = {};
    std::ifstream smaps("/proc/self/smaps");
    if (!smaps) {
        Debug::Trace(TraceLevel::Error, "MemoryReporter: can not open smaps! \n");
        return;
    }

    constexpr std::string_view kResidentKey = "Rss:";
    ResidentSum process("");
    ResidentSum heap("heap");
    ResidentSum devZero("/dev/zero");
    for (std::string line; std::getline(smaps, line);) {
        for (ResidentSum* sum : {&process, &heap, &devZero}) {
            if (line.starts_with(kResidentKey)) {
                // strtoull skips the blanks after the key and stops at the unit: "Rss:    12 kB"
                // gives 12.
                sum->TakeResident(std::strtoull(line.c_str() + kResidentKey.size(), nullptr, 10));
            } else {
                sum->TakeHeader(line);
            }
        }
    }

    status.nProcessRSS = process.Bytes();
    status.nHeapMemoryRSS = heap.Bytes();
    status.nDevZeroMemoryRSS = devZero.Bytes();
    Debug::Trace(TraceLevel::Debug, "MemoryReporter: value.nProcessRSS = %d KB!  \n",
                 status.nProcessRSS / kBytesPerKilobyte);
    Debug::Trace(TraceLevel::Debug, "MemoryReporter: value.nHeapMemoryRSS = %d KB! \n",
                 status.nHeapMemoryRSS / kBytesPerKilobyte);
    Debug::Trace(TraceLevel::Debug, "MemoryReporter: value.nDevZeroMemoryRSS = %d KB! \n",
                 status.nDevZeroMemoryRSS / kBytesPerKilobyte);
}

bool Platform::IsProcessorFeaturePresent([[maybe_unused]] ProcessorFeature::Enum feature) {
#ifdef __aarch64__
    return feature == ProcessorFeature::ARMv7 || feature == ProcessorFeature::NEON;  // every 64-bit ARM has both
#else
    return false;
#endif
}

}
