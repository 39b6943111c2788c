#pragma once

#include "core/text/StringEncoded.h"

namespace morvik {

struct StatCategory {
    enum Value : int {
        BuiltIn,    // the registry's own
        Written,    // appears in logs and reports
        Unwritten,  // only collected
    };
};

struct StatType {
    enum Value : int { Time, Count };
};

struct StatRange {
    enum Value : int {
        PerFrame,  // starts anew with every frame
        Running,   // kept across frames
    };
};

// A named figure that Statistics collects at the end of every frame. Producers use CountLog and PerformanceTimeLog,
// and, as other threads count until the process is gone, never destroy them:
//     CountLog& s_drawCalls = *new CountLog(StatCategory::Written, u"Graphics Draw Calls", StatRange::PerFrame);
class StatisticLog {
public:
    StatisticLog(const StatisticLog&) = delete;
    StatisticLog& operator=(const StatisticLog&) = delete;
    virtual ~StatisticLog() = default;

    int GetId() const { return m_id; }
    const String& GetTitle() const { return m_title; }
    StatCategory::Value GetCategory() const { return m_category; }
    StatRange::Value GetRange() const { return m_range; }
    const char* GetTypeString() const;

    virtual void Reset() = 0;
    virtual void SnapFrame() = 0;

    // This statistic's share of the logs and the report.
    String GetXMLLogHeader() const;
    virtual String GetXMLLogLine() const = 0;
    String GetTextLogHeader() const { return m_title + u"\t"; }
    virtual String GetTextLogLine() const = 0;
    String GetPerfReportLine() const;

protected:
    StatisticLog(StatCategory::Value category, String title, StatType::Value type, StatRange::Value range);

    // For the constructor and destructor of the most derived class: the registry may call from another thread at any
    // time between the two.
    void Register();
    void Unregister();

    virtual String GetPerfReportLineAttributes() const = 0;

private:
    int m_id;
    String m_title;
    StatCategory::Value m_category;
    StatType::Value m_type;
    StatRange::Value m_range;
};

}
