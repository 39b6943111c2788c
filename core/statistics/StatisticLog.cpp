#include "core/statistics/StatisticLog.h"

#include "core/statistics/Statistics.h"
#include "core/text/XmlEscape.h"

#include <atomic>

namespace morvik {
namespace {

constinit std::atomic<int> s_nextId = 0;

}

StatisticLog::StatisticLog(StatCategory::Value category, String title, StatType::Value type, StatRange::Value range)
    : m_id(s_nextId++), m_title(std::move(title)), m_category(category), m_type(type), m_range(range) {}

void StatisticLog::Register() {
    if (m_category != StatCategory::BuiltIn) {
        Statistics::Instance().RegisterStat(this);
    }
}

void StatisticLog::Unregister() {
    Statistics::Instance().UnRegisterStat(this);
}

const char* StatisticLog::GetTypeString() const {
    switch (m_type) {
        case StatType::Time:
            return "Cycles";
        case StatType::Count:
            return "Count";
    }
    return "UNKNOWN";
}

String StatisticLog::GetXMLLogHeader() const {
    return Format(u"<perfCounter id=\"%d\" name=\"%s\" type=\"%s\"/>", m_id, EscapeXml(m_title), GetTypeString());
}

String StatisticLog::GetPerfReportLine() const {
    return Format(u"<perfCounter id=\"%d\" name=\"%s\" type=\"%s\" %s />", m_id, EscapeXml(m_title), GetTypeString(),
                  GetPerfReportLineAttributes());
}

}
