#pragma once

#include <cstdint>

namespace morvik {

// Clocks, sleep and figures of the process. Any thread may call these.
class Platform {
public:
    struct SystemTime {
        uint16_t year = 0;
        uint16_t month = 0;      // 1 to 12
        uint16_t dayOfWeek = 0;  // 0 is Sunday
        uint16_t day = 0;
        uint16_t hour = 0;
        uint16_t minute = 0;
        uint16_t second = 0;
        uint16_t milliseconds = 0;  // always 0
    };

    // In bytes, counting 1000 to the kernel's kilobyte and saturating at 32 bits.
    struct MemoryStatus {
        // The machine's figures are not measured on this platform.
        uint32_t nTotalPhysical = 0;
        uint32_t nAvailablePhysical = 0;
        uint32_t nTotalVirtual = 0;
        uint32_t nAvailableVirtual = 0;

        uint32_t nProcessRSS = 0;
        uint32_t nHeapMemoryRSS = 0;
        uint32_t nDevZeroMemoryRSS = 0;
    };

    struct ProcessorFeature {
        enum Enum : int { ARMv7, NEON };
    };

    static void Sleep(uint32_t ms);

    static void GetLocalTime(SystemTime& time);
    // Microseconds since the epoch.
    static int64_t GetLocalTime();

    // Monotonic milliseconds. They never wrap: prefer this one.
    static int64_t GetMonotonicMilliseconds();
    // The same, wrapped to 32 bits: take differences in unsigned arithmetic.
    static int GetPerformanceTimer() { return static_cast<int>(GetMonotonicMilliseconds()); }

    // Monotonic nanoseconds.
    static int64_t GetHighPerformanceTimer();
    static constexpr int64_t GetHighPerformanceTicksPerSecond() { return kNanosecondsPerSecond; }

    // Nanoseconds of processor time that the calling thread has used.
    static int64_t GetThreadTimer();
    static constexpr int64_t GetThreadTicksPerSecond() { return kNanosecondsPerSecond; }

    // All 0, with a trace, when the kernel does not tell.
    static void GetMemoryStatus(MemoryStatus& status);

    static bool IsProcessorFeaturePresent(ProcessorFeature::Enum feature);

private:
    static constexpr int64_t kNanosecondsPerSecond = 1'000'000'000;
};

}
