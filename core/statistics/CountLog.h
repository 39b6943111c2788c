#pragma once

#include "core/statistics/Aggregate.h"
#include "core/statistics/StatisticLog.h"

#include <atomic>

namespace morvik {

// A counter that any thread may change, with one atomic instruction.
class CountLog final : public StatisticLog {
public:
    CountLog(StatCategory::Value category, String title, StatRange::Value range);
    ~CountLog() override;

    void Increment(int by = 1) { m_current.fetch_add(by, std::memory_order_relaxed); }
    void Decrement() { Increment(-1); }
    void Set(int value) { m_current.store(value, std::memory_order_relaxed); }

    int GetCurrentValue() const { return m_current.load(std::memory_order_relaxed); }
    // As it was when the last frame ended.
    int GetFrameValue() const { return m_frame; }

    void Reset() override;
    void SnapFrame() override;
    String GetXMLLogLine() const override;
    String GetTextLogLine() const override;

private:
    String GetPerfReportLineAttributes() const override;

    std::atomic<int> m_current = 0;
    std::atomic<int> m_frame = 0;
    Aggregate<int64_t> m_frames;  // under the registry's mutex
};

}
